#pragma once

#include "engine/event/Delegate.h"

/// The main menu and the scene behind it, which is there only while the menu is.
namespace MainMenuController {
/// Loads the scene, then prepares the menu. Ignored while the scene is there or on its way.
void LoadMainMenuScene(Delegate<> onSceneLoaded = {});
void UnloadMainMenuScene();

void ShowMainMenu();
void HideMainMenu();

bool isMainLoaded();
/// The menu has been prepared once in this run.
bool isMenuPrepped();
} // namespace MainMenuController
