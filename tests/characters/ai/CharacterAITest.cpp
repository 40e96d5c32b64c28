/*
 * Drives a hare whose CharacterAI switches between states, and checks what makes it change, what a
 * load restores and how it walks. The states are child objects under Hare/Mind, and the name of
 * the current one is what most tests compare. Begin builds the scene around the states that a test
 * supplies and can take a saved state from an earlier scene. Latch, Bell and tune effects are the
 * signals that push the hare on, and the points A, B and C are the places where it is seen to go.
 * A scene must be destroyed before a test begins another, as both would hold a hare with the same
 * guid.
 */
#include "dialogue/TalkWorld.h"

#include "characters/ai/CharacterAI.h"
#include "engine/object/Describe.h"
#include "movement/vision/FieldOfView.h"
#include "scripting/CompleteState.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneRelay.h"

/// Completes when the test wants it.
struct Latch : Component, CompleteState {
    void Complete()
    {
        // Set before the announcement, so that a listener who asks at once finds it complete.
        _isComplete = true;
        AnnounceComplete();
    }
};
COMPONENT(Latch);

// Offers only an event and no state that could be asked later, unlike Latch, so whoever waits for
// it has to be listening when it rings.
struct Bell : Component, IChangeNotifier {
    Event<>& onChanged() override { return _onRing; }
    Event<> _onRing;
};
COMPONENT(Bell);

/// Stays on its side of the brook.
struct TimidAI : CharacterAI {
    // Among the points of the scene this allows A, at z = 0, and forbids B and C, at z = 4.
    bool IsPositionLegal(Vector3 targetPos, bool) const override { return targetPos.z < 2; }
};
COMPONENT(TimidAI).base<CharacterAI>();

class CharacterAITest : public TalkWorld {
protected:
    // Keeps the hero far from the hare at the origin; a test that needs him near brings him over.
    CharacterAITest() { hero->Teleport({-14, 0, -14}); }

    /// One that thinks with these states.
    void Begin(const std::string& states, const Json& saved = {}, const std::string& mind = "CharacterAI")
    {
        // The hare looks for its start state at Hare/Mind/First, so the states passed in must
        // contain one named "First".
        scene = &Make((R"({"name": "Glade", "children": [
            {"name": "Hare", "components": {"GuidComponent": {"guid": "hare"}, "NavigationAgent": {},
                "CharacterMoverNavmesh": {"walkMoveSpeed": 4, "rotationObject": "Hare"},
                ")" + mind +
                       R"(": {"startState": "Hare/Mind/First", "stateHolder": "Hare/Mind"}},
                "children": [{"name": "Eyes", "components": {"FieldOfView": {}}}, {"name": "Mind", "children": [)" +
                       states + R"(]}]},
            {"name": "A", "position": [4, 0, 0]}, {"name": "B", "position": [4, 0, 4]}, {"name": "C", "position": [0, 0, 4]},
            {"name": "One", "components": {"Latch": {}}}, {"name": "Two", "components": {"Latch": {}}}]})")
                          .c_str());
        Frames(3);
        // The saved state is handed over when the objects exist and have had some frames; the
        // frames after it let the hare settle before the test looks.
        BeginLevel(*scene, saved);
        Frames(3);
    }

    std::string State() const
    {
        AIBehaviour* state = scene->Find("Hare")->Get<CharacterAI>()->currentState();
        // Without a current state the result is an empty string, which matches no state's name.
        return state ? state->name() : "";
    }
    Vector3 PlaceOf(const char* name) const { return scene->Find(name)->transform().position(); }
    bool isAt(const char* name) const { return glm::distance(PlaceOf("Hare"), PlaceOf(name)) < 0.3f; }
    /// The places that it comes by, in order.
    std::string Walk(float seconds)
    {
        std::string places;
        // One frame stands for 0.02 s, so Walk(9) runs about 450 frames. A place is added only if
        // it isn't the last one noted, so a stay at A gives a single "A".
        for (; seconds > 0; seconds -= 0.02f) {
            Frames();
            for (const char* each : {"A", "B", "C"})
                if (isAt(each) && (places.empty() || places.back() != *each))
                    places += each;
        }
        return places;
    }

    SceneObject* scene = nullptr;
};

TEST_F(CharacterAITest, ItWaitsForAllThatItWatchesAndGoesOnThereAfterALoad)
{
    const char* states = R"({"name": "First", "components": {"AINotifierState": {"mover": "Hare",
            "nextStateNotifiers": ["One", "Two"], "nextState": "Hare/Mind/Second"}}},
        {"name": "Second", "components": {"AINotifierState": {"nextStateNotifiers": ["One"], "nextState": "Hare/Mind/Third"}}},
        {"name": "Third", "components": {"AIDistracted": {"mover": "Hare"}}})";
    Begin(states);
    scene->Find("One")->Get<Latch>()->Complete();
    // One of the two notifiers isn't enough to leave First.
    EXPECT_EQ(State(), "First");
    scene->Find("Two")->Get<Latch>()->Complete();
    EXPECT_EQ(State(), "Third"); // through what was so already

    // The state is saved while the hare is inactive, so the save must hold it even then. Waking
    // the hare again must not send it back to First either.
    scene->Find("Hare")->SetActive(false);
    Json saved = SavedState(*scene);
    scene->Find("Hare")->SetActive(true);
    EXPECT_EQ(State(), "Third");
    DestroyNow(scene);
    Begin(states, saved);
    EXPECT_EQ(State(), "Third");
}

