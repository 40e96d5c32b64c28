#pragma once

#include "core/contracts/Contracts.h"
#include "player/interaction/InteractionContracts.h"

/// Base of what the hero holds on to with the interact button. As long as he does, it says where he is.
class SimpleGrabableBase : public Component, public IInteractionGrabable, public IPositionOverrider {
public:
    SceneObject& sceneObject() override { return object(); }
    LayerMask interactionRaycastBlockingLayers() const override { return _interactionRaycastBlockingLayers; }
    bool CanInteract(IInteractor& interactor) override;

    bool releaseOnInteract() const override { return true; }
    bool releaseOnInteractEnd() const override { return false; }
    bool keepInteractionPrompt() const override { return false; }
    std::optional<Vector3> releasePosition() const override { return {}; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;

    void OnDisable() override;

protected:
    /// The state that the holder's animation is in meanwhile; may be empty.
    virtual std::string animationBool() const = 0;
    virtual void OnSetPositionOverrider(CharacterMover& mover);
    void OnRemovePositionOverrider(CharacterMover& mover);

    /// Who holds it; none when nobody does.
    IInteractor* curentInteractor() const { return _curentInteractor; }

private:
    friend struct Description<SimpleGrabableBase>;

    void ShowHeld(IInteractor& interactor, bool isHeld) const;

    std::vector<Ref<IInteractionRequirement>> _requirements;
    LayerMask _interactionRaycastBlockingLayers{0};
    Ref<IInteractor> _curentInteractor;
};
