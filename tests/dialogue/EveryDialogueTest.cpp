/*
 * Plays each of the game's own dialogues to its end, once for each answer it offers. The
 * constructor loads the real content, managers and panels and lets one object stand in for every
 * character. PlayThrough then clicks through a dialogue and returns its instance, or null when it
 * got stuck.
 */
#include "dialogue/DialogueManager.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/DialogueOptionList.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/run/Log.h"
#include "levels/Managers.h"

/// The game's own dialogues on its own panels, before somebody who stands in for all who speak.
class EveryDialogueTest : public World {
protected:
    EveryDialogueTest()
    {
        Files::SetContent(CONTENT_DIR);
        InitialiseManagers();
        Make(R"({"name": "Interface",
            "components": {"Canvas": {"referenceSize": [1920, 1080]}, "EventSystem": {}, "UIController": {}, "FontManager": {}},
            "children": [{"template": "templates/screens/Speech Bubbles"}, {"template": "templates/screens/Critical Dialogue"}]})");
        SceneObject::Create("Camera").Add<Camera>().transform().SetPosition({0, 0, -10});
        // Overrides for all the ids there are, so that no dialogue fails for want of somebody in
        // the scene.
        for (const auto& [id, name] : EnumNames<CharacterIds>::all)
            speakers.push_back({.character = id, .target = &speaker});
        Frames(5);
    }

    /// Goes on as a player does, and gives that answer, until nobody replies any more. None when there is no end.
    std::shared_ptr<DialogueInstance> PlayThrough(const DialogueSettings& dialogue, int answer)
    {
        std::shared_ptr<DialogueInstance> said;
        // Sharing ownership keeps the instance alive for the checks after the manager is done with
        // it.
        auto onStarted = [&](DialogueInstance& instance) { said = instance.shared_from_this(); };
        DialogueManager::TryTriggerDialogue(DialogueReference(dialogue.guid()), &speaker,
                                            {&speaker, onStarted}, {}, true, speakers);
        // A completed dialogue isn't enough: its reply may still be waiting or being said.
        auto isOver = [&] {
            return said && said->hasCompleted() && !DialogueManager::isAnyQueuedOrRunning();
        };
        // The limit keeps a dialogue without an end from hanging the test. One with three entries
        // gets 60 * 5 = 300 rounds.
        for (size_t i = 0; i < 60 * (dialogue.entries().size() + 2) && !isOver(); ++i) {
            Play(0.3f);
            std::vector<DialogueOptionButton*> answers = Scenes::GetAll<DialogueOptionButton>();
            // Answers go before the prompt. A reply may offer fewer of them than the first
            // question, so the index is held to the last button: answer 2 of two buttons clicks
            // the second.
            if (!answers.empty())
                answers.at(std::min(size_t(answer), answers.size() - 1))->InvokeClick();
            else if (auto* prompt = Scenes::Get<ContinuePrompt>())
                prompt->onContinue();
        }
        Play(2); // the panels go
        return isOver() ? said : nullptr;
    }

    // Created before the constructor's body runs, so the overrides there can point to it.
    SceneObject& speaker = SceneObject::Create("Speaker");
    DialogueManager::CharacterOverrides speakers;
};

TEST_F(EveryDialogueTest, HasAnEndWhateverOneAnswers)
{
    // A dialogue without options is still played once, hence the 1.
    for (const Ref<DialogueSettings>& dialogue : DialogueMasterSettings::instance()->dialogues())
        for (int answer = 0; answer < std::max(1, int(dialogue->options().size())); ++answer) {
            std::shared_ptr<DialogueInstance> said = PlayThrough(*dialogue, answer);
            ASSERT_TRUE(said) << "nobody gets out of " << dialogue->guid() << " by answer " << answer;
            // Ending isn't enough; the instance must also have reached its last entry.
            EXPECT_EQ(said->currentEntry, int(dialogue->entries().size()) - 1) << dialogue->guid();
        }
    EXPECT_EQ(Log::contentProblems(), 0);
    // With no dialogues loaded the loop above would pass without testing anything.
    EXPECT_GT(DialogueMasterSettings::instance()->dialogues().size(), 100u);
}
