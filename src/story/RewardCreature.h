#pragma once

#include "engine/math/Math.h"

#include <string>

class Agent;
class Transform;

/// Where a creature that thanks the hero comes from, such as a fire, and how far it glides out of there.
struct RewardCreature {
    const Transform& place;
    Vector3 glide{0};
    float glideTime = 1;

    /// Once in a game: not when the one with that id is alive, or has done its part. Nothing without a template.
    void Spawn(Agent* original, const std::string& id) const;
};
