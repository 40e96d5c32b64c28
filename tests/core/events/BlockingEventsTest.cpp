/*
 * Checks which of several dialogues, popups and cutscenes the arbiter shows next, and what it
 * interrupts, drops or brings back. Chat, Scripted and Screens stand for the real screens: they
 * write what they are told to show into one shared list, and the test ends them by hand. Popups
 * and the closing of the dialogue panel come after a short delay, so tests let time pass with
 * Play. Seen() empties the list as it reads it, so each check covers what happened since the one
 * before.
 */
#include "core/events/BlockingEventsManager.h"

#include "core/bus/Messenger.h"
#include "core/messages/LevelMessages.h"
#include "engine/World.h"
#include "engine/object/Scene.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

using Arbiter = BlockingEventsManager;
using enum DialogueImportance;

static std::vector<std::string> seen;

/// Those that aren't critical show in a bubble, and complete when it is stopped.
struct Chat : IBlockingDialogue {
    Chat(std::string name, DialogueImportance importance, int character = 0)
        : name(std::move(name)), level(importance), characters{CharacterIds(character)}
    {
    }

    DialogueImportance importance() const override { return level; }
    const std::vector<CharacterIds>& involvedCharacters() const override { return characters; }
    bool hasCompleted() const override { return completed; }
    void StartDialogue() override
    {
        isShown = true;
        seen.push_back(name);
    }
    void StopDialogue() override
    {
        // Completes only if it was on screen, and once. With completesWhenStopped off it stays
        // unfinished, and the arbiter has to show it again later.
        if (std::exchange(isShown, false) && completesWhenStopped)
            End();
    }
    void WhenEnded(Delegate<> onComplete, Delegate<> onCancelled) override
    {
        complete.Add(std::move(onComplete));
        cancelled.Add(std::move(onCancelled));
    }
    void End()
    {
        // The callbacks run while hasCompleted() is still false, so whoever is called here can't
        // go by that flag.
        complete.RaiseOnce();
        completed = true;
    }

    std::string name;
    DialogueImportance level;
    std::vector<CharacterIds> characters;
    Event<> complete, cancelled;
    bool completed = false, isShown = false, completesWhenStopped = true;
};

struct Scripted : Component, IBlockingCutscene {
    void StartCutscene() override { seen.push_back(name()); }
    Event<>& onCompleted() override { return completed; }
    Event<> completed;
};

struct Screens : Component, IPopupScreen, ICriticalDialogueScreen {
    bool ShowPopup(PopupType, const std::string& data, bool, Delegate<> onComplete) override
    {
        // A refused popup never calls onComplete, so the arbiter must move on by itself.
        if (data == "unknown")
            return false;
        seen.push_back("popup " + data);
        // Kept so that the test can close the popup as a player would. Only the latest one is
        // held.
        closePopup = onComplete;
        return true;
    }
    void HidePopup(PopupType) override
    {
        seen.push_back("popup hides");
        // Completion arrives while the arbiter is still inside its own call to hide the popup.
        closePopup();
    }
    void Close(Delegate<> onHidden) override
    {
        seen.push_back("panel closes");
        onHidden();
    }
    Delegate<> closePopup;
};

class BlockingEventsTest : public World {
protected:
    BlockingEventsTest() { seen.clear(); }

    static std::shared_ptr<Chat> Queue(std::string name, DialogueImportance importance, int character = 0)
    {
        // Shared with the arbiter, so the test can end the dialogue or look at it later.
        auto talk = std::make_shared<Chat>(std::move(name), importance, character);
        EXPECT_TRUE(Arbiter::QueueDialogue(talk));
        return talk;
    }
    static bool Popup(const char* data)
    {
        return Arbiter::QueueImportantPopup(PopupType::QuestPopup, data, true);
    }
    static std::vector<std::string> Seen() { return std::exchange(seen, {}); }

    Screens& screens = SceneObject::Create("Screens").Add<Screens>();
    Scripted& cutscene = SceneObject::Create("cutscene").Add<Scripted>();
};