TEST_F(CharacterAITest, ItWaitsForWhatOnlyRings)
{
    // The part after the colon picks the Bell on an object that also carries another component.
    Begin(R"({"name": "First", "components": {"Bell": {}, "AINotifierState": {
            "nextStateNotifiers": ["Hare/Mind/First:Bell"], "nextState": "Hare/Mind/Second"}}},
        {"name": "Second", "components": {"AINotifierState": {
            "nextStateNotifiers": ["One", "Hare/Mind/First:Bell"], "nextState": "Hare/Mind/Third"}}},
        {"name": "Third", "components": {"AIDistracted": {}}})");
    EXPECT_EQ(State(), "First");
    // Second now waits for one thing that is complete already and one that can only ring.
    scene->Find("One")->Get<Latch>()->Complete();
    auto ring = [this] { scene->Find("Hare/Mind/First")->Get<Bell>()->onChanged()(); };
    // This ring ends First but doesn't count for Second as well, which takes a ring of its own.
    ring();
    EXPECT_EQ(State(), "Second"); // also beside something that is so already
    ring();
    EXPECT_EQ(State(), "Third");

    auto* mind = scene->Find("Hare")->Get<CharacterAI>();
    // No state under Mind has this type, so the request changes nothing. Two have the type asked
    // for next, and the first of them is taken.
    mind->SetStateType(*Type::Named("AIRunAwayFromPlayer"));
    EXPECT_EQ(State(), "Third") << "it can't do that";
    mind->SetStateType(*Type::Named("AINotifierState"));
    EXPECT_EQ(State(), "First");
}

TEST_F(CharacterAITest, ItSpeaksUntilItWasHeard)
{
    Begin(
        R"({"name": "First", "components": {"SphereCollider": {"isTrigger": true, "radius": 2}, "PlayerZone": {},
            "AITriggerEnterDialogue": {"playerZone": "Hare/Mind/First", "dialogueReference": "Hello",
                "dialogueCompleteState": "Hare/Mind/Rests"}}},
        {"name": "Rests", "components": {"AIDistracted": {}}})");
    // On the first visit the dialogue is refused, so the hare must stay in First and try again
    // when the hero returns.
    bubbles->isRefusing = true;
    for (int visit = 0; visit < 2; ++visit) {
        hero->Teleport({0, 0, 1});
        Frames(5);
        EXPECT_EQ(State(), "First");
        // Leaving the zone lets the second visit count as a new entry. On that visit the hare has
        // begun to speak, yet it stays in First until the bubble ends.
        hero->Teleport({-14, 0, -14});
        Frames(5);
        bubbles->isRefusing = false;
    }
    EXPECT_EQ(shown(), "Hello ");
    EndBubble();
    Frames(2);
    EXPECT_EQ(State(), "Rests");
}

TEST_F(CharacterAITest, AFrightEndsWithTheGameThatWasLeft)
{
    const char* states = R"({"name": "First", "components": {"AIDistracted": {}}},
        {"name": "Scared", "components": {"TuneRelay": {}, "AITuneScare": {"characterAI": "Hare", "tuneRelay": "Hare/Mind/Scared"}}})";
    Begin(states);
    auto& drummer = SceneObject::Create("Drummer").Add<TuneEmitter>();
    // The tune reaches the relay directly, so the drummer needs no place near the hare.
    scene->Find("Hare/Mind/Scared")->Get<TuneRelay>()->StartTuneEffect(Tune::Scare, 1, drummer);
    EXPECT_EQ(State(), "Scared");
    // Saved in the middle of the fright, but the load leads to First: unlike Third in the earlier
    // test, this state isn't restored.
    Json saved = SavedState(*scene);
    DestroyNow(scene);
    Begin(states, saved);
    EXPECT_EQ(State(), "First");
}

