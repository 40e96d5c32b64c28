/*
 * Runs the game's own popup templates and checks when popups appear, close, wait and return. The
 * fixture clones the popup screens under the UI root and keeps their controller. Show asks that
 * controller for a popup and counts its completions, while a listener component turns the
 * controller's messages into text. The tests move time on with Play and then compare the count,
 * the popup's state and the recorded text.
 */
#include "ui/UIWorld.h"

#include "core/levels/LevelStart.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/save/Owed.h"
#include "engine/assets/Assets.h"
#include "engine/text/Label.h"
#include "input/InputMessages.h"
#include "progress/inventory/ItemId.h"
#include "progress/quests/QuestSettings.h"
#include "screens/popups/BasePopup.h"
#include "screens/popups/PopupController.h"
#include "text/localisation/LocalisationSettings.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

/// What popups tell the rest of the game.
struct PopupListener : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NPopupChangedShowing, &PopupListener::OnChanged>(this);
    }
    void OnChanged(NPopupChangedShowing& message)
    {
        // A popup that appears and holds the player's input is recorded as "shown, hero waits";
        // one that goes without holding it is just "gone".
        told.push_back(std::string(message.isShowing ? "shown" : "gone") +
                       (message.stopPlayerInput ? ", hero waits" : ""));
    }
    // Hands over the record and leaves it empty, so each check sees only what was told since the
    // one before.
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    std::vector<std::string> told;
};

/// The game's own popups.
class PopupsTest : public UIWorld {
protected:
    PopupsTest()
    {
        Files::SetContent(CONTENT_DIR);
        ItemIdTransitionHelper::Initialize();
        SceneObject& screens = Clone(*Assets::Load<SceneObject>("templates/screens/Popups"), root);
        popups = screens.Get<PopupController>();
        for (RootPanel* panel : screens.GetAllInChildren<RootPanel>(true))
            panel->Initialise();
        Frames(2);
        // Throws away anything told during the set-up, so a test's record starts with its own
        // popups.
        listener.Told();
    }

    bool Show(PopupType type, const std::string& data, bool stopsHero = false)
    {
        return popups->ShowPopup(type, data, stopsHero, {nullptr, [this] { ++completed; }});
    }
    static void Cancel() { Messenger::Dispatch(NUiInputCancelPerformed{}); }

    Ref<PopupController> popups;
    // As a member initialiser this runs before the constructor's body, so the listener already
    // exists when the popups are cloned.
    PopupListener& listener = SceneObject::Create("Listener").Add<PopupListener>();
    int completed = 0;
};

TEST_F(PopupsTest, StayUntilThePlayerHasHadTimeToReadAndClosesThem)
{
    ASSERT_TRUE(Show(PopupType::ReceiveItemPopup, "Flute,0"));
    BasePopup* popup = popups->GetPopup(PopupType::ReceiveItemPopup);
    Play(0.8f);
    EXPECT_EQ(popup->object().Find("Card/Content/Title")->Get<Label>()->text(), "Flute");
    // A cancel 0.8 seconds after the request comes too soon: the popup still shows at 1 second,
    // and the close button is not active until some time before 2.
    Cancel();
    Play(0.2f);
    EXPECT_TRUE(popup->isShowing()) << "too early";
    EXPECT_FALSE(popup->btnClose().object().activeSelf());
    Play(1);
    EXPECT_TRUE(popup->btnClose().object().activeSelf());
    popup->btnClose().InvokeClick();
    Frames(2);
    Cancel(); // on its way out
    // Completion is reported once the popup has finished leaving, not at the click, and the extra
    // cancel does not bring a second one.
    EXPECT_EQ(completed, 0);
    Play(0.5f);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(popup->isSeen());
    EXPECT_THAT(listener.Told(), ElementsAre("shown", "gone"));
}

TEST_F(PopupsTest, GoByThemselvesAfterAWhile)
{
    ASSERT_TRUE(Show(PopupType::ReceiveItemPopup, "Flute,0"));
    // Nothing has completed at 7.5 seconds and the popup has closed itself by 8.5, with no input
    // in between.
    Play(7.5f);
    EXPECT_EQ(completed, 0);
    Play(1);
    EXPECT_EQ(completed, 1);
}