TEST_F(BlockingEventsTest, TheDialoguePanelClosesOnceNothingCriticalIsSaidAnyMore)
{
    auto first = Queue("first", Critical);
    auto second = Queue("second", Critical);
    EXPECT_TRUE(Arbiter::TryQueueIngameCutscene(cutscene));
    // The same cutscene can't wait twice.
    EXPECT_FALSE(Arbiter::TryQueueIngameCutscene(cutscene));
    EXPECT_THAT(Seen(), ElementsAre("first"));
    first->End();
    // The cutscene was queued after "second" but goes before it. The panel doesn't close in
    // between, because something critical is still to be said.
    EXPECT_THAT(Seen(), ElementsAre("cutscene"));
    cutscene.completed();
    EXPECT_THAT(Seen(), ElementsAre("second"));
    second->End();
    // Too short for the panel to close; with the next 0.2 seconds it does.
    Play(0.1f);
    EXPECT_THAT(Seen(), IsEmpty());
    Play(0.2f);
    EXPECT_THAT(Seen(), ElementsAre("panel closes"));
    EXPECT_FALSE(Arbiter::isInActiveEvent());
}

TEST_F(BlockingEventsTest, IdleThingsRunSideBySideUntilSomethingCriticalComes)
{
    auto idle = Queue("idle", Insignificant);
    auto waiting = Queue("waiting", Significant);
    auto important = Queue("important", Important);
    Arbiter::QueueInsignificantPopup(PopupType::QuestPopup, "hint", false);
    // The popup appears beside the idle bubble, while the two more important dialogues still wait.
    Play(0.3f);
    EXPECT_THAT(Seen(), ElementsAre("idle", "popup hint"));

    // Clears the screen at once: the popup is hidden and the idle dialogue stopped, which
    // completes it.
    Arbiter::TryQueueIngameCutscene(cutscene);
    EXPECT_TRUE(idle->completed);
    EXPECT_THAT(Seen(), ElementsAre("popup hides", "cutscene"));
    // Belongs to the popup that has gone. It must not end the cutscene that now runs.
    screens.closePopup(); // too late to matter
    cutscene.completed();
    EXPECT_THAT(Seen(), ElementsAre("important")); // "waiting" was dropped

    // An important dialogue that was cut off without completing is shown again after the cutscene,
    // hence its second appearance in the list.
    important->completesWhenStopped = false;
    Arbiter::TryQueueIngameCutscene(cutscene);
    cutscene.completed();
    EXPECT_THAT(Seen(), ElementsAre("cutscene", "important"));
    important->End();
    EXPECT_FALSE(Arbiter::isInActiveEvent());
}

TEST_F(BlockingEventsTest, APopupThatIsNotYetShownLetsOthersGoFirst)
{
    EXPECT_TRUE(Popup("a"));
    EXPECT_FALSE(Popup("a"));
    // "a" is queued but waits out its delay, so the cutscene can still go first.
    Arbiter::TryQueueIngameCutscene(cutscene);
    EXPECT_THAT(Seen(), ElementsAre("cutscene"));
    cutscene.completed();
    Play(0.3f);
    EXPECT_TRUE(Popup("unknown")); // ends by itself
    EXPECT_TRUE(Popup("b"));
    // By now "a" is on screen, and this kind of popup isn't interrupted: the cutscene waits until
    // it is closed.
    Arbiter::TryQueueIngameCutscene(cutscene);
    EXPECT_THAT(Seen(), ElementsAre("popup a"));
    screens.closePopup();
    cutscene.completed();
    // Long enough to get past "unknown", which the screen refuses, and to show "b".
    Play(0.6f);
    EXPECT_THAT(Seen(), ElementsAre("cutscene", "popup b"));
}

TEST_F(BlockingEventsTest, ACardLeavesBubblesAloneAndMakesWayForWhatFillsTheScreen)
{
    auto bubble = Queue("bubble", Significant);
    Arbiter::QueueImportantPopup(PopupType::ReceiveItemPopup, "Flute", false);
    Play(0.3f);
    // This popup is queued with false, unlike those from Popup(), and leaves the bubble alone.
    EXPECT_FALSE(bubble->completed);
    bubble->End();
    Queue("next bubble", Insignificant);
    EXPECT_THAT(Seen(), ElementsAre("bubble", "popup Flute", "next bubble"));

    auto critical = Queue("critical", Critical);
    EXPECT_THAT(Seen(), ElementsAre("popup hides", "critical"));
    critical->End();
    Play(0.6f);
    EXPECT_THAT(Seen(), ElementsAre("panel closes", "popup Flute")); // nobody had read it
    // After four seconds on screen the card counts as read. The cutscene still hides it, but it
    // doesn't come back as it did above.
    Play(4);
    Arbiter::TryQueueIngameCutscene(cutscene);
    cutscene.completed();
    Play(0.6f);
    EXPECT_THAT(Seen(), ElementsAre("popup hides", "cutscene"));
}

