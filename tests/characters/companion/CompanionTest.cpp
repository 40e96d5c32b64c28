/*
 * Takes the companion through following, waiting, running off, lessons, naming and chatter, mostly
 * by sending messages and then reading his state, his place and the words shown. The fixture
 * builds him and a camera once per test; what he sees, says and collides with hangs on child
 * objects that some tests switch on. Checks made right after a message demand that it works at
 * once, while those behind Frames or PlayUntil allow for time. Saved records are either loaded
 * into him directly or put into the persistent data, after which CriticalAwake is called to read
 * them.
 */
#include "characters/companion/PointsOfInterest.h"
#include "characters/companion/Quellip.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ParkMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "dialogue/TalkWorld.h"
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "progress/quests/QuestSettings.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneRelay.h"

/// The companion near the hero, before a camera that looks down on both.
class CompanionTest : public TalkWorld {
protected:
    CompanionTest()
    {
        // Eight up, eight back and tilted down by 45 degrees, the camera has the origin, where the
        // hero starts, in the middle of its picture. Later tests move it away to put the companion
        // out of sight.
        Make(
            R"({"name": "Camera", "position": [0, 8, -8], "rotation": [45, 0, 0], "components": {"Camera": {}}})");
        // Body is separate from the root, so he can be invisible while his component goes on
        // working. Room and Mouth start inactive, so that giving way and chatter disturb only the
        // tests that switch them on.
        SceneObject& made = Make(R"({"name": "Quellip", "position": [4, 0, 0],
            "components": {"GuidComponent": {"guid": "quellip"}, "NavigationAgent": {},
                "CharacterMoverNavmesh": {"rotationObject": "Quellip/Body", "walkMoveSpeed": 5},
                "Quellip": {"mover": "Quellip", "anim": "Quellip/Body", "visuals": "Quellip/Body", "fov": "Quellip/Eyes",
                    "maskGround": "all", "maskPointsOfInterest": ["Sight"], "dialoguesPointOfInterest": ["Weather"],
                    "dialogueWaitOutsidePark": "Hello", "questQuellipCompleted": "Water", "behaviours": [{"type": "FollowPlayer"}, {"type": "Dialogue"},
                        {"type": "Idle"}, {"type": "PointOfInterest"}, {"type": "Tutorial"}, {"type": "GetQuest"},
                        {"type": "Hidden"}, {"type": "WaitAtPark"}, {"type": "RunAway"}, {"type": "RunToPark"}]}},
            "children": [{"name": "Body", "components": {"BaseCharacterAnimation": {}}},
                {"name": "Eyes", "components": {"FieldOfView": {"viewRadius": 9, "viewAngle": 360, "targetMask": ["Sight"]}}},
                {"name": "Room", "active": false, "components": {"RigidBody": {"isKinematic": true},
                    "BoxCollider": {"isTrigger": true}, "DistanceCollisionChecker": {}}},
                {"name": "Mouth", "active": false, "components": {"QuellipChatterHandler": {"chatterRunsAway": ["Hello"],
                    "moveDistance": 6, "requirements": {"type": "OldQuellipChatterRequirements", "ql": "Quellip"}}}}]})");
        quellip = made.Get<Quellip>();
        Frames(5);
    }

    void Unlock()
    {
        // Ownership comes first, then the wish for a state; the frames afterwards let him act on
        // both.
        Messenger::Dispatch(CQuellipUnlock{});
        Messenger::Dispatch(CQuellipTriggerState{.state = QuellipStates::FollowPlayer});
        Frames();
    }

    float DistanceToHero() const
    {
        return glm::distance(quellip->transform().position(), hero->transform().position());
    }

    void PlayUntil(const std::function<bool()>& holds)
    {
        // The bound turns a condition that never comes true into a failed check instead of an
        // endless loop. The condition is asked once more at the end, so it must still hold then
        // and should change nothing itself. If it holds at the start, no frame is played.
        for (int i = 0; i < 900 && !holds(); ++i)
            Frames();
        EXPECT_TRUE(holds());
    }

    void Save(QuellipStates state, bool isUnlocked = true, bool hasRunToPark = false) const
    {
        // Despite its name this feeds a made-up record to Load and stores nothing. The place in
        // it, x -6 and z 3, differs from the one he is built at.
        ImmutableJSONSaveData data(Json::Object(
            {{"QuellipSaveData",
              Json::Object({{"isUnlocked", isUnlocked},
                            {"hasRunToPark", hasRunToPark},
                            {"currentState", int(state)},
                            {"position", Json::Object({{"x", -6.0f}, {"y", 0.0f}, {"z", 3.0f}})}})}}));
        quellip->Load(data);
    }

    // Points to a component of the object made in the constructor and does not own it, so it is
    // valid only as long as that object lives.
    Quellip* quellip = nullptr;
};

