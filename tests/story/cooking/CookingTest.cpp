/*
 * Plays through meals at a campfire and a bonfire, from the hero's approach to the story told and
 * the stamina gained. A test makes a fire, begins the level, then alternates between `GoTo`, which
 * moves the hero in or out of range, and `Use`, which works the fire if it lets him. What happened
 * is read from the pot's icons, the text shown, the inventory and the mover's target. Several
 * tests save and load halfway, because ingredients are taken before the story is told and the hero
 * must not lose what he paid for. Text has to be ended by the test before the next can be
 * expected.
 */
#include "ai/agents/Agent.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/ScreenMessages.h"
#include "dialogue/TalkWorld.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "player/StaminaController.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "scripting/Scripted.h"
#include "story/cooking/Recipe.h"

/// A fire in the east, and a hero who can be hungry.
class CookingTest : public TalkWorld {
protected:
    // Soup needs the pear twice, which tells whether units are counted or just kinds; tea needs a
    // single leek. Soup also names a creature to spawn.
    CookingTest()
        : TalkWorld({{"items/Leek.asset.json", R"({"type": "ItemId", "guid": "leek"})"},
                     {"recipes/Soup.asset.json",
                      R"({"type": "Recipe", "spawnAgentTemplate": "asset:templates/Inspiration",
                         "itemList": ["items/Pear", "items/Pear", "items/Leek"]})"},
                     {"recipes/Tea.asset.json", R"({"type": "Recipe", "itemList": ["items/Leek"]})"}})
    {
        pear = Assets::Load<ItemId>("items/Pear");
        leek = Assets::Load<ItemId>("items/Leek");
    }

    // The fire stands at 8 and notices the player within 4 of it, so the hero is in range at 5 and
    // out of it at 0. He cooks at 6, two before the fire. There are four spots for icons, more
    // than either recipe fills, and a missing ingredient is tinted red.
    static SceneObject& MakeFire(const std::string& kind, const std::string& fields)
    {
        return Make(
            (R"({"name": "Fire", "position": [8, 0, 0], "components": {"GuidComponent": {"guid": "fire"},
            "SphereCollider": {"isTrigger": true}, ")" +
             kind + R"(": {"ingredientPotParent": "Fire/Pot", "playerInRangeDettector": "Fire/Near",
            "playerPosition": "Fire/Cook", "missingIngredientColor": [1, 0, 0, 1],
            "ingredientSpotList": ["Pot/1", "Pot/2", "Pot/3", "Pot/4"], )" +
             fields + R"(}}, "children": [
                {"name": "Cook", "position": [-2, 0, 0]},
                {"name": "Near", "components": {"SphereCollider": {"radius": 4, "isTrigger": true}, "PlayerZone": {}}},
                {"name": "Pot", "children": [
                    {"name": "1", "components": {"Image": {}}}, {"name": "2", "components": {"Image": {}}},
                    {"name": "3", "components": {"Image": {}}}, {"name": "4", "components": {"Image": {}}}]}]})")
                .c_str());
    }

    // Lets time pass after the jump, so that the fire has noticed him and the pot has come or gone
    // before anything is read.
    void GoTo(float x)
    {
        hero->Teleport({x, 0, 0});
        Play(1.2f);
    }

    /// False when the fire doesn't let him.
    bool Use(SceneObject& fire, float seconds = 1.5f)
    {
        // Asks first, as the game would, and doesn't touch the fire after a refusal.
        auto* use = fire.Get<IActvatable>();
        if (!use->CanInteract(*hero->interactor()))
            return false;
        use->OnInteract(*hero->interactor());
        Play(seconds);
        return true;
    }

    /// What the pot shows: a letter for each icon, small when it is missing; nothing while the pot is away.
    static std::string Pot(SceneObject& fire)
    {
        SceneObject& pot = *fire.Find("Pot");
        std::string icons;
        // The pot counts as shown only at full size, so one that is still growing or shrinking
        // gives an empty text. The missing colour has no green, which is what tells a small letter
        // from a capital.
        if (pot.transform().localScale().x > 0.99f)
            for (Image* each : pot.GetAllInChildren<Image>(true))
                icons += !each->enabled() ? "" : each->color().g > 0.5f ? "X" : "x";
        return icons;
    }

    ItemId *pear = nullptr, *leek = nullptr;
};

