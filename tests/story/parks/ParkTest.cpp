/*
 * Runs a whole park with a hero in it: entering and leaving, guards' ground, being caught, burning
 * signs, completing and loading again. The level is one JSON scene; the fixture starts it, keeps
 * the park and its reference at hand and records the park messages. Tests move the hero along x at
 * z = 0 or put a sign into the fire, then let frames or seconds pass so that triggers and fades
 * can do their work. Completion and capture both darken the screen and move the hero, which is why
 * their timing and their overlap are checked closely.
 */
#include "ai/agents/Agent.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "dialogue/DialogueReference.h"
#include "engine/assets/Assets.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/render/ShaderValues.h"
#include "interactables/pickups/ParkSigns.h"
#include "player/HeroWorld.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "progress/parks/ParkReference.h"
#include "story/parks/Park.h"
#include "story/parks/ParkAreas.h"

/// A park between x = 10 and 30, in two boxes that overlap, with two signs, a fire at its end, and the hero.
static constexpr const char* scene = R"({"objects": [{"name": "Level", "components": {
    "SceneSaveDataContainer": {}, "LevelChunkManager": {"saveableContainer": "Level"}}, "children": [
    {"name": "Park", "position": [20, 0, 9], "components": {
        "Park": {"parkReference": "parks/Garden", "checkpoint": "First", "parkArea": "Area", "parkGuardSafeArea": "Guarded",
            "completePosition": "Podium", "inParkSoundObject": "Birds", "postParkElement": "Flag"},
        "ParkSignManager": {"park": "Park", "completeRequirements": ["Home 1", "Home 2"], "completionDelay": 0.5}},
        "children": [
        {"name": "Area", "components": {"RigidBody": {"isKinematic": true}, "ParkCompoundCollider": {}}, "children": [
            {"name": "Left", "position": [-4, 1, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [12, 4, 40]}}},
            {"name": "Right", "position": [4, 1, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [12, 4, 40]}}}]},
        {"name": "Guarded", "position": [5, 0, 0], "components": {"ParkBoundsArea": {},
            "BoxCollider": {"isTrigger": true, "size": [10, 1, 40]}}},
        {"name": "First", "position": [-8, 0, 0], "components": {"ParkCheckpoint": {}}},
        {"name": "Second", "position": [0, 0, -9], "components": {"ParkCheckpoint": {"entry": "Second/Here"},
            "BoxCollider": {"isTrigger": true, "size": [1, 2, 4]}}, "children": [{"name": "Here", "position": [0, 0, 2]}]},
        {"name": "Birds"},
        {"name": "Podium", "position": [-15, 0, 0]},
        {"name": "Flag", "components": {"ParkElementToggler": {"parkReferences": ["parks/Garden"], "isShowingIfParkComplete": true}}},
        {"name": "Home 1", "position": [4, 0, -9], "components": {"GuidComponent": {"guid": "h1"}, "SignSpot": {"pickup": "Home 1/Sign"}},
            "children": [{"name": "Sign", "components": {"SphereCollider": {"radius": 0.2, "isTrigger": true},
                "CapsuleCollider": {"radius": 0.1, "height": 1, "isTrigger": true}, "ParkSignPickup": {}}}]},
        {"name": "Home 2", "position": [6, 0, -9], "components": {"GuidComponent": {"guid": "h2"}, "SignSpot": {"pickup": "Home 2/Sign"}},
            "children": [{"name": "Sign", "components": {"SphereCollider": {"radius": 0.2, "isTrigger": true}, "ParkSignPickup": {}}}]},
        {"name": "Fire", "position": [9, 0, -9], "components": {"GuidComponent": {"guid": "f"},
            "SphereCollider": {"radius": 0.5, "isTrigger": true},
            "Bonfire": {"spawnAgentTemplate": "asset:templates/Spark", "enableTweenVector": [0, 2, 0]}}}]}]}]})";

// Places in the scene are relative to the park at (20, 0, 9), so a child at z = -9 lies on the
// hero's line, z = 0. In the world the two boxes cover x from 10 to 22 and from 18 to 30, the
// guarded area 20 to 30, the signs are at 24 and 26 and the fire at 29. The podium is at (5, 0,
// 9), outside the park.
class ParkTest : public HeroWorld {
protected:
    ParkTest()
        : HeroWorld({{"levels/Ground.asset.json",
                      R"({"type": "SingleLevelSettings", "scene": "Ground", "isDarkLevel": true})"},
                     {"scenes/Levels/Ground.scene.json", scene},
                     {"parks/Garden.asset.json", R"({"type": "ParkReference", "guid": "garden"})"},
                     {"templates/Spark.template.json", R"({"name": "Spark", "components": {"Agent": {}}})"}})
    {
    }

