/*
 * Lets a climber move freely over a mesh. Climb turns the input into a move in the camera's plane,
 * has the mesh keep it on the surface, and leaves the wall if the mesh reports a connection beyond
 * the border. On start it links the interact spots below it to itself, so that their grabs arrive
 * here.
 */
#include "interactables/climbing/ClimbSpotArea.h"

#include "engine/object/Describe.h"
#include "interactables/climbing/ClimbEdges.h"
#include "interactables/climbing/ClimbInteractSpot.h"
#include "movement/mover/CharacterAnimation.h"

COMPONENT(ClimbSpotArea).base<ClimbSpotBase>().needs("climbMesh", &ClimbSpotArea::_climbMesh);

void ClimbSpotArea::OnStart()
{
    for (ClimbInteractSpot* each : object().GetAllInChildren<ClimbInteractSpot>(true))
        each->SetClimbSpot(this);
}

Vector3 ClimbSpotArea::facing() const
{
    return transform().forward();
}

Vector3 ClimbSpotArea::GetClosestPoint(Vector3 position) const
{
    bool inTriangle;
    return _climbMesh->GetClosestPointOnMesh(position, inTriangle).position;
}

Vector3 ClimbSpotArea::Climb(Vector3 oldPosition, Vector2 input, float delta, float& speed)
{
    Vector3 newPosition = oldPosition, way{0}, right = ViewRotation() * Math::right;
    if (glm::dot(input, input) >= leastInput) {
        way = ViewRotation() * Vector3(input, 0);
        IEdgeConnectable* connection = nullptr;
        _climbMesh->GetMovementOnMesh(oldPosition, way * delta * _speedModifier, newPosition, speed,
                                      connection);
        if (connection)
            LeaveOver(*connection, oldPosition, newPosition);
    }

    // LeaveOver may just have ended the hold, and OnRelease clears the interactor, so it can be
    // null by now.
    CharacterAnimation* anim = _curentInteractor ? _curentInteractor->Anim() : nullptr;
    if (anim) {
        constexpr float shown = 6;
        Vector3 direction = Math::Normalize(way), level{direction.x, 0, direction.z};
        // The level part of the direction gets its sign from the camera's right. With right at (1,
        // 0, 0), a direction of (-0.6, 0.8, 0) and a speed of 0.05, the animation gets -0.6 * 0.05
        // * 6 = -0.18 sideways and 0.24 upwards.
        float sideways = glm::length(level) * (glm::dot(level, right) >= 0 ? 1.f : -1.f);
        anim->SetFloat("climbFreeHorizontal", sideways * speed * shown);
        anim->SetFloat("climbFreeVertical", direction.y * speed * shown);
    }
    return newPosition;
}

void ClimbSpotArea::LeaveOver(IEdgeConnectable& edge, Vector3 oldPosition, Vector3 newPosition)
{
    if (auto* toArea = dynamic_cast<EdgeAreaConnection2*>(&edge)) {
        // An edge without its area acts as a plain border.
        if (!toArea->connection())
            return;
        // Set before the interactor is called, since an unforced OnRelease refuses without a
        // release position. For a change of walls it is where he already hangs.
        _releasePosition = oldPosition;
        _curentInteractor->Regrab(*toArea->connection());
    } else {
        // Here he comes down on the nearest point of what lies beyond.
        _releasePosition = edge.GetClosestPoint(newPosition);
        _curentInteractor->Release(false);
    }
}
