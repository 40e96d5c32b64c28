/*
 * Tests components that move or scale an object when a tune is played. Begin builds a small scene
 * around the mover's JSON and can load a state into it. PlayTune then drives one of the effects
 * for some seconds, and X tells how far the log has come. The tests save in the middle or at the
 * end and begin again to see where things stand after a load. Most movers push for as long as the
 * music lasts, the toggling ones finish the way by themselves.
 */
#include "TuneWorld.h"
#include "core/messages/PlayerMessages.h"
#include "movement/navigation/MovingPlatform.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"
#include "tunes/movers/TuneToggleMover.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// What the hero stands on, or null for solid ground. It outlives a test, so whoever relies on it
// has to set it first.
static MovingPlatform* aboard = nullptr;

static void AnswerWhereTheHeroStands(QPlayerOnMovingObject& query)
{
    query.currentPlatform = aboard;
}

/// A log between two points four metres apart, and tunes to move it.
class TuneMoversTest : public TuneWorld {
protected:
    // The mover text is pasted in among the components and may hold several, separated by commas.
    // The fixed guid lets a state saved from one scene find the mover in the next.
    void Begin(const std::string& mover, const Json& saved = {})
    {
        scene = &Make((R"({"children": [
            {"name": "Log", "position": [1, 0, 0]}, {"name": "Start"}, {"name": "End", "position": [4, 0, 0]},
            {"name": "Tune", "components": {"TuneEffect": {"playTime": 4}}},
            {"name": "Other", "components": {"TuneEffect": {"playTime": 4}}},
            {"name": "Instant", "components": {"TuneEffect": {"behaviour": "Instant"}}},
            {"name": "Mover", "components": {"GuidComponent": {"guid": "mover"}, )" +
                       mover + "}}]}")
                          .c_str());
        // Subscribed before the level begins, so that what is reported while starting or loading
        // is noted as well. Not every mover has a complete state, hence the check.
        if (auto* state = Mover<ICompleteStateProvider>()) {
            heard.Note(state->OnComplete(), "complete");
            heard.Note(state->OnCompleteChanged(), "changed");
        }
        BeginLevel(*scene, saved);
        // One frame for the mover to put the log in its place. It is authored at 1, which is
        // neither end.
        Frames();
    }

    TuneEffect& Effect(const char* name) { return *scene->Find(name)->Get<TuneEffect>(); }
    template <class T>
    T* Mover()
    {
        return scene->Find("Mover")->Get<T>();
    }
    float X() { return scene->Find("Log")->transform().position().x; }
    void PlayTune(const char* effect, float seconds)
    {
        // A used-up effect must not be started. Time passes all the same, so a test can show that
        // nothing moves any more.
        if (Effect(effect).reacting())
            Effect(effect).StartTuneEffect(Tune::Lure, 0, piper);
        Play(seconds);
        Effect(effect).StopTuneEffect(Tune::Lure, piper);
    }

    TuneEmitter& piper = SceneObject::Create("Piper").Add<TuneEmitter>();
    SceneObject* scene = nullptr;
    Heard heard;
};

TEST_F(TuneMoversTest, MusicPushesThereOnce)
{
    const char* mover =
        R"("TuneMover": {"tuneEffect": "Tune", "movingObject": "Log", "startPoint": "Start", "endPoint": "End"})";
    Begin(mover);
    PlayTune("Tune", 2);
    // Four seconds for four metres is one metre a second. Without music the log slides back at the
    // same speed, from 2 to 1.
    EXPECT_NEAR(X(), 2, 0.05f);
    Play(1);
    EXPECT_NEAR(X(), 1, 0.05f);
    PlayTune("Tune", 3.1f);
    // 3.1 seconds from 1 would lead to 4.1, but the way ends at 4, and there it stays.
    EXPECT_EQ(X(), 4);

    Begin(mover, SavedState(*scene));
    EXPECT_EQ(X(), 4);
    EXPECT_TRUE(Effect("Tune").isComplete());
}

TEST_F(TuneMoversTest, MusicPushesThereAndBack)
{
    const char* mover = R"("TuneMover": {"tuneEffect": "Tune", "movingObject": "Log", "startPoint": "Start",
                                         "endPoint": "End", "biDirectional": true})";
    Begin(mover);
    // It arrives after four seconds. Without the need for a new song, the fifth would already push
    // it back to 3.
    PlayTune("Tune", 5); // the push ends with the way, and needs a new song
    EXPECT_EQ(X(), 4);
    Begin(mover, SavedState(*scene));
    EXPECT_EQ(X(), 4);
    PlayTune("Tune", 1);
    EXPECT_NEAR(X(), 3, 0.05f);
    PlayTune("Tune", 3.1f);
    EXPECT_EQ(X(), 0);
}