    void SetUp() override
    {
        Begin({0, 0, 0});
        AddFloor({10, 0, 0}, 60, 30).Bake();
        // Keeps park messages only and cuts off their first five letters: NParkPlayerEnter becomes
        // "PlayerEnter;". Watching starts after the level has begun, and the record is cleared at
        // the end of the setup, so tests start with an empty one.
        Messenger::Watch([this](const std::string& name) {
            if (name.starts_with("NPark"))
                heard += name.substr(5) + ";";
        });
        garden = Assets::Load<ParkReference>("parks/Garden");
        park = Scenes::Get<Park>();
        // Without a park the tests would follow a null pointer; a fatal failure in SetUp keeps the
        // test body from running.
        ASSERT_TRUE(park);
        Go(0);
        heard.clear();
    }

    // The hero arrives without passing what lies between. The frames afterwards give the physics
    // time to report which triggers he has left and entered.
    void Go(float x)
    {
        hero->Teleport({x, 0, 0});
        Frames(5);
    }

    // Reading empties the record, so each check covers only the steps since the last one.
    std::string Heard() { return std::exchange(heard, ""); }
    // 0 is a clear picture and 1 a black one; values between belong to a fade.
    static float Darkness() { return ShaderValues::global().Float("_FadeToBlackAlpha"); }

    // For signs that are still at home: the lookups are followed without a check, and a burnt sign
    // is no longer there to be found.
    BaseSignPickup& Sign(const char* home) const
    {
        return *park->object().Find(home)->Find("Sign")->Get<BaseSignPickup>();
    }

    // Picking up takes some frames, so this waits for the sign to be in hand, 200 frames at most.
    // The assertion ends only this helper, not the test that called it.
    void Carry(BaseSignPickup& sign)
    {
        hero->interactor()->PickUpItem(sign);
        for (int i = 0; i < 200 && hero->interactor()->currentPickup() != &sign; ++i)
            Frames();
        ASSERT_EQ(hero->interactor()->currentPickup(), &sign);
    }

    /// Throws it into the fire.
    void Burn(BaseSignPickup& sign)
    {
        sign.transform().SetPosition(park->object().Find("Fire")->transform().position());
        // The sign is moved, not thrown, so the fire notices it only when the physics next runs.
        Frames(2);
    }

    Ref<ParkReference> garden;
    // Belongs to the loaded scene, so it has to be fetched again after a reload.
    Park* park = nullptr;
    std::string heard;
};

TEST_F(ParkTest, NothingIsSavedWhileTheHeroIsInside)
{
    SceneObject &birds = *park->object().Find("Birds"),
                &lantern = *hero->object().Find("Body")->Find("Lantern Light");
    // 12 lies in the left box alone, 20 in both and 28 in the right one alone. Passing from one to
    // the other must count neither as leaving nor as entering, hence the two empty strings.
    struct {
        float x;
        const char* heard;
        bool isInside;
    } steps[] = {
        {12, "PlayerEnter;RulesUpdated;", true}, {20, "", true}, {28, "", true}, {0, "PlayerExit;", false}};
    for (const auto& step : steps) {
        Go(step.x);
        EXPECT_EQ(Heard(), step.heard) << step.x;
        EXPECT_EQ(SaveManager::isSavingDisabled(), step.isInside) << step.x;
        EXPECT_EQ(birds.activeSelf(), step.isInside) << step.x;
        EXPECT_EQ(lantern.activeSelf(), !step.isInside) << step.x;
    }
}

TEST_F(ParkTest, GuardsStayInTheirAreaAndTheHeroKnowsIt)
{
    EXPECT_TRUE(park->IsLegalGuardPosition({25, 50, 0})); // heights don't count
    // 19 is inside the park but just short of the guarded area, which begins at 20. The hero is
    // tried on both sides of that same edge.
    EXPECT_FALSE(park->IsLegalGuardPosition({19, 0, 0}));
    Go(19);
    EXPECT_FALSE(park->IsPlayerInDangerZone());
    Go(21);
    EXPECT_TRUE(park->IsPlayerInDangerZone());
}

TEST_F(ParkTest, WhoeverIsCaughtBeginsAnewAndSoDoesTheSignHeCarried)
{
    // The second checkpoint's box spans x from 19.5 to 20.5, so stopping here makes it the place
    // to return to. Its entry, Here, is 2 further along z, at (20, 0, 2).
    Go(20); // through the second checkpoint
    BaseSignPickup& sign = Sign("Home 1");
    // Noted before the sign is carried off, to compare with where it is put back.
    Vector3 place = sign.transform().position();
    Carry(sign);
    Go(27);
    Heard();

    park->TriggerGuardCaughtPlayer(DialogueReference()); // who has nothing to say
    // A second capture during the first must change nothing: the times and the place below are
    // those of a single one.
    park->TriggerGuardCaughtPlayer(DialogueReference()); // another one comes
    // The push stays on throughout. While he is caught it must not move him, so he is still at 27
    // after 1.2 seconds.
    Push({-1, 0});
    Play(1.2f);
    EXPECT_NEAR(mover->position().x, 27, 0.1f);
    EXPECT_LT(Darkness(), 1);
    Play(0.2f);
    EXPECT_EQ(Darkness(), 1);
    // He is moved once the screen is black, so nobody sees the jump. The sign has left his hand by
    // then and is back under its home, active and in its old place.
    EXPECT_NEAR(glm::distance(mover->position(), Vector3(20, 0, 2)), 0, 0.5f);
    EXPECT_FALSE(hero->interactor()->currentPickup());
    EXPECT_LT(glm::distance(sign.transform().position(), place), 0.01f);
    EXPECT_TRUE(sign.object().activeInHierarchy());
    EXPECT_EQ(sign.object().parent(), park->object().Find("Home 1"));

    Play(2);
    EXPECT_EQ(Darkness(), 0);
    // The push is still on, so getting from x = 20 to below 19 shows that he has control again.
    EXPECT_LT(mover->position().x, 19); // he goes again
}

