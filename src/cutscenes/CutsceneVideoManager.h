#pragma once

#include "engine/json/Json.h"

#include <string>

/// Remembers in the save which cutscenes that fill the screen the player has seen, by the names of their objects.
class CutsceneVideoManager {
public:
    static void SetCutsceneCompleted(const std::string& name);
    static bool HasCutsceneCompleted(const std::string& name);

    static void Save(Json record);
    static void Load(const Json& record);
};
