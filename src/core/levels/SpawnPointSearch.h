#pragma once

#include <string>

/// Whether the scene at an address has a spawn point of that name. It is only read, not loaded.
bool HasSpawnPoint(const std::string& sceneAddress, const std::string& spawnPointName);