TEST_F(CompanionTest, FollowsOnceHeBelongsToTheHero)
{
    EXPECT_FALSE(quellip->visuals().activeSelf());
    Unlock();
    EXPECT_TRUE(quellip->visuals().activeSelf());
    hero->Teleport({-9, 0, 5});
    // He starts about 14 units away and has to close up, but the lower bound below makes sure that
    // he keeps a gap and does not walk into the hero.
    PlayUntil([&] { return DistanceToHero() < 2.1f; });
    EXPECT_GT(DistanceToHero(), 0.8f);
}

TEST_F(CompanionTest, ComesAfterAHeroWhoWentThroughADoor)
{
    // At 0.05 of speed 5 he makes 0.25 units a second. The 12 units between the two places would
    // take him 48 seconds on foot, far more than the second played after each teleport.
    quellip->Behaviour<QuellipBehaviours::FollowPlayerBehaviour>()->moveSpeedModifier = 0.05f;
    Unlock();
    for (float x : {-12.0f, 0.0f}) {
        hero->Teleport({x, 0, 0});
        Play(1);
        Messenger::Dispatch(CQuellipSpawnPosition{.position = {-12, 0, 0}});
    }
    PlayUntil([&] { return quellip->isOnScreen(); });
}

TEST_F(CompanionTest, LetsOthersGoFirst)
{
    quellip->object().Find("Room")->SetActive(true);
    // This box spans x 2.7 to 4.1 and so covers his own place at 4: the two overlap from the
    // start.
    Make(R"({"name": "Other", "position": [3.4, 0, 0], "components": {"RigidBody": {"isKinematic": true},
        "BoxCollider": {"isTrigger": true, "size": [1.4, 1.4, 1.4]}, "DistanceCollisionChecker": {}}})");
    Unlock();
    hero->Teleport({-9, 0, 0});
    Play(3);
    // The hero is 13 units away, which three seconds at speed 5 would nearly cover. More than 9
    // left means that he held back.
    EXPECT_GT(DistanceToHero(), 9);
}

TEST_F(CompanionTest, ComesToImportantDialoguesAndGoesOnAfterwards)
{
    Unlock();
    DialogueManager::TryTriggerDialogue(DialogueReference("Secret"), &hero->object());
    PlayUntil([&] { return fullScreen->isOnScreen(); });
    EXPECT_EQ(quellip->state(), QuellipStates::Dialogue);
    // No frame passes between the end of the dialogue and the next check, so the return to
    // following has to happen within the call.
    fullScreen->shown->SetComplete();
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer);
}

