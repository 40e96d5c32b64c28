#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

/// How the player lets the hero walk, with whatever device.
struct QPlayerWalk : IMessage {
    Vector3 position{0};
    Vector3 direction{0};    // zero while the hero is to stand
    bool isArriving = false; // he is where he came out of a door, and still walks as he went in
};

/// The hero has come out of a door.
struct NPlayerArrival : IMessage {
    Vector3 direction{0}; // that he went in
};
