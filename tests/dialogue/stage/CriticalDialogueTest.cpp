/*
 * Plays one dialogue of five entries and three answers on the critical dialogue screen and checks
 * faces, sides, answers, interruption and closing. The fixture hands the script to StageWorld,
 * places the panel and a UIController under the root and lets a few frames pass. Each test then
 * calls Begin, which triggers a fresh instance and stops while the first line is still being
 * written. From there GoOn reads a line to its end, whereas Press continues at once and leaves the
 * waiting to the test. The opened and closed messages end up in one string, so that their order
 * and number are checked together.
 */
#include "core/save/PersistentDataManager.h"
#include "dialogue/stage/CriticalDialoguePanel.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "dialogue/DialogueOptionList.h"
#include "dialogue/stage/Character.h"
#include "dialogue/stage/CriticalDialogue.h"
#include "dialogue/stage/StageWorld.h"
#include "engine/text/Label.h"
#include "levels/screens/UIController.h"
#include "text/richer/RicherTextfield.h"

using CriticalDialogue::DialogueEntry;

/// What everybody is told of the screen.
struct Ears : Object {
    void OnOpened() { told += "opened "; }
    void OnClosed() { told += "closed "; }
    std::string told;
};

class CriticalDialogueTest : public StageWorld {
protected:
    // The first three entries leave the side out and the last two name it. So the tests see where
    // a speaker stands by default, Bramwistle on the right and Orvanel on the left, and also that
    // the script can swap them.
    CriticalDialogueTest()
        : StageWorld(R"(
importance: Critical
Bramwistle:
    Are you a musician, or is that only dust?
    [Bramwistle looks Thinking]
Bramwistle:
    Mind the turnips.
    [Bramwistle looks Angry]
Orvanel:
    One of them played a song.
Orvanel, Right:
    Well?
    [Orvanel looks Surprised]
Bramwistle, Left:
    <link=dialogueitems>Hm.</link>
Answers:
    - Yes.
    - No.
    - Perhaps.
)")
    {
        panel = &AddScreen<CriticalDialoguePanel>("templates/screens/Critical Dialogue");
        root->Add<UIController>();
        answers = panel->object().GetInChildren<DialogueOptionList>(true);
        // Registered before any dialogue is triggered, so that the first opening is heard too.
        Messenger::AddListener<NDialoguePanelOpened, &Ears::OnOpened>(&ears);
        Messenger::AddListener<NDialoguePanelClosed, &Ears::OnClosed>(&ears);
        Frames(5);
    }

    std::shared_ptr<DialogueInstance> Begin()
    {
        // A new instance for each call: a second Begin in the same test starts at entry 0 and
        // leaves the first instance where it was.
        std::shared_ptr<DialogueInstance> dialogue = Talk();
        panel->TriggerDialogue(dialogue);
        // Long enough for the panel to open, but too short for the first line to be complete.
        // Tests that compare the written share depend on both.
        Play(2);
        return dialogue;
    }
    void GoOn() { StageWorld::GoOn(*panel); }
    void Press() { panel->object().GetInChildren<ContinuePrompt>(true)->onContinue(); }

    const DialogueEntry& side(const char* name) const
    {
        return *panel->object().Find("Stage/" + std::string(name))->Get<DialogueEntry>();
    }
    /// Who is seen there, and in which mood.
    std::string portrait(const char* name) const
    {
        // The mood is the name of the first active child of "Breath" other than "Body". The
        // character's name is cut at "(", so "Orvanel(Clone)" would give "Orvanel"; without a
        // bracket it stays whole. If no character on that side shows a mood, the result is empty.
        for (const Character* each : side(name).object().GetAllInChildren<Character>())
            for (const SceneObject* clip : each->object().Find("Breath")->children())
                if (clip->activeSelf() && clip->name() != "Body")
                    return each->name().substr(0, each->name().find("(")) + " " + clip->name();
        return {};
    }

    float spacing(const char* name) const
    {
        return side(name).object().Find("Lines")->Get<VerticalLayoutGroup>()->spacing();
    }

    float writtenShare(const char* name) const
    {
        Label& label = *side(name).textfield().textfield();
        // The label may allow more characters than it has: 40 allowed of 20 would give 2. The cap
        // makes a complete line exactly 1, which the tests compare with.
        return std::min(1.0f, float(label.visibleCharacters()) / float(label.characterCount()));
    }

    CriticalDialoguePanel* panel;
    DialogueOptionList* answers;
    Ears ears;
};

