#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

/// How the player lets the hero walk, with whatever device.
struct QPlayerWalk : IMessage {
    Vector3 direction{0};    // zero while the hero is to stand
    bool isArriving = false; // he has come out of a door and still walks on as he went into it
};

/// The hero has come out of a door.
struct NPlayerArrival : IMessage {
    Vector3 direction{0}; // in which he went into it
};