// One pear can't stand for both entries: the first takes it and the second is missing, "XxX". A
// second pear completes the recipe.
TEST_F(CookingTest, EachUnitOfARecipeCountsOnce)
{
    auto* soup = Assets::Load<Recipe>("recipes/Soup");
    auto status = [&] {
        bool canDo = false;
        std::string text;
        for (const Recipe::Ingredient& each : soup->GetRecipeStatus(canDo))
            text += each.isAvailable ? "X" : "x";
        return text + (canDo ? "!" : "");
    };
    InventorySaveDataManager::AddItem(pear, 1);
    InventorySaveDataManager::AddItem(leek, 1);
    EXPECT_EQ(status(), "XxX");
    InventorySaveDataManager::AddItem(pear, 1);
    EXPECT_EQ(status(), "XXX!");
}

// A whole campfire session with two stories: greeting, gathering, the meal with its story, and
// then what is left after loading.
TEST_F(CookingTest, AHostAsksForIngredientsAndTellsAStoryOverTheMeal)
{
    const std::string authored = R"("stories": [{"recipe": "recipes/Soup"}, {"recipe": "recipes/Tea"}],
        "beforeTalking": {"use": false}, "startTalking": {"dialogue": "Secret"}, "whileGathering": {"dialogue": "Hello"},
        "returningWithIngredients": {"dialogue": "Thoughts"}, "whenWalkingAway": {"dialogue": "Weather"},
        "afterWalkingAway": {"use": false})";
    SceneObject* fire = &MakeFire("CampfireSession", authored);
    BeginLevel(*fire);
    // Out of range the pot is away and the fire can't be used.
    EXPECT_EQ(Pot(*fire), "");
    EXPECT_FALSE(Use(*fire));

    // A critical greeting waits until he uses the fire.
    GoTo(5);
    EXPECT_EQ(Pot(*fire), "xxx");
    EXPECT_EQ(shown(), "");
    EXPECT_TRUE(Use(*fire));
    EXPECT_EQ(shown(), "Secret!");
    // With the ingredients missing there is nothing to cook, so the greeting must not send him to
    // the cooking place.
    EXPECT_FALSE(mover->hasTargetOverrider());
    fullScreen->shown->SetComplete();

    Play(1);
    InventorySaveDataManager::AddItem(leek, 1);
    Play(1);
    // Finding the first ingredient sets off the talk about gathering.
    ASSERT_EQ(shown(), "Hello ");
    EndBubble();
    // The pears are still missing and the greeting is over, so the fire has nothing to offer.
    EXPECT_FALSE(Use(*fire));
    InventorySaveDataManager::AddItem(pear, 3);
    GoTo(0);
    GoTo(5);
    EXPECT_EQ(Pot(*fire), "XXX");
    EXPECT_TRUE(Use(*fire));
    // The meal costs two of the three pears and the leek.
    EXPECT_EQ(InventorySaveDataManager::Count(pear), 1);
    EXPECT_EQ(InventorySaveDataManager::Count(leek), 0);
    // The creature's name is the guid of the fire and the index of the story.
    EXPECT_TRUE(Agent::TryGetAgent("fire:0"));
    EXPECT_FALSE(mover->hasTargetOverrider());
    EXPECT_EQ(Pot(*fire), "x"); // what the next story needs
    EXPECT_NE(shown().find("Thoughts"), std::string::npos) << shown();

    // The creature is there again when the level is, and who left the game over his meal hears the story.
    auto loadAgain = [&] {
        // Saved before the fire is destroyed. The creature is destroyed too, so that finding it
        // afterwards means that the saved state brought it back; it must exist when this is
        // called.
        Json saved = SavedState(*fire);
        DestroyNow(fire);
        DestroyNow(&Agent::TryGetAgent("fire:0")->object());
        fire = &MakeFire("CampfireSession", authored);
        BeginLevel(*fire, saved);
        Play(1);
    };
    // Breaks the story off without finishing it, and the empty text makes sure that what is found
    // after loading was told anew.
    BlockingEventsManager::Clear();
    ASSERT_EQ(shown(), "");
    loadAgain();
    EXPECT_TRUE(Agent::TryGetAgent("fire:0"));
    // The second story has not been cooked, so it has no creature.
    EXPECT_FALSE(Agent::TryGetAgent("fire:1"));
    EXPECT_NE(shown().find("Thoughts"), std::string::npos) << shown();
    // This time the story is heard to its end, and the frames let the fire take note before it is
    // saved.
    EndBubble();
    Frames();
    loadAgain();
    EXPECT_EQ(shown().find("Thoughts"), std::string::npos) << "told twice";
}

