#pragma once

#include "engine/json/Json.h"

#include <span>

/// A record of the save that one manager of the game writes and reads whole.
struct ManagerRecord {
    const char* key;
    void (*save)(Json data);
    void (*load)(const Json& data);
    /// Forgets what belongs to the present game, before another's is loaded. None where `load` does.
    void (*reset)() = nullptr;
    bool isList = false; // an array, not an object
};

/// In the order in which a save has them. The list stands above the managers, in game/ManagerRecords.cpp.
std::span<const ManagerRecord> ManagerRecords();
