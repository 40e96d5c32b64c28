/*
 * Loads and unloads the scene behind the main menu, and shows or hides the menu's panel. One
 * shared Backdrop records the state: loading, loaded, and whether the menu has been prepared.
 */
#include "screens/menu/MainMenuController.h"

#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"
#include "levels/screens/UIController.h"
#include "screens/menu/MainMenuPanel.h"

namespace MainMenuController {

static constexpr const char* MAIN_MENU_BACKDROP_SCENE = "Main - MainMenu Backdrop";

struct Backdrop {
    Ref<Scene> scene;
    bool isLoading = false;
    bool isMenuPrepped = false;
};

static PerRun<Backdrop> backdrop;

void LoadMainMenuScene(Delegate<> onSceneLoaded)
{
    // A call during or after a load does nothing, and its delegate is not called.
    if (backdrop->isLoading || backdrop->scene)
        return;
    backdrop->isLoading = true;
    Scenes::Load(MAIN_MENU_BACKDROP_SCENE, {nullptr, [onSceneLoaded](const SceneResult& result) {
                                                backdrop->isLoading = false;
                                                // Holds nothing if the load gave no scene, and then
                                                // a later call may try again.
                                                backdrop->scene = result.scene;
                                                // Without its backdrop the menu still does its work.
                                                if (auto* menu = UIController::Find<MainMenuPanel>())
                                                    menu->PrepMenu();
                                                onSceneLoaded();
                                                // Set after the delegate has run, and not reset by
                                                // unloading.
                                                backdrop->isMenuPrepped = true;
                                            }});
}

void UnloadMainMenuScene()
{
    if (backdrop->scene)
        Scenes::Unload(backdrop->scene);
    // Lets LoadMainMenuScene load anew and makes isMainLoaded false.
    backdrop->scene = nullptr;
}

void ShowMainMenu()
{
    if (auto* menu = UIController::Find<MainMenuPanel>())
        menu->Show();
}

void HideMainMenu()
{
    if (auto* menu = UIController::Find<MainMenuPanel>())
        menu->Hide();
}

bool isMainLoaded()
{
    return bool(backdrop->scene);
}

bool isMenuPrepped()
{
    return backdrop->isMenuPrepped;
}

} // namespace MainMenuController
