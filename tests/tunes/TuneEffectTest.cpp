/*
 * Tests how a TuneEffect gathers progress, completes, cools down and resets, and in what order it
 * tells others. The tests call StartTuneEffect and StopTuneEffect as an emitter would and let time
 * pass with Play. The events write words into one shared list, so a check covers both which came
 * and their order. The last test adds a puzzle that stands between full progress and completion.
 */
#include "tunes/TuneEffect.h"
#include "TuneWorld.h"
#include "core/messages/TuneMessages.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

class TuneEffectTest : public TuneWorld {
protected:
    // The settings are the inside of the component's JSON, and an empty string leaves the
    // defaults. Effects made before stay alive and write into the same list, so a test that makes
    // a second one clears the list first.
    TuneEffect& MakeEffect(const std::string& settings)
    {
        effect = Make((R"({"components": {"TuneEffect": {)" + settings + "}}}").c_str()).Get<TuneEffect>();
        heard.Note(effect->OnStartTuneEffect(), "start");
        heard.Note(effect->OnStopTuneEffect(), "stop");
        heard.Note(effect->OnTuneComplete(), "completed by");
        heard.Note(effect->OnComplete(), "complete");
        heard.Note(effect->OnCompleteChanged(), "changed");
        return *effect;
    }
    void Start(int level = 0) { effect->StartTuneEffect(Tune::Lure, level, piper); }
    void Stop() { effect->StopTuneEffect(Tune::Lure, piper); }

    TuneEmitter& piper = SceneObject::Create("Piper").Add<TuneEmitter>();
    TuneEffect* effect = nullptr;
    Heard heard;
};

TEST_F(TuneEffectTest, FiveSecondsOfMusicComplete)
{
    MakeEffect("");
    ITuneEmitter* by = nullptr;
    // Added beside the noted events to learn which emitter gets the credit.
    effect->OnTuneComplete().Add(effect, [&](ITuneEmitter* source) { by = source; });
    Start();
    Play(4.9f);
    Stop();
    // The default is five seconds: 4.9 of 5 is 0.98. Two seconds of silence then take two away,
    // and 2.9 of 5 is 0.58.
    EXPECT_NEAR(effect->GetProgress(), 0.98f, 0.001f);
    Play(2);
    EXPECT_NEAR(effect->GetProgress(), 0.58f, 0.001f);
    EXPECT_THAT(heard.Take(), ElementsAre("start", "stop"));

    TuneEmitter& other = SceneObject::Create("Other").Add<TuneEmitter>(); // two are no faster
    Start();
    effect->StartTuneEffect(Tune::Lure, 0, other);
    // From 2.9 this leads to 4.9. Had two players counted double, it would be complete by now.
    Play(2);
    EXPECT_FALSE(effect->isComplete());
    Play(0.2f);
    EXPECT_TRUE(effect->isComplete() && !effect->reacting());
    EXPECT_EQ(by, &piper);
    // The other one still plays, so nothing is reported here. "stop" comes when the last player
    // leaves.
    Stop();
    EXPECT_THAT(heard.Take(), ElementsAre("start", "completed by", "complete", "changed"));
    effect->StopTuneEffect(Tune::Lure, other);
    EXPECT_THAT(heard, ElementsAre("stop"));
}

TEST_F(TuneEffectTest, SilenceTakesProgressAsDesigned)
{
    // From two seconds of progress the default loses one, half the speed loses 0.5, and a delay of
    // 0.5 leaves only 0.5 seconds to lose. An instant cooldown does not wait for its delay, even
    // one of 5.
    struct {
        const char* settings;
        float after; // seconds of progress left of 2 after a second of silence
    } cases[] = {
        {"", 1},
        {R"("cooldownSpeedModifier": 0.5)", 1.5f},
        {R"("stopPlayingReturnDelay": 0.5)", 1.5f},
        {R"("instantCooldown": true, "stopPlayingReturnDelay": 5)", 0},
    };
    for (const auto& each : cases) {
        MakeEffect(each.settings);
        Start();
        Play(2);
        Stop();
        Play(1);
        EXPECT_NEAR(effect->GetProgress() * 5, each.after, 0.03f) << each.settings;
    }

    SceneObject& made = Make(R"({
        "components": {"TuneEffect": {"cooldownBlockers": ["Blocker"]}},
        "children": [{"name": "Blocker", "components": {"TuneEffect": {}}}]})");
    effect = made.Get<TuneEffect>();
    TuneEffect& blocker = *made.children()[0]->Get<TuneEffect>();
    // False means that nobody is told. The blocker is complete from here on, and while it is, the
    // other effect keeps its two seconds, 0.4 of five.
    blocker.SetComplete(false, nullptr);
    Start();
    Play(2);
    Stop();
    Play(1);
    EXPECT_NEAR(effect->GetProgress(), 0.4f, 0.001f);
    blocker.ResetCompleteness();
    // Once the blocker is reset the cooldown goes on, and three seconds are more than the two that
    // were left.
    Play(3);
    EXPECT_EQ(effect->GetProgress(), 0);
}

