#pragma once

#include "engine/event/Delegate.h"

/// What levels ask of the screens. These stand higher, so it is defined there, in screens/LevelScreens.cpp.
namespace LevelScreens {
void LoadMainMenu(Delegate<> onLoaded);
void UnloadMainMenu();
void ShowMainMenu();
bool isMainMenuLoaded();

/// A cutscene hides everything else.
bool isCutsceneShown();

/// The HUD may come by itself.
void AllowHud();
void HideHud();
/// Neither the HUD nor a cutscene's bars stay for the credits.
void ClearForCredits();
/// The game couldn't be saved, and its screens are closing. Waits until the player has read it.
void TellLossOnLeaving();
/// Calls also when there are none.
void LoadCredits(Delegate<> onLoaded);
} // namespace LevelScreens
