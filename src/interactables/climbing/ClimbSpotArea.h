#pragma once

#include "interactables/climbing/ClimbSpotBase.h"

class IClimbMesh;
class IEdgeConnectable;

/// A wall to climb all over. It is left over those edges of its surface that lead somewhere.
class ClimbSpotArea : public ClimbSpotBase {
public:
    std::optional<Vector3> releasePosition() const override { return _releasePosition; }
    Vector3 GetClosestPoint(Vector3 position) const override;

    /// All spots below it lead to it.
    void OnStart() override;

protected:
    const char* animationBool() const override { return "isClimbingFree"; }
    float longestDetachWait() const override { return 2; }
    Vector3 facing() const override;
    Vector3 Climb(Vector3 oldPosition, Vector2 input, float delta, float& speed) override;
    void ResetReleasePosition() override { _releasePosition.reset(); }

private:
    friend struct Description<ClimbSpotArea>;

    void LeaveOver(IEdgeConnectable& edge, Vector3 oldPosition, Vector3 newPosition);

    Ref<IClimbMesh> _climbMesh;
    std::optional<Vector3> _releasePosition;
};
