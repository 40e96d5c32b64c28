#pragma once

#include "engine/math/Math.h"

class CharacterMoverNavmesh;
class ParkGuardNewAI;

/// Where a guard was placed, and how he looked there.
class GuardPost {
public:
    void Remember(const CharacterMoverNavmesh& mover);
    float heading() const { return Math::ToEuler(_rotation).y; }

    /// He has something else to do, or comes back from it.
    void Leave() { _isTaken = false; }
    /// Each frame: sends him back when he is away. True while he stands there, at first exactly as he was placed.
    bool Keep(ParkGuardNewAI& guard, float returningSpeed);

private:
    Vector3 _position{0};
    Quaternion _rotation = Math::identity;
    bool _isTaken = false;
};
