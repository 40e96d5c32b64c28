#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

/// How the player lets the hero walk, with whatever device.
struct QPlayerWalk : IMessage {
    Vector3 direction{0};    // zero while the hero is to stand
    bool isArriving = false; // he has come out of a door and still walks as he came

    /// Within 60 degrees: nobody holds a stick exactly.
    bool IsAlong(Vector3 way) const
    {
        return glm::dot(Math::Normalize(direction), Math::Normalize(way)) > 0.5f;
    }
};

/// The hero has come out of a door.
struct NPlayerArrival : IMessage {
    Vector3 direction{0}; // in which he went into it; zero when it opened where he stood
};
