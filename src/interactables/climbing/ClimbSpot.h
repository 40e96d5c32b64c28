#pragma once

#include "interactables/climbing/ClimbSpotBase.h"

/// A straight line to climb: up and down a ladder, or sideways along a ledge. Its ends are left by climbing on beyond
/// them.
class ClimbSpot : public ClimbSpotBase {
public:
    /// As the player sees it.
    bool isVertical() const;
    /// The nearest point of the line.
    Vector3 GetGlobalLinePosition(Vector3 position) const;
    /// The same as seen from the start.
    Vector3 GetLocalLinePosition(Vector3 position) const;
    std::optional<Vector3> releasePosition() const override;

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

protected:
    const char* animationBool() const override;
    float longestDetachWait() const override { return 5; }
    Vector3 facing() const override;
    Vector3 GetClosestPoint(Vector3 position) const override { return GetGlobalLinePosition(position); }
    Vector3 Climb(Vector3 oldPosition, Vector2 input, float delta, float& speed) override;
    void ResetReleasePosition() override { _currentReleasePosition = _releasePosition; }

private:
    friend struct Description<ClimbSpot>;

    Vector3 way() const;

    Ref<SceneObject> _startPoint, _endPoint;         // the hero looks as the start does
    Ref<SceneObject> _startJumpPoint, _endJumpPoint; // where he lands; without one that end can't be left
    Ref<SceneObject> _releasePosition;               // where he is put who is taken off
    Ref<SceneObject> _currentReleasePosition;
};
