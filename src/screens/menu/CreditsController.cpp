/*
 * Loads the credits scene, then calls the delegate without looking at the result.
 */
#include "screens/menu/CreditsController.h"

#include "engine/object/Scene.h"

void CreditsController::LoadCreditsScene(Delegate<> onSceneLoaded)
{
    Scenes::Load(CREDITS_SCENE, {nullptr, [onSceneLoaded](const SceneResult&) { onSceneLoaded(); }});
}