TEST_F(CharacterAITest, ItRunsFromPlaceToPlaceUntilATuneHasWonIt)
{
    Begin(
        R"({"name": "First", "components": {"GuidComponent": {"guid": "runs"}, "AIRunAwayFromPlayer": {"mover": "Hare",
            "path": "Hare/Mind/Way", "tuneEffect": "Hare/Mind/Tune", "afterTuneCompleteState": "Hare/Mind/Rests"}}},
        {"name": "Rests", "components": {"AIDistracted": {"mover": "Hare"}}},
        {"name": "Way", "components": {"Path": {"waypoints": ["A", "B", "C"]}}},
        {"name": "Tune", "components": {"TuneEffect": {"playTime": 1}}})");
    EXPECT_TRUE(scene->Find("Hare/Mind/Tune")->Get<TuneEffect>()->reacting());
    Play(4);
    EXPECT_GT(glm::length(PlaceOf("Hare")), 2);
    scene->Find("Hare/Mind/Tune")->Get<TuneEffect>()->SetComplete(true, nullptr);
    EXPECT_EQ(State(), "Rests");
    // The state changed at once, but the mover has to stop too: at speed 4, a hare that ran on
    // could be 4 units away after this second.
    Vector3 place = PlaceOf("Hare");
    Play(1);
    EXPECT_LT(glm::distance(PlaceOf("Hare"), place), 0.1f);
}

TEST_F(CharacterAITest, ItPatrolsAndComesHome)
{
    struct Case {
        const char* pattern;
        const char* places;
    };
    // Without looping the hare turns round at the last point and doesn't visit it twice: A, B, C,
    // B, A, B. With looping it goes from C straight to A, here starting with B because the index
    // is 1.
    for (auto [pattern, places] :
         {Case{R"("patrolPoints": ["A", "B", "C"])", "ABCBAB"},
          {R"("patrolPoints": ["A", "B", "C"], "isLooping": true, "startIndex": 1)", "BCABCA"}}) {
        // The first pattern has no points, so the patrol has to pass over it and use the second.
        Begin(
            std::string(
                R"({"name": "First", "components": {"AIPatrol": {"mover": "Hare", "patterns": ["Hare/Mind/None", "Hare/Mind/Way"]}}},
            {"name": "None", "components": {"PatrolPattern": {}}}, {"name": "Way", "components": {"PatrolPattern": {)") +
            pattern + "}}}");
        // Six places of the looping route are about 29 units of way, or 7.3 s at speed 4, so 9 s
        // are enough. What comes after them isn't compared.
        EXPECT_EQ(Walk(9).substr(0, 6), places);
        DestroyNow(scene);
    }

    Begin(
        R"({"name": "First", "components": {"AIPatrol": {"mover": "Hare", "patterns": ["Hare/Mind/Way"]}}},
            {"name": "Way", "components": {"PatrolPattern": {"patrolPoints": ["A", "B"]}}})",
        {}, "TimidAI");
    EXPECT_EQ(Walk(4), "A") << "it may not go on";
    DestroyNow(scene);

    // Without patterns the hare's post is the place where it began, and there it looks around with
    // its eyes.
    Begin(R"({"name": "First", "components": {"AIPatrol": {"mover": "Hare", "fov": "Hare/Eyes",
        "standingSearch": {"angles": [-40, 40], "duration": 0.2, "wait": 0.1}}}})");
    // Moved about 4.2 units off, which takes a little over 1 s at speed 4, the hare has to be back
    // at the origin after 2 s.
    scene->Find("Hare")->Get<CharacterMoverNavmesh>()->SetPosition({3, 0, 3}, Math::Euler({0, 90, 0}), true);
    Play(2);
    EXPECT_LT(glm::length(PlaceOf("Hare")), 0.15f);
    float left = 0, right = 0;
    for (int i = 0; i < 100; ++i) {
        Frames();
        // DeltaAngle gives a signed angle, so a yaw of 320 counts as -40 and the extremes to both
        // sides can be taken around zero.
        float yaw = Math::DeltaAngle(0, scene->Find("Hare/Eyes")->transform().localEuler().y);
        left = std::min(left, yaw);
        right = std::max(right, yaw);
    }
    EXPECT_NEAR(left, -40, 1);
    EXPECT_NEAR(right, 40, 1);
}
