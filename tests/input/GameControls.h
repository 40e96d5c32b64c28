#pragma once

#include "engine/run/Files.h"

/// Lays the game's own controls beside what a test has authored.
inline void AddGameControls()
{
    std::filesystem::create_directories(Files::content() / "input");
    std::filesystem::copy(Files::Path(CONTENT_DIR) / "input/New Controls.controls",
                          Files::content() / "input");
}
