#pragma once

#include "engine/event/Delegate.h"

/// The scene in which the credits roll.
namespace CreditsController {
constexpr const char* CREDITS_SCENE = "Main - Credits";

void LoadCreditsScene(Delegate<> onSceneLoaded = {});
} // namespace CreditsController
