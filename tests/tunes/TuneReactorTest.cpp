/*
 * Drives a reactor and a relay with direct start, stop and impact calls and checks which events
 * they tell, and in what order. Each event is noted by name in a Heard list, and taking the list
 * empties it, so an expectation covers what came since the last one was taken. Progress and the
 * timed reset depend on the seconds that the tests let pass with Play.
 */
#include "tunes/TuneReactor.h"
#include "TuneWorld.h"
#include "tunes/TuneRelay.h"
#include "ui/widgets/ProgressWheel.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

class TuneReactorTest : public TuneWorld {
protected:
    TuneEmitter& piper = SceneObject::Create("Piper").Add<TuneEmitter>();
    // A second source of songs, so that a repeat by one emitter can be told apart from another one
    // joining in.
    TuneEmitter& other = SceneObject::Create("Other").Add<TuneEmitter>();
    TuneImpactEmitter& drummer = SceneObject::Create("Drummer").Add<TuneImpactEmitter>();
    Heard heard;
};

TEST_F(TuneReactorTest, ItsOwnTuneCompletesItUntilItIsReset)
{
    auto& reactor = *Make(R"({"name": "Owl", "components": {
        "TuneReactor": {"tune": "Sleep", "progressWheel": "Wheel"},
        "TuneReactorTimedReset": {"tuneReactor": "Owl", "resetTime": 2}},
        "children": [{"name": "Wheel", "components": {"Image": {"style": "Filled"}, "ProgressWheel": {"countdown": "Wheel"}}}]})")
                         .Get<TuneReactor>();
    SceneObject& wheel = *reactor.object().children()[0];
    heard.Note(reactor.OnTuneComplete(), "completed by");
    heard.Note(reactor.OnComplete(), "complete");
    heard.Note(reactor.OnCompleteChanged(), "changed");
    heard.Note(reactor.OnProgressStopped, "stopped");
    reactor.StartTuneEffect(Tune::Lure, 0, piper);
    Play(1);
    EXPECT_EQ(reactor.GetProgress(), 0);
    EXPECT_FALSE(wheel.activeSelf());

    reactor.StartTuneEffect(Tune::Sleep, 0, piper);
    // Half the progress after 2.5 seconds means that the whole song takes 5.
    Play(2.5f);
    reactor.StopTuneEffect(Tune::Sleep, piper);
    EXPECT_NEAR(reactor.GetProgress(), 0.5f, 0.001f);
    EXPECT_TRUE(wheel.activeSelf());
    Play(1);
    reactor.StartTuneEffect(Tune::Sleep, 0, piper);
    // These 3.6 seconds add 0.72 to the progress, so the pause before may cost at most 0.22 of the
    // 0.5 that was reached.
    Play(3.6f);
    EXPECT_THAT(heard.Take(), ElementsAre("completed by", "complete", "changed", "stopped"));
    EXPECT_FALSE(wheel.activeSelf());
    // The reset time of 2 runs from the completion, which fell within the last Play. The reset
    // itself is told as a change, not as a completion.
    Play(2);
    EXPECT_FALSE(reactor.isComplete());
    EXPECT_THAT(heard, ElementsAre("changed"));
}

TEST_F(TuneReactorTest, AnInstantOneCompletesOnceForASong)
{
    // Goes into the JSON without quotes, as a boolean. Both settings must give one event for two
    // starts and a stop; at which of these calls it comes is left open here.
    for (const char* onStop : {"false", "true"}) {
        auto& reactor =
            *Make((R"({"components": {"TuneReactor": {"behaviour": "Instant", "completeOnStop": )" +
                   std::string(onStop) + "}}}")
                      .c_str())
                 .Get<TuneReactor>();
        reactor.StopTuneEffect(Tune::Lure, piper); // it never played
        EXPECT_FALSE(reactor.isComplete());
        heard.Note(reactor.OnComplete(), "complete");
        reactor.StartTuneEffect(Tune::Lure, 0, piper);
        reactor.StartTuneEffect(Tune::Lure, 0, piper);
        reactor.StopTuneEffect(Tune::Lure, piper);
        EXPECT_THAT(heard.Take(), ElementsAre("complete"));
    }
}

TEST_F(TuneReactorTest, ARelayTellsOfTheFirstAndTheLastOfEachTune)
{
    TuneRelay& relay = SceneObject::Create("Relay").Add<TuneRelay>();
    heard.Note(relay.OnStartTuneEffect, "start");
    heard.Note(relay.OnStopTuneEffect, "stop");
    heard.Note(relay.OnTriggerTuneImpact, "beat");
    heard.Note(relay.OnAddedSource, "added");
    heard.Note(relay.OnRemovedSource, "removed");
    relay.StartTuneEffect(Tune::Lure, 1, piper);
    relay.StartTuneEffect(Tune::Lure, 1, piper);
    relay.StartTuneEffect(Tune::Lure, 2, other);
    // Piper's second start is no new source, and Other joins a tune that has already begun, so
    // "start" comes once for two sources.
    EXPECT_THAT(heard.Take(), ElementsAre("added", "start", "added"));
    relay.StopTuneEffect(Tune::Lure, piper);
    relay.StopTuneEffect(Tune::Lure, piper);
    EXPECT_THAT(heard.Take(), ElementsAre("removed"));
    relay.StartTuneEffect(Tune::Sleep, 1, piper);
    relay.StopTuneEffect(Tune::Lure, other);
    // Sources are kept for each tune: Lure stops with its last one, although Piper still plays
    // Sleep.
    EXPECT_THAT(heard.Take(), ElementsAre("added", "start", "removed", "stop"));
    EXPECT_TRUE(relay.IsBeeingPlayedFor());
    relay.StopTuneEffect(Tune::Sleep, piper);
    EXPECT_FALSE(relay.IsBeeingPlayedFor());

    heard.clear();
    // Admits Other alone, so neither Piper's song nor the drummer's beat may be told.
    relay.SetEmitterFilter([&](ITuneEmitter& emitter) { return &emitter.sceneObject() == &other.object(); });
    relay.StartTuneEffect(Tune::Lure, 1, piper);
    relay.TriggerTuneImpact(Tune::Scare, 1, drummer);
    EXPECT_THAT(heard, IsEmpty());
    relay.StartTuneEffect(Tune::Lure, 1, other);
    EXPECT_THAT(heard, ElementsAre("added", "start"));
}
