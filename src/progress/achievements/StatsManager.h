#pragma once

#include <string>

enum class CharacterIds : int;

/// What is counted over a whole game for the sake of achievements. The counts stand in the save and nowhere else, so each
/// game has its own.
class StatsManager {
public:
    /// The hero has looked out from there.
    static void FoundGazingSpot(const std::string& spot);
    /// Somebody has spoken in a dialogue with the hero.
    static void TalkedToCharacter(CharacterIds character);
    /// It stays so, though the game goes back to the last save.
    static void PlayerCaughtBySkarrow();
    /// The last chase is over.
    static void SkarrowEnd();
};
