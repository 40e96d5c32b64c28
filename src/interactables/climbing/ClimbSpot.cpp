/*
 * Moves a climber along the straight line between two objects. Climb turns the input into a push
 * towards the start or the end as the camera sees it, and pushing on past an end picks that end's
 * jump point and asks the interactor to let go. The base class runs the jumps on and off; the
 * overrides around it add the tutorial and end-of-climb messages.
 */
#include "interactables/climbing/ClimbSpot.h"

#include "engine/math/Line.h"
#include "engine/object/Describe.h"

COMPONENT(ClimbSpot)
    .base<ClimbSpotBase>()
    .needs("startPoint", &ClimbSpot::_startPoint)
    .needs("endPoint", &ClimbSpot::_endPoint)
    .field("startJumpPoint", &ClimbSpot::_startJumpPoint)
    .field("endJumpPoint", &ClimbSpot::_endJumpPoint)
    .field("releasePosition", &ClimbSpot::_releasePosition);

Vector3 ClimbSpot::way() const
{
    return _endPoint->transform().position() - _startPoint->transform().position();
}

Vector3 ClimbSpot::facing() const
{
    return _startPoint->transform().forward();
}

bool ClimbSpot::isVertical() const
{
    // Compares two unit vectors, so this holds when the line lies within about 45 degrees of the
    // camera's up. The absolute value makes it indifferent to which end is on top. Turning the
    // camera can change the answer in the middle of a climb.
    return std::abs(double(glm::dot(Math::Normalize(way()), ViewRotation() * Math::up))) > 0.7071;
}

const char* ClimbSpot::animationBool() const
{
    return isVertical() ? "isClimbingVertical" : "isClimbingHorizontal";
}

std::optional<Vector3> ClimbSpot::releasePosition() const
{
    if (!_currentReleasePosition)
        return {};
    return _currentReleasePosition->transform().position();
}

Vector3 ClimbSpot::GetLocalLinePosition(Vector3 position) const
{
    return GetGlobalLinePosition(position) - _startPoint->transform().position();
}

Vector3 ClimbSpot::GetGlobalLinePosition(Vector3 position) const
{
    float t;
    Vector3 start = _startPoint->transform().position();
    return Line{start, start + way()}.GetClosestPointOnLineSegment(position, t);
}

void ClimbSpot::OnGrab(IInteractor& interactor)
{
    Messenger::Dispatch(NPlayerTutorialStepStart{}, QuellipTutorialStates::Climb);
    ClimbSpotBase::OnGrab(interactor);
}

bool ClimbSpot::OnRelease(IInteractor& interactor, bool force)
{
    // Release can be asked for several times. Comparing the states reports the step as complete
    // only on the call that starts the jump off; a forced release skips that jump and reports
    // nothing.
    State before = state();
    bool hasLetGo = ClimbSpotBase::OnRelease(interactor, force);
    if (state() == State::JumpOff && before != State::JumpOff)
        Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::Climb);
    return hasLetGo;
}

Vector3 ClimbSpot::GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                                  Vector3& forward)
{
    // Goes out on each call during the jump off. It comes before the base call, which may move the
    // state on.
    if (state() == State::JumpOff)
        Messenger::Dispatch(NClimbEnd{});
    return ClimbSpotBase::GetNewPosition(oldPosition, input, delta, speed, forward);
}

Vector3 ClimbSpot::Climb(Vector3 oldPosition, Vector2 input, float delta, float& speed)
{
    Vector3 start = _startPoint->transform().position(), along = Math::Normalize(way());
    float place = glm::dot(oldPosition - start, along), length = glm::length(way());
    float push = 0; // towards the end
    if (glm::dot(input, input) >= leastInput) {
        // Up climbs the way that looks up, and right goes the way that looks right.
        Quaternion view = ViewRotation();
        bool isUpward = isVertical();
        Vector3 steered = view * (isUpward ? Math::forward + Math::up : Math::right);
        float lean = glm::dot(steered, along);
        // Only the sign of the lean counts, so a slanted line is climbed no slower. If the end is
        // the lower one, input.y = 1 gives a push of -1, towards the start. A line square to the
        // steering direction gets no push.
        push = (std::abs(lean) > 1e-5f ? std::copysign(1.0f, lean) : 0) * (isUpward ? input.y : input.x);
        // Multiplying by the direction of the line undoes that flip: on an upright ladder,
        // climbing up gives a positive speed whichever end is on top.
        speed = push * glm::dot(along, isUpward ? Math::up : Math::right);
        place += push * delta * _speedModifier;
    }

    // Being past an end isn't enough, he must also push outwards. With a length of 3, going from
    // 2.95 by 0.1 gives 3.05, which leaves over the end and is set back to 3.
    bool isBeyondStart = place < 0 && push < 0;
    bool isBeyondEnd = place > length && push > 0;
    if (isBeyondStart || isBeyondEnd) {
        // Has to be chosen before Release, because OnRelease reads it through releasePosition().
        // If that jump point is unset, the release is refused and he stays at the end.
        _currentReleasePosition = isBeyondStart ? _startJumpPoint : _endJumpPoint;
        place = isBeyondStart ? 0 : length;
        _curentInteractor->Release(false);
    }
    return start + along * place;
}