TEST_F(CriticalDialogueTest, EachSpeaksFromHisSideAndKeepsHisFaceWhileHeGoesOn)
{
    std::shared_ptr<DialogueInstance> dialogue = Begin();
    EXPECT_EQ(portrait("Right"), "Bramwistle Thinking");
    GoOn();
    EXPECT_EQ(portrait("Right"), "Bramwistle Angry");
    GoOn();
    EXPECT_EQ(portrait("Left"), "Orvanel Neutral");
    EXPECT_EQ(portrait("Right"), "");
    GoOn();
    EXPECT_EQ(portrait("Right"), "Orvanel Surprised");
    // Taken one entry before the line with the link, as the wider spacing is expected only with
    // that line.
    float usual = spacing("Left");
    GoOn();
    EXPECT_EQ(spacing("Left"), usual + 50) << "for the pictures of things";
    EXPECT_EQ(portrait("Left"), "Bramwistle Neutral");
    EXPECT_EQ(dialogue->currentEntry, 4);
    // Bramwistle speaks in three entries and is expected once; Orvanel speaks as well and is not
    // expected at all.
    EXPECT_EQ(PersistentDataManager::GetOtherData("CharactersTalkedTo").GetString("characters"),
              "Bramwistle");
}

TEST_F(CriticalDialogueTest, APressShowsTheRestOfTheLineBeforeItGoesOn)
{
    std::shared_ptr<DialogueInstance> dialogue = Begin();
    EXPECT_LT(writtenShare("Right"), 1);
    // With the line unfinished, the first press only completes it and the entry stays 0. It takes
    // the second to reach entry 1.
    Press();
    Play(0.2f);
    EXPECT_EQ(writtenShare("Right"), 1);
    EXPECT_EQ(dialogue->currentEntry, 0);
    Press();
    Play(0.2f);
    EXPECT_EQ(dialogue->currentEntry, 1);
}

TEST_F(CriticalDialogueTest, TheFirstAnswerCountsAndEndsIt)
{
    std::shared_ptr<DialogueInstance> dialogue = Begin();
    std::vector<int> chosen;
    dialogue->OnCompleteWithChoice.Add(nullptr,
                                       [&](DialogueInstance&, int index) { chosen.push_back(index); });
    // Four of these lead from entry 0 to entry 4, and the fifth leaves that last line for the
    // answers.
    for (int lines = 0; lines < 5; ++lines)
        GoOn();
    std::vector<DialogueOptionButton*> buttons = answers->object().GetAllInChildren<DialogueOptionButton>();
    ASSERT_EQ(buttons.size(), 3);
    EXPECT_EQ(events->selected(), &buttons[0]->object());
    Press(); // no way around an answer
    Play(1);
    EXPECT_FALSE(dialogue->hasCompleted());

    buttons[1]->InvokeClick();
    // Clicked before a single frame has passed since the other click, so the buttons may still be
    // there. Only index 1, "No.", may be reported.
    buttons[2]->InvokeClick();
    Play(1);
    EXPECT_EQ(chosen, std::vector{1});
    EXPECT_TRUE(dialogue->hasCompleted());
    EXPECT_FALSE(panel->isSeen());
    EXPECT_EQ(ears.told, "opened closed ");
}

TEST_F(CriticalDialogueTest, NobodyWhoHurriesThroughTheLinesAnswersUnread)
{
    std::shared_ptr<DialogueInstance> dialogue = Begin();
    int answered = 0;
    dialogue->OnCompleteWithChoice.Add(nullptr, [&](DialogueInstance&, int) { ++answered; });
    // Presses and submits every 0.1 seconds, which is five frames. A call with 0.1 makes one turn,
    // a call with 0.5 makes five.
    auto hurry = [&](float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f, Play(0.1f)) {
            Press();
            if (events->selected())
                events->Submit();
        }
    };
    while (!answers->first())
        hurry(0.1f);
    // Answers that have just appeared must ignore half a second of submitting. Within the next
    // half second exactly one submit counts, and those after it change nothing.
    hurry(0.5f);
    EXPECT_EQ(answered, 0);
    hurry(0.5f);
    EXPECT_EQ(answered, 1);
}

TEST_F(CriticalDialogueTest, StaysOpenForTheNextDialogueAndGoesOnWhereOneWasInterrupted)
{
    std::shared_ptr<DialogueInstance> first = Begin();
    GoOn();
    GoOn();
    std::shared_ptr<DialogueInstance> urgent = Begin();
    EXPECT_EQ(portrait("Right"), "Bramwistle Thinking");
    // The urgent dialogue ends and the first is triggered again with no frame between them, so the
    // panel has no time to close and "opened " stays the only message. The first instance has kept
    // its entry 2, where Orvanel speaks from the left.
    urgent->SetComplete();
    panel->TriggerDialogue(first);
    Play(2);
    EXPECT_EQ(portrait("Left"), "Orvanel Neutral");
    EXPECT_EQ(ears.told, "opened ");
}

TEST_F(CriticalDialogueTest, ALevelThatGoesTakesItAlongAndNothingMoreIsSaid)
{
    std::shared_ptr<DialogueInstance> dialogue = Begin();
    // Taken in the middle of a line. The same share three seconds later shows that the writing has
    // stopped, which a finished line couldn't show.
    float written = writtenShare("Right");
    Messenger::Dispatch(NLevelUnloading{});
    Play(3);
    EXPECT_FALSE(panel->isSeen());
    EXPECT_EQ(writtenShare("Right"), written);

    panel->Hide(); // as the loading screen has every panel do
    // Hiding a panel that is already gone must not send a second closed message.
    EXPECT_EQ(ears.told, "opened closed ");
}
