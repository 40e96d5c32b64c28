/*
 * Plays the start of the game again and again, each time with another text field removed from one
 * template, to see what a lost reference does. PlayWithoutEach counts up through the fields that
 * Lose can find, rewrites the template in a copy of the content, opens the two main scenes and
 * hands the name of the lost field to the test's own steps. These compare whether the hero or the
 * menu panel is there with a list of what each needs.
 */
#include "core/save/SaveManager.h"
#include "engine/World.h"
#include "engine/input/InputFeed.h"
#include "engine/json/Json.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"
#include "player/PlayerCharacter.h"
#include "screens/menu/MainMenuController.h"
#include "screens/menu/MainMenuPanel.h"
#include "ui/buttons/StandardButton.h"

#include <set>

/// The game with one reference missing in a template.
class LostPartsTest : public World {
protected:
    LostPartsTest()
    {
        std::filesystem::create_directories(folder);
        std::filesystem::copy(CONTENT_DIR, content, std::filesystem::copy_options::recursive);
        Files::Write(
            content / "settings/Game Settings.asset.json",
            R"({"type": "GameSettings", "playerTemplate": "templates/Hero", "startLevel": {"level": "Hut"}})");
    }

    /// Takes away the reference at that place in the order of the file; answers its name, or "" behind the last.
    static std::string Lose(Json& object, int& place)
    {
        // Depth first, an object's own components before its children; any text counts, as does a
        // list that begins with one. The one counter goes down across the whole tree: with 3, and
        // two references in the root, the second one of its first child is taken.
        for (const auto& [component, fields] : object["components"].members())
            for (const auto& [name, value] : fields.members())
                if ((value.isText() || value.At(0).isText()) && place-- == 0) {
                    // The name is copied before its field is removed, and the walk ends here, as
                    // the members it goes through have changed.
                    std::string lost = component + "." + name;
                    Json(fields).Remove(name);
                    return lost;
                }
        for (Json child : object["children"].items())
            if (std::string lost = Lose(child, place); !lost.empty())
                return lost;
        return {};
    }

    template <class F>
    void PlayWithoutEach(const char* file, F play) const
    {
        // Read once, before the first round writes over the file, so that each round lacks one
        // reference and not those of earlier rounds too.
        std::string whole = *Files::Read(content / file);
        for (int i = 0;; ++i) {
            Json authored = Json::Parse(whole);
            int place = i;
            std::string lost = Lose(authored, place);
            if (lost.empty()) {
                // i is now the number of references found; fewer than nine would mean that hardly
                // anything was tried.
                EXPECT_GT(i, 8);
                return;
            }
            SCOPED_TRACE(lost);
            PerRunBase::ResetAll();
            std::filesystem::remove_all(folder / "data");
            Files::SetPersistentData(folder / "data");
            Files::SetContent(content);
            Files::Write(content / file, authored.ToText());
            Log::Capture log;
            for (const char* scene : {"Main - Managers", "Main - Interface"})
                Open(scene);
            play(lost);
            Scenes::Quit();
        }
    }

    static void Open(const char* scene)
    {
        Scenes::Load(scene);
        while (Scenes::isLoading())
            Frames();
    }

    const Files::Path content = folder / "content";
};

TEST_F(LostPartsTest, TheHeroCanLackAnyReference)
{
    PlayWithoutEach("templates/Hero.template.json", [](const std::string& lost) {
        SaveManager::NewGame(0);
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        // Nothing is let go, so these and the stick act together during the second that follows.
        for (const char* control : {"<Keyboard>/space", "<Keyboard>/leftShift", "<Mouse>/leftButton"})
            InputFeed::Press(control);
        InputFeed::Set("<Gamepad>/leftStick", Vector2(0, 1));
        Play(1);
        SaveManager::Save();
        static const std::set<std::string> needed = {
            "PlayerInput.mover",
            "PlayerInput.jumping",
            "PlayerInput.interactor",
            "PlayerJumping.mover",
            "PlayerJumping.interactor",
            "OrvanelInteractor3D.mover",
            "OrvanelInteractor3D.anim",
            "OrvanelInteractor3D.pickUpAnchor",
            "OrvanelInteractor3D.dropPosition",
        };
        bool isNeeded = (lost.starts_with("PlayerCharacter.") && lost != "PlayerCharacter.lightDettector") ||
                        needed.count(lost);
        // Works both ways: a hero who is there without a needed reference fails, and so does one
        // missing for a reference that isn't listed.
        EXPECT_EQ(!Scenes::Get<PlayerCharacter>(), isNeeded);
    });
}

TEST_F(LostPartsTest, TheMenuCanLackAnyReference)
{
    PlayWithoutEach("templates/screens/Main Menu.template.json", [](const std::string& lost) {
        // What stands beside the panel is found without being named.
        static const std::set<std::string> spare = {"MainMenuPanel.music", "MainMenuPanel.panelType",
                                                    "MainMenuPanel.menuBtns", "MainMenuPanel.menuSaveSlots",
                                                    "MainMenuPanel.moreButtons"};
        bool isNeeded = lost.starts_with("MainMenuPanel.") && !spare.count(lost);
        // A lost field of SlotsMenu takes the panel away as well, although it belongs to another
        // component.
        EXPECT_EQ(!Scenes::Get<MainMenuPanel>(true), isNeeded || lost.starts_with("SlotsMenu."));
        MainMenuController::LoadMainMenuScene();
        Play(1);
        MainMenuController::ShowMainMenu();
        Play(0.5f);
        // A button that isn't found is skipped, and each is looked for only after the click before
        // it has had its 0.8 seconds.
        for (const char* name : {"Settings", "Load", "New Game", "Slot 1", "Close"})
            if (SceneObject* button = Scenes::FindObject(name))
                if (auto* standard = button->Get<StandardButton>()) {
                    standard->InvokeClick();
                    Play(0.8f);
                }
    });
}