TEST_F(CompanionTest, WaitsOutsideAPark)
{
    Unlock();
    Object park;
    Messenger::Dispatch(NParkPlayerEnter{}, &park);
    EXPECT_EQ(quellip->state(), QuellipStates::WaitAtPark);
    Vector3 place = quellip->transform().position();
    // A hero who is placed anew by a load normally concerns the companion too, but one who waits
    // at a park must not be moved. No frame is played, hence the exact comparison.
    Messenger::Dispatch(CPlayerLoadPosition{.position = {-8, 0, 0}});
    EXPECT_EQ(quellip->transform().position(), place);

    Messenger::Dispatch(NParkPlayerExit{}, &park);
    Messenger::Dispatch(NParkPlayerEnter{}, &park); // the next one
    // Leaving and entering fall into the same frame here. The two frames give anything put off by
    // the exit the chance to run, and it must not undo the new waiting.
    Frames(2);
    EXPECT_EQ(quellip->state(), QuellipStates::WaitAtPark);
    Messenger::Dispatch(NParkPlayerExit{}, &park);
    Frames(2);
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer);
}

TEST_F(CompanionTest, RunsOffToTheParkAndStaysAway)
{
    Unlock();
    // The speed travels in the message as text.
    Messenger::Dispatch(CTriggerQuellipRunToPark{.speed = "3"});
    Object park;
    Messenger::Dispatch(NParkPlayerEnter{}, &park); // the hero is faster
    DialogueManager::TryTriggerDialogue(DialogueReference("Secret"), &hero->object());
    PlayUntil([&] { return fullScreen->isOnScreen(); });
    fullScreen->shown->SetComplete();
    // The dialogue only interrupts the run: afterwards he takes up RunToPark again and not the
    // usual following.
    EXPECT_EQ(quellip->state(), QuellipStates::RunToPark);
    // Saves into a fresh container each time, so every call tells what a save made at that moment
    // would hold.
    auto isSavedAsGone = [&] {
        CollisionSafeJSONSaveData data;
        quellip->Save(data);
        return data.data()["QuellipSaveData"]["hasRunToPark"].AsBool();
    };
    EXPECT_TRUE(isSavedAsGone()) << "the game may be left now";

    auto& running = *quellip->Behaviour<QuellipBehaviours::RunToParkBehaviour>();
    // Measures the straight distance between start and end, not the length of the way.
    auto runs = [&](float seconds) {
        Vector3 place = quellip->transform().position();
        Play(seconds);
        return glm::distance(quellip->transform().position(), place);
    };
    EXPECT_GT(runs(0.2f), 0.1f);
    running.SetSpeedModifierOverrider(0);
    EXPECT_LT(runs(0.2f), 0.01f) << "he hesitates";
    // An empty value removes the override, whereas 0 is an override that stops him; mixing up the
    // two would leave him standing.
    running.SetSpeedModifierOverrider({});
    EXPECT_GT(runs(6), 1);
    Camera::main()->transform().SetPosition({200, 8, 0}); // nobody sees where he went
    Frames(3);
    EXPECT_FALSE(quellip->visuals().activeSelf());
    // Once he is gone, a request to follow must be ignored, or he would be back although the save
    // calls him gone.
    Messenger::Dispatch(CQuellipTriggerState{.state = QuellipStates::FollowPlayer});
    EXPECT_TRUE(isSavedAsGone());
    EXPECT_EQ(quellip->state(), QuellipStates::Hidden);

    quellip->object().Find("Mouth")->SetActive(true);
    // Much farther off than the moveDistance of 6, so distance is no reason for the silence.
    hero->Teleport({-14, 0, 9});
    Play(3);
    EXPECT_EQ(shown(), "") << "nobody is there who could talk";
}

TEST_F(CompanionTest, WaitsWhileHisOwnQuestIsOpenAndGoesForGoodWithIt)
{
    // This has to be the quest that questQuellipCompleted names in the constructor, since the
    // messages carry a pointer to it.
    QuestSettings& quest = *Assets::Load<QuestSettings>("quests/Water");
    Unlock();
    Play(2);
    Messenger::Dispatch(NQuestUnlocked{.quest = &quest});
    EXPECT_TRUE(quellip->doWaitByDuckMom());
    Vector3 place = quellip->transform().position();
    // Hero and camera move together, so he is left behind off screen again and again. Any catching
    // up, on foot or by reappearing, would show in the distance below.
    for (float x : {-14.0f, 0.0f, 14.0f, -14.0f}) { // out of sight, too
        hero->Teleport({x, 0, 9});
        Camera::main()->transform().SetPosition({x, 8, 1});
        Play(6);
    }
    EXPECT_LT(glm::distance(quellip->transform().position(), place), 0.1f);

    Messenger::Dispatch(NQuestComplete{.quest = &quest});
    EXPECT_EQ(quellip->state(), QuellipStates::RunAway);
    Play(5);
    // While the camera sees him he is still running away; he is hidden only after it looks
    // elsewhere.
    Camera::main()->transform().SetPosition({200, 8, 0});
    Frames(3);
    EXPECT_EQ(quellip->state(), QuellipStates::Hidden);
}