TEST_F(ParkTest, TheLastSignInTheFireCompletesThePark)
{
    Go(25);
    Burn(Sign("Home 1"));
    // One RulesUpdated comes from entering, the other from the first sign burnt.
    EXPECT_EQ(Heard(), "PlayerEnter;RulesUpdated;RulesUpdated;");
    EXPECT_FALSE(park->object().Find("Flag")->activeSelf());
    Burn(Sign("Home 2"));
    // The completionDelay is 0.5 seconds, so after 0.3 the rules have changed but the status
    // hasn't.
    Play(0.3f);
    EXPECT_EQ(Heard(), "RulesUpdated;");
    // This call comes before the sign manager's own delay has run out. Both ask for completion,
    // yet only one StatusChanged may follow.
    park->SetComplete(); // somebody else is of the same opinion
    Play(1.2f);
    EXPECT_EQ(Heard(), "StatusChanged;PlayerExit;");
    EXPECT_EQ(garden->status(), ParkStatus::Complete);
    // The podium is at x = 20 - 15 = 5. He is taken out of the park, so saving is possible again.
    EXPECT_LT(glm::distance(mover->position(), Vector3(5, 0, 9)), 0.5f);
    EXPECT_TRUE(park->object().Find("Flag")->activeSelf());
    EXPECT_FALSE(SaveManager::isSavingDisabled());
    Play(1.5f);
    EXPECT_EQ(Darkness(), 0);
    Go(25); // nobody keeps it any more
    EXPECT_EQ(Heard(), "");

    // The save knows it all: the signs are gone, and what came out of the fire is there.
    SaveManager::ReLoad();
    // Loading takes an unknown number of frames, so the loop waits until the level is ready, with
    // 500 frames as a limit.
    Play(1);
    for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
        Frames();
    // The old pointer belonged to the scene that was just replaced.
    park = Scenes::Get<Park>();
    EXPECT_EQ(garden->status(), ParkStatus::Complete);
    EXPECT_TRUE(park->object().Find("Flag")->activeSelf());
    EXPECT_FALSE(park->object().Find("Home 1")->Find("Sign"));
    // One spark for each burnt sign. The signs are gone after loading, so the sparks must come
    // from the save and not from a new fire.
    EXPECT_EQ(Scenes::GetAll<Agent>().size(), 2u);
}

TEST_F(ParkTest, TheLastSignCountsAlsoWhenAGuardCatchesTheHeroJustThen)
{
    // Tries both orders. In the first round the guard catches him and the park is completed right
    // after; in the second, completion has been under way for 0.3 seconds when the guard comes.
    // Both must end at the podium with the park complete, not at a checkpoint.
    for (bool isDarkening : {false, true}) {
        SCOPED_TRACE(isDarkening);
        // The first round leaves the park complete. The status is set back and the area switched
        // on, so that the hero can enter the park again.
        garden->SetStatus(ParkStatus::Unchanged);
        park->object().Find("Area")->SetActive(true);
        Go(25);
        if (isDarkening)
            park->SetComplete();
        Play(0.3f);
        park->TriggerGuardCaughtPlayer(DialogueReference());
        if (!isDarkening)
            park->SetComplete();
        // Long enough for a capture and a completion to run one after the other, fades included.
        Play(7);
        EXPECT_EQ(garden->status(), ParkStatus::Complete);
        EXPECT_LT(glm::distance(mover->position(), Vector3(5, 0, 9)), 0.5f);
        EXPECT_EQ(Darkness(), 0);
        EXPECT_FALSE(SaveManager::isSavingDisabled());
    }
}

TEST_F(ParkTest, TheFireBurnsEachSignOnce)
{
    Burn(Sign("Home 1")); // which has two colliders
    std::vector<Agent*> sparks = Scenes::GetAll<Agent>();
    // The sign's sphere and its capsule both enter the fire, but only one spark may come of it.
    ASSERT_EQ(sparks.size(), 1u);
    Play(1.2f);
    // The fire is at (29, 0, 0), and its enableTweenVector lifts the spark by 2 within the 1.2
    // seconds.
    EXPECT_LT(glm::distance(sparks[0]->transform().position(), Vector3(29, 2, 0)), 0.1f);
}
