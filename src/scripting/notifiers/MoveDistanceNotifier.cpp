/*
 * Measures how far its object moved since the last frame, and its place along a line between two
 * points.
 */
#include "scripting/notifiers/MoveDistanceNotifier.h"

#include "engine/object/Describe.h"
#include "levels/GameManager.h"

COMPONENT(MoveDistanceNotifier)
    .needs("startPoint", &MoveDistanceNotifier::_startPoint)
    .needs("endPoint", &MoveDistanceNotifier::_endPoint);

float MoveDistanceNotifier::positionT() const
{
    if (!_startPoint || !_endPoint)
        return 0;
    Vector3 start = _startPoint->transform().position(), line = _endPoint->transform().position() - start;
    float length = glm::length(line);
    // Not capped at 1: 15 along a line of 10 gives 1.5.
    return length > 0 ? glm::length(Math::Project(transform().position() - start, line)) / length : 0;
}

Routine MoveDistanceNotifier::ManualStart()
{
    _lastPosition = transform().position();
    co_return;
}

void MoveDistanceNotifier::OnUpdate()
{
    constexpr float noticeable = 0.001f;
    // `_lastPosition` is kept during a pause, so the first frame after it reports the whole move.
    if (GameManager::ShuldBePaused())
        return;
    float distance =
        glm::distance(std::exchange(_lastPosition, transform().position()), transform().position());
    if (distance >= noticeable)
        onMoved(distance);
}