TEST_F(CompanionTest, GoesOnAfterALoad)
{
    using enum QuellipStates;
    // A lesson is not resumed but turns into following, and a flight counts as finished. In the
    // last row hasRunToPark outranks a saved FollowPlayer. One companion takes all rows in turn,
    // so each Load must also replace what the row before left in him.
    struct {
        QuellipStates saved, then;
        bool isUnlocked = true, hasRunToPark = false;
    } cases[] = {{FollowPlayer, FollowPlayer}, {Tutorial, FollowPlayer},
                 {WaitAtPark, WaitAtPark},     {RunAway, Hidden},
                 {GetQuest, Hidden, false},    {FollowPlayer, Hidden, true, true}};
    for (const auto& each : cases) {
        Save(each.saved, each.isUnlocked, each.hasRunToPark);
        EXPECT_EQ(quellip->state(), each.then) << int(each.saved);
    }
}

// ---- From level to level ----

static Json RecordOf(QuellipStates state, bool waits, const char* scene)
{
    // Unlike the fixture's Save, this gives the scene he was in. The flag for waiting stands
    // beside QuellipSaveData and not inside it, and the position has only an x.
    return Json::Object({{"QuellipSaveData", Json::Object({{"isUnlocked", true},
                                                           {"currentState", int(state)},
                                                           {"scene", scene},
                                                           {"position", Json::Object({{"x", -6.0f}})}})},
                         {"doWaitByDuckMom", waits}});
}

TEST_F(CompanionTest, WalksAlongFromWhereverHeWas)
{
    // Here his record lies in the chunk of a level, under permanent, then his guid, then the
    // component name. The check further down uses the shared data called "other" instead.
    Json objects = Json::Object(
        {{"quellip", Json::Object({{"Quellip", RecordOf(QuellipStates::Tutorial, false, "")}})}});
    PersistentDataManager::WriteSaveChunk("Valley", Json::Object({{"permanent", objects}}));
    // He already woke in the constructor, before these records existed, so he is made to read them
    // now.
    quellip->CriticalAwake();
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer)
        << "an older save has him among the valley's objects";

    PersistentDataManager::GetOrCreate("other").Set("Quellip",
                                                    RecordOf(QuellipStates::WaitAtPark, false, "Garden"));
    quellip->CriticalAwake();
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer) << "that park is far away";
    // Saving has to replace the name of the old scene, or the next load would place him in the
    // garden again.
    Messenger::Dispatch(CLevelSave{});
    EXPECT_NE(PersistentDataManager::GetOtherData("Quellip").data()["QuellipSaveData"]["scene"].AsText(),
              "Garden");
}

TEST_F(CompanionTest, StaysInAnotherLevelWithTheDucks)
{
    // Only the flag for waiting keeps him away: without it, as in the test above, he comes along
    // from another level.
    Json waiting = RecordOf(QuellipStates::FollowPlayer, true, "Valley");
    PersistentDataManager::GetOrCreate("other").Set("Quellip", waiting);
    quellip->CriticalAwake();
    EXPECT_FALSE(quellip->object().activeInHierarchy());
    // An absent companion must not overwrite his record with his place here: x stays -6 and does
    // not become 4.
    Messenger::Dispatch(CLevelSave{});
    ImmutableJSONSaveData saved = PersistentDataManager::GetOtherData("Quellip");
    EXPECT_TRUE(saved.GetBool("doWaitByDuckMom"));
    EXPECT_EQ(saved.data()["QuellipSaveData"]["scene"].AsText(), "Valley");
    EXPECT_EQ(saved.data()["QuellipSaveData"]["position"]["x"].AsFloat(), -6);
}

