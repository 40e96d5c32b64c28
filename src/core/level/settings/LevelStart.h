#pragma once

#include "engine/math/Math.h"

#include <optional>
#include <string>

/// What whoever loads a level asks for; every part may be missing.
struct LevelStart {
    std::string scene;
    std::optional<Vector3> position;
    std::string spawnPointName;
};
