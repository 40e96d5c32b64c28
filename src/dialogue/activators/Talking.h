#pragma once

#include "engine/physics/Collider.h"
#include "player/interaction/InteractionContracts.h"

/// Whoever the hero talks to, from a little farther than he reaches.
class Talking : public IActvatable {
public:
    float additionalInteractDistance() const override { return 2; }

    /// A small collider would be out of his reach.
    static void WidenReach(SceneObject& object)
    {
        if (auto* collider = object.Get<SphereCollider>())
            collider->SetRadius(std::max(collider->radius(), 2.0f));
    }
};
