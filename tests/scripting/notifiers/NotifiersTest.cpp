/*
 * Checks components that turn happenings in the game into notifications: items collected, things
 * picked up or put down, a tune played, a saw moved. The tests add listeners that record what they
 * hear, cause the happening through the inventory, a message, an event or a new position, and
 * compare the record. Some notifiers also keep a state that can be asked for later, and the one
 * for tunes must carry it through a save.
 */
#include "core/messages/PlayerMessages.h"
#include "core/messages/StoryMessages.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "scripting/Scripted.h"
#include "scripting/notifiers/MoveDistanceNotifier.h"
#include "tunes/TuneReactor.h"
#include "tunes/TuneWorld.h"

using NotifiersTest = TuneWorld;

class HeroNotifiersTest : public World {
protected:
    ~HeroNotifiersTest() override { Scenes::Quit(); }
};

TEST_F(HeroNotifiersTest, TellWhatHappensToTheHero)
{
    Author(
        {{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
         {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
         {"items/Inspiration.asset.json", R"({"type": "ItemId", "guid": "i", "isItemInspiration": true})"}});
    // Comes after Author, which supplies the ItemId assets, and before the first lookup of an
    // item.
    ItemIdTransitionHelper::Initialize();
    SceneObject& made =
        Make(R"({"children": [{"name": "Note", "components": {"CollectInspirationNotifier": {}}},
        {"name": "Bag", "components": {"InventoryChangedNotifier": {}}},
        {"name": "Hand", "components": {"PickupChangedNotifier": {}}}]})");
    std::string heard;
    // All three notifiers write to one string, so it shows who spoke, how often and in which
    // order.
    for (SceneObject* each : made.children())
        each->Get<IChangeNotifier>()->onChanged().Add(nullptr,
                                                      [&heard, each] { heard += each->name() + ";"; });
    BeginLevel(made);
    InventorySaveDataManager::AddItem(ItemIdTransitionHelper::GetItemId("Pear"), 1);
    // The exchange empties the record, so each check sees only what the last action caused. A pear
    // concerns the bag alone; inspiration is heard by the bag first and then by the note.
    EXPECT_EQ(std::exchange(heard, ""), "Bag;");
    InventorySaveDataManager::AddItem(ItemIdTransitionHelper::Inspiration(), 1);
    EXPECT_EQ(std::exchange(heard, ""), "Bag;Note;");
    Messenger::Dispatch(NPlayerIsPickingUp{});
    Messenger::Dispatch(NPlayerIsPuttingDown{});
    EXPECT_EQ(heard, "Hand;Hand;");
}

TEST_F(NotifiersTest, ATunePlayedSomewhereIsRemembered)
{
    const char* authored =
        R"({"components": {"GuidComponent": {"guid": "x"}, "TuneStartedDettector": {"tuneEffect": "Owl"}},
                               "children": [{"name": "Owl", "components": {"TuneReactor": {}}}]})";
    // Both scenes exist from the start, but the second begins its level only when there is a saved
    // state to give it.
    SceneObject &before = Make(authored), &after = Make(authored);
    auto* played = before.Get<INotifyingInteractionRequirement>();
    int changes = 0;
    played->onChanged().Add(nullptr, [&] { ++changes; });
    Frames();
    EXPECT_FALSE(played->isSatisfied());
    // Raises the reactor's event directly, so no music has to be played. The notifier must take it
    // as a tune played and tell of it once.
    before.Find("Owl")->Get<TuneReactor>()->OnStopTuneEffect()(Tune::Lure);
    EXPECT_TRUE(played->isSatisfied());
    EXPECT_EQ(changes, 1);
    BeginLevel(after, SavedState(before));
    EXPECT_TRUE(after.Get<INotifyingInteractionRequirement>()->isSatisfied());
}

TEST_F(NotifiersTest, ASawTellsItsWay)
{
    SceneObject& made = Make(
        R"({"children": [{"name": "Start", "position": [1, 0, 0]}, {"name": "End", "position": [3, 0, 0]},
        {"name": "Saw", "position": [0, 1, 0], "components": {"MoveDistanceNotifier": {"startPoint": "Start", "endPoint": "End"}}}]})");
    Transform& saw = made.Find("Saw")->transform();
    auto* notifier = saw.object().Get<MoveDistanceNotifier>();
    std::vector<float> heard;
    notifier->onMoved.Add(nullptr, [&](float distance) { heard.push_back(distance); });
    BeginLevel(made);
    // Only the jump to 2 may be heard: the first position is where the saw already stands, steps
    // of 0.0005 are too small to tell, and the last position repeats the one before. The jump
    // measures 1.999, hence the tolerance.
    for (float x : {0.0f, 0.0005f, 0.001f, 2.0f, 2.0f}) {
        saw.SetPosition({x, 1, 0});
        Frames();
    }
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NEAR(heard[0], 2, 0.01f);
    // From 1 to 3 the way is 2 long, and the saw at 2 has done 1 of it: 0.5. Its height of 1 above
    // the line doesn't count.
    EXPECT_NEAR(notifier->positionT(), 0.5f, 1e-5f);
    saw.SetPosition({0, 1, 0}); // behind the start
    // At 0 it is 1 away from the start on the other side, and the same 0.5 is expected, without a
    // sign.
    EXPECT_NEAR(notifier->positionT(), 0.5f, 1e-5f);
}
