#pragma once

#include "engine/physics/Collider.h"
#include "player/interaction/InteractionContracts.h"

/// Whoever the hero talks to, from a little farther than he reaches, and whatever he has in his hands.
class Talking : public IActvatable, public IPickupInteractionSpot {
public:
    virtual bool CanTalk() = 0;
    virtual void Talk() = 0;

    float additionalInteractDistance() const override { return 2; }
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::Talk; }
    bool CanInteract(IInteractor&) override { return CanTalk(); }
    void OnInteract(IInteractor&) override { Talk(); }
    bool AcceptItem(IPickupable*) override { return CanTalk(); }
    void UseItem(IPickupable&) override { Talk(); }

    /// A small collider would be out of his reach.
    static void WidenReach(SceneObject& object)
    {
        if (auto* collider = object.Get<SphereCollider>())
            collider->SetRadius(std::max(collider->radius(), 2.0f));
    }
};
