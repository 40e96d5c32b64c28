#pragma once

#include "core/lifetime/SettingsAssetSingleton.h"

#include <vector>

/// How well the hero plays: his level follows from the inspiration notes in his bag, and is stored nowhere else.
class InspirationLevelSettings : public SettingsAssetSingleton<InspirationLevelSettings> {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/InspirationLevelSettings.asset";

    /// Counted from 0.
    int GetInspirationLevel() const;
    int GetInspirationLevel(int totalNotes) const;
    /// The share of the next level that is paid for; 1 at the highest.
    float GetLevelProgress() const;
    float GetLevelProgress(int totalNotes) const;

    /// That of the game's settings; 0 without them.
    static int CurrentLevel();

private:
    friend struct Description<InspirationLevelSettings>;

    std::vector<int> _levelInspirationCost; // on top of the level before; the first stands for level 0
};
