/*
 * Gives dialogue tests the real screens with a script of their own. The constructor builds a
 * content folder out of the test's files and copies of the game's folders, and only then makes it
 * the current one. The helpers load from it, so they work only after construction.
 */
#pragma once

#include "dialogue/DialogueInstance.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "engine/assets/Assets.h"
#include "input/InputManager.h"
#include "ui/UIWorld.h"

/// The game's own screens, with one dialogue and other files of the test's own.
class StageWorld : public UIWorld {
protected:
    explicit StageWorld(const char* play,
                        std::initializer_list<std::pair<const char*, std::string>> files = {})
    {
        Files::Path content = folder / "stage";
        for (const auto& [name, text] : files)
            Files::Write(content / name, text);
        Files::Write(content / "dialogues/Talk.dialogue", play);
        // The game's dialogues are not copied. The test's files must not share a path with a
        // copied one, as copying without an overwrite option throws on a file that exists.
        for (const char* each : {"catalogue.json", "animations", "art", "fonts", "input", "items", "people",
                                 "settings", "templates", "texts"})
            std::filesystem::copy(Files::Path(CONTENT_DIR) / each, content / each,
                                  std::filesystem::copy_options::recursive);
        Files::SetContent(content);
        SceneObject::Create("Input").Add<InputManager>();
    }

    template <class Panel>
    Panel& AddScreen(const std::string& address)
    {
        // The component must sit on the template's root object, since the result is dereferenced
        // unchecked.
        return *Clone(*Assets::Load<SceneObject>(address), root).Get<Panel>();
    }

    static std::shared_ptr<DialogueInstance> Talk()
    {
        return std::make_shared<DialogueInstance>(
            *DialogueMasterSettings::instance()->TryGetDialogue("Talk"));
    }

    /// As a player who reads the line.
    static void GoOn(Component& panel)
    {
        // Six seconds let the line finish, so the single press leads to the next one instead of
        // only completing this one.
        Play(6);
        panel.object().GetInChildren<ContinuePrompt>(true)->onContinue();
        Play(2);
    }
};