// At 0 the hero is 8 away from the fire, within the 5 to 20 at which he is greeted; at 5 he is
// only 3 away. After the one recipe is cooked come the words for leaving and, at a distance, those
// for having left. A further round is silent.
TEST_F(CookingTest, AHostGreetsOnce)
{
    SceneObject& fire =
        MakeFire("CampfireSession", R"("stories": [{"recipe": "recipes/Tea"}], "pandrel": "Fire",
        "someDistanceFromPandrel": [5, 20], "beforeTalking": {"dialogue": "Weather"},
        "whenWalkingAway": {"dialogue": "Hello"}, "afterWalkingAway": {"dialogue": "Thoughts"})");
    BeginLevel(fire);
    GoTo(0);
    ASSERT_EQ(shown(), "Weather ");
    EndBubble();
    InventorySaveDataManager::AddItem(leek, 1);
    GoTo(5);
    EXPECT_TRUE(Use(fire)); // nobody has anything to say about what he brings
    ASSERT_EQ(shown(), "Hello ");
    EndBubble();
    GoTo(0);
    ASSERT_EQ(shown(), "Thoughts ");
    EndBubble();
    GoTo(5);
    GoTo(0);
    EXPECT_EQ(shown(), "");
}

// The cooking place is put far out of reach. After 8 seconds he must be free to move again and
// still have his leek, so it isn't taken before he arrives.
TEST_F(CookingTest, NobodyWaitsForAFireThatHeCannotReach)
{
    SceneObject& fire = MakeFire("CampfireSession", R"("stories": [{"recipe": "recipes/Tea"}])");
    fire.Find("Cook")->transform().SetPosition({60, 0, 0});
    BeginLevel(fire);
    InventorySaveDataManager::AddItem(leek, 1);
    GoTo(5);
    EXPECT_TRUE(Use(fire, 8));
    EXPECT_FALSE(mover->hasTargetOverrider());
    EXPECT_EQ(InventorySaveDataManager::Count(leek), 1);
}