TEST_F(PopupsTest, SpeakTheLanguageThatIsChosenMeanwhile)
{
    ASSERT_TRUE(Show(PopupType::ReceiveItemPopup, "Flute,0"));
    Play(1);
    // The popup is already open here, so its title has to follow the change without being shown
    // again.
    LocalisationSettings::SetLanguageIndex(1);
    auto& title = *popups->GetPopup(PopupType::ReceiveItemPopup)->object().Find("Card/Content/Title");
    EXPECT_EQ(title.Get<Label>()->text(), "Флейта");
}

TEST_F(PopupsTest, AreNotShownWithoutContent)
{
    EXPECT_FALSE(Show(PopupType::ReceiveItemPopup, "No such thing,0"));
    EXPECT_FALSE(Show(PopupType::ReceiveItemPopup, ""));
    Play(1);
    EXPECT_TRUE(listener.Told().empty());
}

TEST_F(PopupsTest, GoWithTheLevelAlsoWhileTheyWait)
{
    // With "Flute,2" the popup is still waiting after a second, so the record below holds "gone"
    // without a "shown" before it.
    ASSERT_TRUE(Show(PopupType::ReceiveItemPopup, "Flute,2"));
    Play(1);
    Messenger::Dispatch(NLevelUnloading{});
    // Unloading completes the popup at once, without time being played, even though it never
    // appeared.
    EXPECT_EQ(completed, 1);
    Play(3);
    EXPECT_THAT(listener.Told(), ElementsAre("gone"));

    ASSERT_TRUE(Show(PopupType::ReceiveItemPopup, "Drum,0"));
    Play(1);
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_EQ(completed, 2);
    EXPECT_FALSE(popups->GetPopup(PopupType::ReceiveItemPopup)->isSeen());
}

TEST_F(PopupsTest, OneThatStopsTheHeroDoesSoBesideAnother)
{
    Show(PopupType::InstrumentLevelupPopup, "2", true); // never stops him
    Play(0.5f);
    Show(PopupType::ReceiveItemPopup, "Flute,0", true);
    Play(0.5f);
    // Only the second request yields "hero waits", although both pass true and the first popup has
    // not gone yet.
    EXPECT_THAT(listener.Told(), ElementsAre("shown", "shown, hero waits"));
}

TEST_F(PopupsTest, CardsThatNobodySawComeAgainAfterTheGameWasLeft)
{
    auto isShown = [this](PopupType type) { return popups->GetPopup(type)->isShowing(); };
    // Acts out leaving and returning: the level unloads, what is owed goes through Json and back,
    // and a level loads as from a save. The order matters, since the save has to hold what the
    // unloading left unseen.
    auto continueGame = [] {
        Messenger::Dispatch(NLevelUnloading{});
        Json saved = Json::Object();
        Owed::Save(saved);
        Owed::Load(saved);
        Messenger::Dispatch(CLoadLevel{.isFromSave = true});
        Messenger::Dispatch(NLevelReady{});
    };
    // Both cards are asked for, but only one second passes before the level goes, so both are
    // still owed afterwards.
    Messenger::Dispatch(CTriggerOpenInstructionPopup{.optionalValue = "5,2"});
    auto* quest = Assets::Load<QuestSettings>("quests/Tea for Bramwistle");
    ASSERT_TRUE(quest);
    Messenger::Dispatch(NQuestUnlocked{.quest = quest});
    Play(1);
    continueGame();
    Play(3.5f);
    EXPECT_TRUE(isShown(PopupType::QuestPopup));
    Play(7.5f);
    // This is 3.5 + 7.5 = 11 seconds after the return; the quest card came first and the
    // instructions followed.
    EXPECT_TRUE(isShown(PopupType::InstructionsPopup));
    Play(9);
    // By now both cards have had their time on screen, so this second return brings neither back.
    continueGame();
    Play(3.5f);
    EXPECT_FALSE(isShown(PopupType::InstructionsPopup));
    EXPECT_FALSE(isShown(PopupType::QuestPopup));
}
