/*
 * Ties a guard to one remembered place: Keep, asked frame after frame, walks him back while he is
 * away, and sets him exactly on it once he arrives.
 */
#include "characters/guards/GuardPost.h"

#include "characters/guards/ParkGuardNewAI.h"
#include "engine/math/Flat.h"
#include "movement/mover/CharacterMoverNavmesh.h"

void GuardPost::Remember(const CharacterMoverNavmesh& mover)
{
    _position = mover.position();
    _rotation = mover.rotation();
}

bool GuardPost::Keep(ParkGuardNewAI& guard, float returningSpeed)
{
    constexpr float near = 0.1f;
    CharacterMoverNavmesh& mover = *guard.mover();
    // Nearer than 0.1 he counts as there. The exchange makes the exact placing happen only on the
    // first such frame, so that later turns of his body aren't undone.
    if (Math::FlatDistance(mover.position(), _position) >= near) {
        _isTaken = false;
        mover.SetSpeedModifier(returningSpeed);
        guard.TryMoverSetTarget(_position);
    } else if (!std::exchange(_isTaken, true)) {
        mover.SetPosition(_position, _rotation, false);
    }
    return _isTaken;
}