TEST_F(CompanionTest, SurvivesADamagedRecord)
{
    // A text, null, a number and an array each stand where an object is expected. All must lead to
    // the state of one who was never met, locked and hidden.
    for (Json record : {Json("no record"), Json::Null(), Json(7), Json::Array()}) {
        quellip->Load(ImmutableJSONSaveData(Json::Object({{"QuellipSaveData", record}})));
        EXPECT_EQ(quellip->state(), QuellipStates::Hidden);
        EXPECT_FALSE(quellip->isUnlocked());
    }
}

// ---- Meeting him ----

static const char* const namingPlace = R"({"name": "Naming", "position": [0, 0, 4],
    "components": {"GuidComponent": {"guid": "naming"}, "SphereCollider": {"isTrigger": true}, "TuneRelay": {},
        "QuellipNameQuestTrigger": {"quellipEnvironmentElement": "Naming/Bush", "dialogueOutro": "Weather", "stepsData": [
            {"dialogueRef": "Nobody"},
            {"dialogueRef": "Hello", "isWaitingForRepositioning": true, "quellipStopPoint": "Naming/Near"},
            {"dialogueRef": "Thoughts", "isWaitingForInput": true}]}},
    "children": [{"name": "Bush", "position": [3, 0, 2]}, {"name": "Near", "position": [1.5, 0.4, 0]}]})";

TEST_F(CompanionTest, GetsHisNameStepByStep)
{
    SceneObject& place = Make(namingPlace);
    Saver* quest = place.Get<Saver>();
    // Asks the trigger itself, not the companion, whether a save made now would count the naming
    // as done.
    auto isSavedAsDone = [&] {
        CollisionSafeJSONSaveData data;
        quest->Save(data);
        return data.data()["isTriggered"].AsBool();
    };
    auto* jar =
        Make(R"({"name": "Jar", "components": {"GuidComponent": {}, "Pickupable": {}}})").Get<IPickupable>();
    // Something must be in the hero's hands first, or the check for empty hands further down would
    // prove nothing.
    hero->interactor()->PickUpItem(*jar, true);
    Play(1);
    EXPECT_EQ(hero->interactor()->currentPickup(), jar);
    hero->Teleport({0, 0, 4});
    PlayUntil([&] { return shown() == "Hello "; }); // the first line has no words, and holds nobody up
    EXPECT_EQ(quellip->state(), QuellipStates::GetQuest);
    // Near lies at 1.5 within a place whose x is 0, so he must have reached his stop before he
    // speaks.
    EXPECT_NEAR(quellip->transform().position().x, 1.5f, 0.15f);
    EXPECT_TRUE(mover->hasTargetOverrider());
    EXPECT_FALSE(isSavedAsDone()) << "whoever leaves now begins anew";

    EndBubble();
    Play(2);
    EXPECT_EQ(shown(), "") << "he waits for music";
    EXPECT_FALSE(hero->interactor()->currentPickup()) << "one can't play with full hands";
    PlayUntil([&] { return shown() == "Hello "; }); // and asks again
    EndBubble();
    auto& emitter = SceneObject::Create("Song").Add<TuneEmitter>();
    // The tune is started at the relay of the naming place, which is what the last step waits for;
    // the emitter only needs an object of its own.
    place.Get<TuneRelay>()->StartTuneEffect(Tune::Lure, 1, emitter);
    PlayUntil([&] { return shown() == "Thoughts "; });
    EndBubble();
    Frames(2);
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer);
    // Already saved as done before the closing words are shown, so leaving during them does not
    // repeat the naming.
    EXPECT_TRUE(quellip->isUnlocked() && isSavedAsDone());
    EXPECT_FALSE(mover->hasTargetOverrider());
    PlayUntil([&] { return shown() == "Weather "; });
}

