/*
 * Remembers where a guard stood and which way it faced, and brings it back there when asked to
 * keep its post.
 */
#include "ai/guards/GuardPost.h"

#include "ai/guards/ParkGuardNewAI.h"
#include "player/mover/CharacterMoverNavmesh.h"

void GuardPost::Remember(const CharacterMoverNavmesh& mover)
{
    _position = mover.position();
    _rotation = mover.rotation();
}

bool GuardPost::Keep(ParkGuardNewAI& guard, float returningSpeed)
{
    constexpr float near = 0.1f;
    CharacterMoverNavmesh& mover = *guard.mover();
    Vector3 away = mover.position() - _position;
    // Height is left out, so a difference in ground level alone never counts as being away.
    if (glm::length(Vector2(away.x, away.z)) >= near) {
        _isTaken = false;
        mover.SetSpeedModifier(returningSpeed);
        guard.TryMoverSetTarget(_position);
    } else if (!std::exchange(_isTaken, true)) {
        // Runs once per return: the first call within 0.1 puts the guard exactly on the spot and
        // turns it the remembered way. Later calls find _isTaken set and leave it alone.
        mover.SetPosition(_position, _rotation, false);
    }
    return _isTaken;
}
