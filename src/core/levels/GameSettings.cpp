/*
 * Binds the player template and the start level, with its optional intro, to their names in the
 * settings data.
 */
#include "core/levels/GameSettings.h"

#include "engine/object/Describe.h"

RECORD(GameSettings::LevelLoadData)
    .field("level", &GameSettings::LevelLoadData::level)
    .field("cutsceneTemplate", &GameSettings::LevelLoadData::cutsceneTemplate);

ASSET(GameSettings)
    .field("playerTemplate", &GameSettings::_playerTemplate)
    .field("startLevel", &GameSettings::_startLevel);
