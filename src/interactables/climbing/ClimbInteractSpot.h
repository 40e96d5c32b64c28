#pragma once

#include "interactables/climbing/ClimbSpotBase.h"

/// Where the hero gets hold of something to climb. He finds it by its collider.
class ClimbInteractSpot : public Component, public IJumpInteractSpot {
public:
    void SetClimbSpot(ClimbSpotBase* spot) { _climbSpot = spot; }

    SceneObject& sceneObject() override { return object(); }
    bool interactable() const override { return _climbSpot && _climbSpot->interactable(); }
    float movementWaitTime() const override { return _movementWaitTime; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    std::optional<Vector3> releasePosition() const override;

private:
    friend struct Description<ClimbInteractSpot>;

    Ref<ClimbSpotBase> _climbSpot; // set by the area around it, if there is one
    float _movementWaitTime = 0.5f;
};
