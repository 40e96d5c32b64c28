#pragma once

#include "engine/json/Json.h"

#include <string>
#include <vector>

/// What the hero has earned and not got yet. Whoever promises him something puts it on record before he sees anything of
/// it, and whoever gives it settles that, so that nothing is lost whenever the game is left.
class Owed {
public:
    // Kinds. Those of cards to read stand in PopupController.cpp.
    static constexpr const char* tale = "tales";    // what is said over a meal, by the fire's identifier
    static constexpr const char* breath = "breath"; // more stamina, by the fire that gave the meal

    /// Each thing is owed once.
    static void Add(const std::string& kind, const std::string& what);
    /// He has it now. False when it wasn't owed.
    static bool Settle(const std::string& kind, const std::string& what);
    static bool Has(const std::string& kind, const std::string& what);
    static std::vector<std::string> All(const std::string& kind);

    static void Save(Json record);
    static void Load(const Json& record);
    /// Strikes out of an earlier record what he has got since.
    static void DropSettled(Json record);
};