TEST_F(CompanionTest, LetsTheHeroGoWhenTheNamingIsSwitchedOff)
{
    SceneObject& place = Make(namingPlace);
    hero->Teleport({0, 0, 4});
    PlayUntil([&] { return mover->hasTargetOverrider(); });
    // No frame is played before the check, so switching off must itself release the hero;
    // otherwise he would stay bound to a place that no longer acts.
    place.SetActive(false);
    EXPECT_FALSE(mover->hasTargetOverrider());
}

// ---- What he shows ----

TEST_F(CompanionTest, TeachesForAsLongAsTheHeroStays)
{
    SceneObject& place = Make(R"({"name": "Lesson", "position": [0, 0, 5],
        "components": {"GuidComponent": {"guid": "lesson"}, "SphereCollider": {"isTrigger": true, "radius": 2},
            "QuellipTutorialPointOfInterest": {"state": "Jump", "dialogueIntro": "Hello"}}})");
    Unlock();
    hero->Teleport({0, 0, 4});
    // The lesson reaches up to 2 units from z 5, and the hero stands 1 from its centre. The state
    // changes first, and the waiting is repeated for the moment when he can be spoken to.
    PlayUntil([&] { return quellip->state() == QuellipStates::Tutorial; });
    PlayUntil([&] { return quellip->CanInteract(*hero->interactor()); });
    for (int i = 0; i < 2; ++i) { // he tells it as often as he is asked
        quellip->OnInteract(*hero->interactor());
        EXPECT_EQ(shown(), "Hello ");
        EXPECT_TRUE(mover->hasMovementBlocker());
        EndBubble();
        // The hero is held while the words are shown, and the end of the bubble may take two
        // frames to free him.
        Frames(2);
        EXPECT_FALSE(mover->hasMovementBlocker());
    }
    // The sender of the message is the step that was done; it has to match the state authored in
    // the lesson to end it.
    Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::Jump);
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer);
    EXPECT_FALSE(quellip->CanInteract(*hero->interactor()));
    EXPECT_TRUE(place.Get<IQuellipPointOfInterest>()->isTriggered());
}

TEST_F(CompanionTest, ALessonEndsHoweverHeIsCalledAway)
{
    SceneObject& place = Make(R"({"name": "Lesson", "position": [0, 0, 5],
        "components": {"GuidComponent": {"guid": "lesson"}, "SphereCollider": {"isTrigger": true, "radius": 2},
            "QuellipTutorialPointOfInterest": {"state": "Jump", "dialogueIntro": "Hello"}}})");
    Unlock();
    auto canBeAsked = [&] { return quellip->CanInteract(*hero->interactor()); };
    hero->Teleport({0, 0, 4});
    PlayUntil(canBeAsked);
    Object park;
    Messenger::Dispatch(NParkPlayerEnter{}, &park);
    EXPECT_FALSE(canBeAsked());

    hero->Teleport({0, 0, 0});
    // The hero must be seen outside for a few frames, or returning would not count as entering.
    // The park is never left here, so the lesson has to call the companion out of his waiting.
    Frames(3);
    hero->Teleport({0, 0, 4});
    PlayUntil(canBeAsked);
    // The lesson vanishes unfinished and with the hero still inside, and yet the companion must
    // not remain in it.
    place.SetActive(false);
    Frames(3);
    EXPECT_EQ(quellip->state(), QuellipStates::FollowPlayer);
}

TEST_F(CompanionTest, IsNotCalledToALessonBeforeTheyHaveMetOrAfterFarewell)
{
    std::vector<DialogueReference> nothing;
    Messenger::Dispatch(CQuellipTutorialEnter{.chatter = &nothing});
    // The exit matters as much as the enter: ending a lesson leads to following, which must not
    // bring out someone who is still locked.
    Messenger::Dispatch(CQuellipTutorialExit{});
    EXPECT_EQ(quellip->state(), QuellipStates::Hidden);
}