TEST_F(TuneEffectTest, InstantOnesCompleteOnceForASong)
{
    MakeEffect(R"("behaviour": "Instant", "requiredTuneLevel": 2)");
    // Below the required level the tune is not taken at all.
    Start(1);
    EXPECT_FALSE(effect->isComplete());
    Start(2);
    EXPECT_TRUE(effect->isComplete());

    MakeEffect(R"("behaviour": "Instant", "requiredTuneLevel": 2, "completeOnStop": true)");
    heard.clear();
    Start(1);
    Stop(); // it was never taken
    effect->Disable();
    // A disabled effect takes no tune, so its stop completes nothing either, even though the level
    // is high enough.
    Start(2);
    Stop();
    effect->Enable();
    EXPECT_FALSE(effect->isComplete());
    heard.clear();
    Start(2);
    EXPECT_FALSE(effect->isComplete());
    Stop();
    // The second stop finds no player and must not complete it again.
    Stop();
    EXPECT_THAT(heard, ElementsAre("start", "stop", "completed by", "complete", "changed"));
}

TEST_F(TuneEffectTest, AResetTellsWhatChangedInOrder)
{
    MakeEffect("");
    Start();
    Play(1);
    heard.clear();
    heard.Note(effect->OnActiveChanged(), "active");
    heard.Note(effect->OnProgressChanged(), "progress");
    heard.Note(effect->OnProgressStopped(), "stopped");
    heard.Note(effect->OnRemovedSource(), "removed");
    effect->ResetProgress(true);
    // "changed" comes even though it was not complete before, and the player is dropped last.
    // "stopped" is not reported, as that belongs to progress that has run full.
    EXPECT_THAT(heard.Take(), ElementsAre("changed", "active", "progress", "removed"));
    EXPECT_FALSE(effect->isActive());
    effect->SetComplete(false, nullptr);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_TRUE(effect->isActive());
}

TEST_F(TuneEffectTest, WhoFollowsItsActivityHearsOfEachChange)
{
    for (const char* behaviour : {"Progress", "Instant"}) {
        MakeEffect("\"behaviour\": \"" + std::string(behaviour) + "\"");
        heard.Note(effect->OnActiveChanged(), "active");
        // Completes silently, and the list is cleared, so what follows comes from the reset alone.
        effect->SetComplete(false, nullptr); // as a saved game does
        heard.clear();
        effect->ResetCompleteness();
        EXPECT_THAT(heard.Take(), ElementsAre("changed", "active"));
        effect->ResetCompleteness();
        // The effect was already active, so only "changed" is repeated. Followers of the activity
        // hear of real changes only.
        EXPECT_THAT(heard.Take(), ElementsAre("changed"));
        Start();
        // Longer than the five seconds that the Progress kind needs; the Instant one completes at
        // the start.
        Play(6);
        EXPECT_TRUE(effect->isActive());
        EXPECT_THAT(heard.Take(), testing::Contains("active"));
    }
}

TEST_F(TuneEffectTest, AHandlerMayBeginAnew)
{
    MakeEffect("");
    // Called at the moment of full progress, before completion. The effect has to look at its
    // progress again afterwards, or it would complete in spite of the reset. The song goes on, so
    // 5.1 seconds leave 0.1.
    effect->OnProgressStopped().Add(effect, [&] { effect->ResetProgress(false); });
    Start();
    Play(5.1f);
    EXPECT_FALSE(effect->isComplete());
    EXPECT_NEAR(effect->GetProgress() * 5, 0.1f, 0.03f);
}

TEST_F(TuneEffectTest, WhoIsGonePlaysNoLonger)
{
    MakeEffect("");
    Start();
    Play(1);
    // Nobody calls StopTuneEffect here. The effect must notice by itself that the player is gone,
    // and then the one second gained cools away within two.
    DestroyNow(&piper.object());
    Play(2);
    EXPECT_EQ(effect->GetProgress(), 0);
}

// Takes the place of the puzzle screen: it keeps the last request and counts them.
struct MinigameScreen : Component {
    void OnCreate() override { Messenger::AddListener<NTriggerMinigameUI, &MinigameScreen::OnRequest>(this); }
    void OnRequest(NTriggerMinigameUI& message)
    {
        // Copied, because the test looks at it long after the sender's message is gone.
        request = message;
        ++requests;
    }

    NTriggerMinigameUI request;
    int requests = 0;
};

TEST_F(TuneEffectTest, APuzzleMustBeSolvedFirst)
{
    auto& screen = SceneObject::Create("Screen").Add<MinigameScreen>();
    MakeEffect(R"("playTime": 1, "beatsAndDots": "Song")");
    // Asks for completion from inside the event, just before the effect does. Together they must
    // still lead to one request, and neither may complete an unsolved puzzle.
    effect->OnProgressStopped().Add(effect,
                                    [&] { effect->SetComplete(true, &piper); }); // before it does so itself
    Start();
    Play(1.1f);
    EXPECT_EQ(screen.requests, 1);
    // Whoever saves the game now must not find it solved.
    EXPECT_FALSE(effect->isComplete() || effect->reacting());
    EXPECT_THAT(heard.Take(), ElementsAre("start"));
    ASSERT_EQ(screen.request.tuneEffect, effect);
    EXPECT_EQ(screen.request.tuneEmitterSource, &piper);

    // Giving up makes the effect listen again, so the same song can bring the puzzle back.
    effect->ResetProgress(true); // he gave up
    EXPECT_TRUE(effect->reacting());
    Start();
    Play(1.1f);
    heard.clear();
    // Solved first, completed second. While the puzzle is unsolved, SetComplete does not complete
    // the effect.
    screen.request.beatsAndDots->SetPuzzleComplete(true);
    screen.request.tuneEffect->SetComplete(true, screen.request.tuneEmitterSource);
    EXPECT_TRUE(effect->isComplete());
    // The events that were held back come now, in the same order as without a puzzle.
    EXPECT_THAT(heard, ElementsAre("completed by", "complete", "changed"));
}
