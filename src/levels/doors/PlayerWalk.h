#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

/// How the player lets the hero walk, with whatever device.
struct QPlayerWalk : IMessage {
    Vector3 position{0};
    Vector3 direction{0};    // zero while the hero is to stand
    Vector2 held{0};         // by stick or keys
    bool isArriving = false; // he is where he came out of a door, and the player hasn't let go since
};

/// The hero has come out of a door.
struct NPlayerArrival : IMessage {
    Vector2 held{0}; // as he went in
};

/// He stands in a door that waits, or does so no more. Whoever leaves the game there goes on from where he came out.
struct NPlayerThreshold : IMessage {
    bool isThere = false;
};