TEST_F(BlockingEventsTest, AForcedDialogueIsNextAndNobodyIsLostWhenItIsStopped)
{
    auto talking = Queue("talking", Critical);
    auto forced = Queue("forced", Important);
    auto other = Queue("other", Critical);
    // Moves the waiting dialogue ahead of "other", although that one is critical and this one
    // isn't.
    Arbiter::QueueOrMoveDialogueToCriticalFront(forced);
    EXPECT_FALSE(Arbiter::QueueDialogue(forced));
    talking->End();
    // The forced dialogue shows in a bubble, so it has to wait until the panel has closed.
    EXPECT_THAT(Seen(), ElementsAre("talking"));
    Play(0.3f);
    EXPECT_THAT(Seen(), ElementsAre("panel closes", "forced"));

    // Stopping the forced one completes it, in the middle of the change to the cutscene.
    Arbiter::TryQueueIngameCutscene(cutscene);
    EXPECT_THAT(Seen(), ElementsAre("cutscene"));
    EXPECT_TRUE(forced->completed);
    // "other" neither slipped in ahead of the cutscene nor got lost when the forced one completed.
    cutscene.completed();
    EXPECT_THAT(Seen(), ElementsAre("other"));
}

TEST_F(BlockingEventsTest, ChatterEndsWhereItIsNotWanted)
{
    auto first = Queue("first", Insignificant, 1);
    Queue("same character", Insignificant, 2);
    auto second = Queue("second", Important, 2);
    Queue("another", Insignificant, 3);
    // Reaches the dialogue on screen as well as the waiting ones. Stopping "first" completes it
    // and makes room for the next.
    Arbiter::RemoveAllIncludingActive<DialogueEvent>(
        [](const DialogueEvent& each) { return each.dialogue->involvedCharacters()[0] == CharacterIds(1); });
    EXPECT_TRUE(first->completed);
    EXPECT_THAT(Seen(), ElementsAre("first", "same character"));

    Queue("later", Insignificant, 2);
    Arbiter::RemoveAllIncludingActive<DialogueEvent>(
        [](const DialogueEvent& each) { return each.dialogue->importance() == Insignificant; });
    // The chatter on screen was stopped, and neither "another" nor "later" is ever shown.
    EXPECT_THAT(Seen(), ElementsAre("second"));
    second->End();
    EXPECT_FALSE(Arbiter::isInActiveEvent());
}

TEST_F(BlockingEventsTest, OthersSeeWhatIsNextAndTakeWhatIsNotUrgent)
{
    // With nothing queued, both return an empty element.
    EXPECT_FALSE(Arbiter::PeekNext() || Arbiter::TryPopNextInsignificant());
    Queue("talking", Critical);
    Popup("card");
    auto chatter = Queue("chatter", Important);
    Arbiter::QueueInsignificantPopup(PopupType::QuestPopup, "hint", false);
    auto isChatter = [&](const EventQueue::Element& event) {
        // The queue holds popups and cutscenes too, so the cast may give null.
        auto* dialogue = dynamic_cast<const DialogueEvent*>(event.get());
        return dialogue && dialogue->dialogue == chatter;
    };
    // "talking" is on screen, so the rest waits. Peeking finds the card, while popping passes over
    // it and takes the hint, then the chatter.
    EventQueue::Element card = Arbiter::PeekNext(), hint = Arbiter::TryPopNextInsignificant();
    EXPECT_TRUE(card && hint && card != hint && !isChatter(card) && !isChatter(hint));
    EXPECT_TRUE(isChatter(Arbiter::TryPopNextInsignificant()));
    EXPECT_FALSE(Arbiter::TryPopNextInsignificant());
    EXPECT_EQ(Arbiter::PeekNext(), card) << "it stays";
}

TEST_F(BlockingEventsTest, NothingOutlivesTheLevel)
{
    auto critical = Queue("critical", Critical);
    Queue("next", Critical);
    Popup("a");
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_FALSE(Arbiter::isInActiveEvent());
    // Asks by the base type with a condition that is always true, so no kind of event may be left.
    EXPECT_FALSE(Arbiter::HasAny<EventQueueElement>([](const auto&) { return true; }));

    // A cutscene that goes with its scene doesn't hold up the game for ever.
    Arbiter::TryQueueIngameCutscene(cutscene);
    Arbiter::QueueInsignificantPopup(PopupType::QuestPopup, "hint", false);
    // A destroyed cutscene never raises its completed event, yet the hint must still get its turn.
    DestroyNow(&cutscene);
    Play(0.3f);
    EXPECT_THAT(Seen(), ElementsAre("critical", "cutscene", "popup hint"));
}
