/*
 * Holds the jump limits as one settings asset and gives them out through static getters. Each
 * getter asks current() anew, which falls back to an object with the defaults below, so callers
 * get numbers even without the asset.
 */
#pragma once

#include "core/lifetime/SettingsAssetSingleton.h"

/// How far characters jump.
class JumpSettings : public SettingsAssetSingleton<JumpSettings> {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/JumpSettings.asset";

    static float maxHorisontalJumpDistance() { return current()._maxHorisontalJumpDistance; }
    static float maxVerticalJumpDistance() { return current()._maxVerticalJumpDistance; }
    static float linkPointDistancePadding() { return current()._linkPointDistancePadding; }

private:
    friend struct Description<JumpSettings>;

    /// The usual values when the file is missing.
    static const JumpSettings& current();

    float _maxHorisontalJumpDistance = 3;
    float _maxVerticalJumpDistance = 1;
    float _linkPointDistancePadding = 0.5f;
};