/// Lines are said in order or by chance, a number of times, and a saved game knows how far they were.
TEST_F(CompanionTest, PlacesHaveOnlySoMuchToSay)
{
    // Three lines in two loops make six to say: two before the save, four after it, then silence.
    const char* authored = R"({"name": "Mill", "position": [0, 0, 9], "components": {
        "GuidComponent": {"guid": "mill"}, "SphereCollider": {"isTrigger": true}, "QuellipPlayerTriggeredPointOfInterest": {
            "dialogues": ["Hello", "Weather", "Thoughts"], "dialoguePlayOrder": "InOrder", "dialogueLoops": 2}}})";
    auto* mill = Make(authored).Get<QuellipBasePointOfInterest>();
    auto next = [&] {
        // With nothing left to say no bubble appears, so only a shown one is ended, and the empty
        // text is the result.
        mill->TryTriggerDialogue();
        std::string said = shown();
        if (!said.empty())
            EndBubble();
        return said;
    };
    EXPECT_EQ(next(), "Hello ");
    EXPECT_EQ(next(), "Weather ");
    CollisionSafeJSONSaveData data;
    mill->Save(data);
    DestroyNow(&mill->object());
    mill = Make(authored).Get<QuellipBasePointOfInterest>();
    mill->Load(ImmutableJSONSaveData(data.data()));
    for (const char* line : {"Thoughts ", "Hello ", "Weather ", "Thoughts ", "", ""}) {
        // Asked before the next line is fetched. The check is false for the four lines still to
        // come and true for the empty ones, so the place is used up as soon as its sixth line was
        // said.
        EXPECT_EQ(mill->isTriggered(), !*line);
        EXPECT_EQ(next(), line);
    }
}

TEST_F(CompanionTest, ABushTalksOnce)
{
    const char* authored =
        R"({"name": "Bush", "position": [0, 0, 4], "components": {"GuidComponent": {"guid": "bush"},
        "SphereCollider": {"isTrigger": true}, "QuellipBushMeetingTrigger": {"dialogueMeeting": "Hello", "dialogueReaction": "Weather"}}})";
    SceneObject& bush = Make(authored);
    auto isSaved = [&] {
        CollisionSafeJSONSaveData data;
        bush.Get<Saver>()->Save(data);
        return data.data()["isTriggered"].AsBool();
    };
    hero->Teleport({0, 0, 4});
    Play(0.3f);
    // Entering the trigger alone settles nothing. The meeting counts only when the reaction is
    // shown, so leaving at any time before that lets it happen again.
    EXPECT_FALSE(isSaved()) << "whoever leaves now meets him again";
    PlayUntil([&] { return shown() == "Hello "; });
    EXPECT_FALSE(isSaved());
    EndBubble();
    PlayUntil([&] { return shown() == "Weather "; });
    EXPECT_TRUE(isSaved());
    EndBubble();

    CollisionSafeJSONSaveData data;
    bush.Get<Saver>()->Save(data);
    // From here on the bush reference and the lambda that uses it are dead; only the data copied
    // out before may be used.
    DestroyNow(&bush);
    Make(authored).Get<Saver>()->Load(ImmutableJSONSaveData(data.data()));
    // The hero still stands where the bush is made again, so the saved flag is what keeps it
    // quiet.
    Play(2);
    EXPECT_EQ(shown(), "");
}

TEST_F(CompanionTest, CallsWhenHeIsLeftBehindOnceHeHasAName)
{
    quellip->object().Find("Mouth")->SetActive(true);
    // About 9.8 units from the companion, beyond the moveDistance of 6 from the start. The silence
    // therefore comes from his being locked, and unlocking him is all that is changed before he
    // calls.
    hero->Teleport({0, 0, 9});
    Play(3);
    EXPECT_EQ(shown(), "");
    Unlock();
    PlayUntil([&] { return shown() == "Hello "; });
}