// The greetings go forward by one at each visit and the last one repeats, so the third visit hears
// "Weather" again. A second use in the same visit is refused.
TEST_F(CookingTest, ABonfireGreetsAnewAtEachVisitAndAMealGivesBreath)
{
    SceneObject& fire = MakeFire("BonfireSession", R"("recipeAndDialogues": [
        {"recipe": "recipes/Tea", "dialogueStart": ["Hello", "Weather"], "dialogueIngredient": "Thoughts"}])");
    BeginLevel(fire);
    for (const char* greeting : {"Hello ", "Weather ", "Weather "}) {
        GoTo(0);
        GoTo(5);
        EXPECT_TRUE(Use(fire));
        ASSERT_EQ(shown(), greeting);
        EXPECT_FALSE(Use(fire)); // before he has been away
        EndBubble();
    }
    GoTo(0);
    GoTo(5);
    InventorySaveDataManager::AddItem(leek, 1); // he finds it beside the fire
    EXPECT_TRUE(Use(fire, 1.2f));
    // The leek is gone and the hero is held in place before the story begins. He faces down the x
    // axis, with his back to the fire at 8.
    EXPECT_EQ(InventorySaveDataManager::Count(leek), 0);
    EXPECT_TRUE(mover->hasTargetOverrider());
    EXPECT_LT(mover->forward().x, -0.9f);
    Play(2.2f);
    EXPECT_EQ(shown(), "Thoughts ");
    EXPECT_FALSE(mover->hasTargetOverrider());

    auto& stamina = *hero->Get<StaminaController>();
    int level = stamina.level();
    // A popup that isn't an instruction gives nothing. The first that is pays for the meal with
    // one level, and the second finds nothing left to pay.
    Messenger::Dispatch(NPopupShowing{});
    EXPECT_EQ(stamina.level(), level);
    for (int card = 0; card < 2; ++card)
        Messenger::Dispatch(NPopupShowing{.isInstruction = true});
    EXPECT_EQ(stamina.level(), level + 1);
}

// Between taking the leek and paying the reward there are two moments to leave: before the story
// and during it. The story has to follow after the first load, must not be repeated after the
// second, and the level is still owed after both.
TEST_F(CookingTest, WhoLeavesTheGameOverAMealStillGetsItsReward)
{
    const char* authored = R"("recipeAndDialogues": [{"recipe": "recipes/Tea", "dialogueStart": ["Hello"],
        "dialogueIngredient": "Secret"}, {"recipe": "recipes/Soup", "dialogueStart": ["Weather"]}])";
    SceneObject* fire = &MakeFire("BonfireSession", authored);
    BeginLevel(*fire);
    auto loadAgain = [&] {
        Json saved = SavedState(*fire);
        DestroyNow(fire);
        fire = &MakeFire("BonfireSession", authored);
        BeginLevel(*fire, saved);
    };
    InventorySaveDataManager::AddItem(leek, 1);
    GoTo(5);
    // One second is enough for the leek to be taken, but the story has not begun.
    EXPECT_TRUE(Use(*fire, 1));
    ASSERT_EQ(InventorySaveDataManager::Count(leek), 0);
    loadAgain();
    Play(2.2f);
    ASSERT_EQ(shown(), "Secret!");

    loadAgain();
    // The card was opened before the load and is still up, so it is closed here; any text after
    // that would be a second telling.
    fullScreen->shown->SetComplete();
    Play(2.2f);
    EXPECT_EQ(shown(), "") << "told twice";
    int level = hero->Get<StaminaController>()->level();
    Messenger::Dispatch(NPopupShowing{.isInstruction = true});
    EXPECT_EQ(hero->Get<StaminaController>()->level(), level + 1);
}

// The reward normally comes with the instruction card. If the game is saved after the story but
// before that card, loading has to grant the level, since no card is sent here.
TEST_F(CookingTest, WhoLeavesTheGameBeforeTheCardAfterAMealHasMoreBreathNextTime)
{
    SceneObject& fire = MakeFire("BonfireSession", R"("recipeAndDialogues": [
        {"recipe": "recipes/Tea", "dialogueStart": ["Hello"], "dialogueIngredient": "Thoughts"}])");
    BeginLevel(fire);
    InventorySaveDataManager::AddItem(leek, 1);
    GoTo(5);
    // Covers the cooking and the start of the story, which is then ended so that the card is all
    // that is missing.
    EXPECT_TRUE(Use(fire, 4));
    EndBubble();
    ASSERT_TRUE(SaveManager::Save());
    int level = hero->Get<StaminaController>()->level();
    SaveManager::ReLoad();
    Play(20);
    // The player is looked up again rather than through `hero`, because loading may have put
    // another in his place.
    EXPECT_EQ(Scenes::Get<PlayerCharacter>()->Get<StaminaController>()->level(), level + 1);
}