TEST_F(TuneMoversTest, OneTunePushesThereAndAnotherBack)
{
    const char* mover = R"("TuneMoverTwoWays": {"forwardTuneEffect": "Tune", "backwardTuneEffect": "Other",
                                                "movingObject": "Log", "startPoint": "Start", "endPoint": "End"})";
    Begin(mover);
    // Beginning reports the state once, even though nothing is complete.
    EXPECT_THAT(heard.Take(), ElementsAre("changed"));
    EXPECT_EQ(X(), 0);
    PlayTune("Other", 1);
    // Pushing back from the start leads nowhere.
    EXPECT_EQ(X(), 0);
    PlayTune("Tune", 4.1f);
    EXPECT_EQ(X(), 4);
    EXPECT_THAT(heard.Take(), ElementsAre("complete", "changed"));
    // Only the tune that leads away from the reached end listens.
    EXPECT_TRUE(Effect("Other").reacting() && !Effect("Tune").reacting());

    Begin(mover, SavedState(*scene));
    EXPECT_EQ(X(), 4);
    EXPECT_THAT(heard.Take(), ElementsAre("complete", "changed"));
    PlayTune("Other", 1);
    EXPECT_NEAR(X(), 3, 0.05f);
    // Leaving the end takes completeness away. That is a change without a "complete".
    EXPECT_THAT(heard.Take(), ElementsAre("changed"));
    Play(1.1f); // it slides back
    // A push that stops half-way does not count, so the log returns to the end it came from and is
    // complete again.
    EXPECT_EQ(X(), 4);
    EXPECT_THAT(heard.Take(), ElementsAre("complete", "changed"));
    PlayTune("Other", 4.1f);
    EXPECT_EQ(X(), 0);
    EXPECT_THAT(heard.Take(), ElementsAre("changed"));
}

TEST_F(TuneMoversTest, ATuneSendsAnObjectAcross)
{
    struct {
        bool isBothWays;
        float afterSecond; // where it is after another tune
    } cases[] = {{false, 4}, {true, 0}};
    for (auto [isBothWays, afterSecond] : cases) {
        std::string mover = R"("TuneToggleMover": {"tuneEffect": "Instant", "movingObject": "Log",
            "startPoint": "Start", "endPoint": "End", "moveDuration": 2, "biDirectional": )";
        mover += isBothWays ? "true}" : "false}";
        Begin(mover);
        // This mover leaves the log where it was authored, at 1, so the test puts it at the start
        // itself.
        scene->Find("Log")->transform().SetPosition(Math::zero);
        PlayTune("Instant", 1);
        EXPECT_NEAR(X(), 2, 0.1f);
        Json saved = SavedState(*scene);
        // Saved half-way at 2, but the state holds the goal and not the place, so the log is at 4
        // at once.
        Begin(mover, saved); // it is where it was going to
        EXPECT_EQ(X(), 4);
        // In one direction the mover is used up and the log stays at 4. In both directions it goes
        // back to 0.
        PlayTune("Instant", 2.1f);
        EXPECT_EQ(X(), afterSecond);
    }
}

TEST_F(TuneMoversTest, AFerryGoesWithTheHeroOnly)
{
    Messenger::AddListener<QPlayerOnMovingObject, AnswerWhereTheHeroStands>();
    aboard = nullptr;
    // The list of effects points at the mover's own object, where the last component switches
    // "Other" on. So "Other" shows whether the log has arrived.
    const char* mover =
        R"("TuneToggleMover": {"tuneEffect": "Instant", "movingObject": "Log", "startPoint": "Start",
                           "endPoint": "End", "moveDuration": 2, "onlyMoveWithPlayer": true, "anim": "Mover",
                           "onMoveCompleteEffects": ["Mover"]},
                           "BaseCharacterAnimation": {}, "ActivateObjectTriggerEffect": {"enableObject": "Other"})";
    Begin(mover);
    scene->Find("Log")->transform().SetPosition(Math::zero);
    PlayTune("Instant", 1);
    // Nobody is aboard, so the tune moves nothing.
    EXPECT_EQ(X(), 0);

    aboard = &SceneObject::Create("Ferry").Add<MovingPlatform>();
    PlayTune("Instant", 1); // the first tune hasn't used it up
    EXPECT_NEAR(X(), 2, 0.1f);
    // The hero gets off half-way and the log turns round. At two metres a second it needs one
    // second back to 0, and 1.2 are played.
    aboard = nullptr;
    Play(0.1f);
    // Saved on the way back, so the goal kept in it is the start, and the log can be sent off
    // again after loading.
    Json saved = SavedState(*scene);
    Play(1.1f);
    EXPECT_EQ(X(), 0);
    EXPECT_FALSE(scene->Find("Other")->activeSelf()) << "it has never arrived";

    Begin(mover, saved);
    EXPECT_EQ(X(), 0);
    aboard = &SceneObject::Create("Ferry").Add<MovingPlatform>();
    PlayTune("Instant", 2.1f);
    EXPECT_EQ(X(), 4);
    EXPECT_TRUE(scene->Find("Other")->activeSelf());
}

TEST_F(TuneMoversTest, ThingsGrowAndShrink)
{
    // The first scaler answers to a song and works both ways, the second to the completion of
    // "Tune".
    const char* mover =
        R"("TuneToggleScaler": {"tuneEffect": "Instant", "movingObject": "Log", "endScale": [3, 3, 3],
                                                "biDirectional": true},
                           "CompletableToggleScaler": {"completable": "Tune", "movingObject": "End",
                                                       "endScale": [3, 3, 3]})";
    auto size = [&](const char* name) { return scene->Find(name)->transform().localScale().x; };
    Begin(mover);
    Effect("Tune").SetComplete(true, nullptr);
    PlayTune("Instant", 0.5f);
    // Half of one second has passed, so the size is half-way between 1 and 3.
    EXPECT_NEAR(size("Log"), 2, 0.1f);
    EXPECT_NEAR(size("End"), 2, 0.1f);
    Play(0.6f);
    Begin(mover, SavedState(*scene));
    // The song's scaler comes back at its full size, and the next song shrinks it again.
    EXPECT_EQ(size("Log"), 3);
    EXPECT_EQ(size("End"), 1);
    PlayTune("Instant", 1.1f);
    EXPECT_EQ(size("Log"), 1);
}
