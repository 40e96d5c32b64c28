/*
 * Covers the two effects that answer to pulses: one rewards keeping time, the other only counts.
 * Pulses are sent straight to TriggerTuneImpact, without an emitter's range check, and time passes
 * in fixed frames through Wait. The order of beats and waits is the test itself, since each pulse
 * is judged by the time gone by since the beat began.
 */
#include "TuneWorld.h"
#include "tunes/ImpactCountTuneEffect.h"
#include "tunes/ImpactTuneEffect.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class ImpactEffectsTest : public TuneWorld {
protected:
    static void Wait(int frames)
    {
        while (frames-- > 0)
            PlayFrame(1 / 64.0f); // so that beats fall on frames
    }

    TuneImpactEmitter& drummer = SceneObject::Create("Drummer").Add<TuneImpactEmitter>();
};

TEST_F(ImpactEffectsTest, WhoeverBeatsInTimeGetsOn)
{
    struct {
        float secondsAfterBeat, value;
    } cases[] = {{0, 1}, {0.125f, 0.5f}, {0.25f, 0}, {0.375f, 0.5f}, {0.5f, 1}, {5.5f, 1}};
    // At 120 beats a minute a beat lasts 0.5 seconds. The value falls evenly from 1 on the beat to
    // 0 half-way at 0.25 and rises again, so 0.125 gives 0.5, and 5.5 is the eleventh beat and
    // gives 1.
    for (const auto& each : cases)
        EXPECT_FLOAT_EQ(ImpactTuneEffect::CalculateImpactValue(each.secondsAfterBeat, 120, 1), each.value);

    auto& effect = *Make(R"({"components": {"ImpactTuneEffect": {"playTime": 3}}})").Get<ImpactTuneEffect>();
    Heard heard;
    heard.Note(effect.OnTuneComplete(), "completed by");
    heard.Note(effect.OnComplete(), "complete");
    heard.Note(effect.OnCompleteChanged(), "changed");
    auto beat = [&] { effect.TriggerTuneImpact(Tune::Scare, 0, drummer); };
    beat(); // the first one is right, whenever it comes
    // With a playTime of 3 a good pulse is worth a third, so progress times 3 counts the good
    // ones.
    EXPECT_FLOAT_EQ(effect.progress() * 3, 1);
    Wait(16);
    EXPECT_FLOAT_EQ(effect.beatScale(), 0.5f);
    beat(); // half-way between two
    // A pulse at the worst moment adds nothing, but takes nothing away and does not shift the
    // beat: the one 16 frames later is in time again.
    EXPECT_FLOAT_EQ(effect.progress() * 3, 1);
    Wait(16);
    beat();
    EXPECT_FLOAT_EQ(effect.progress() * 3, 2);
    // One frame late is close enough to count in full, as the third pulse completes the effect.
    Wait(1);
    beat();
    EXPECT_TRUE(effect.isComplete());
    EXPECT_THAT(heard.Take(), ElementsAre("completed by", "complete", "changed"));
    effect.ResetProgress();
    EXPECT_THAT(heard, ElementsAre("changed"));
    EXPECT_FALSE(effect.isActive());
}

TEST_F(ImpactEffectsTest, WithoutPulsesProgressCoolsDownAndTheBeatEnds)
{
    auto& effect = *Make(R"({"components": {"ImpactTuneEffect": {}}})").Get<ImpactTuneEffect>();
    effect.TriggerTuneImpact(Tune::Scare, 0, drummer);
    // For these 32 frames, half a second, progress is held. The next 32 take away half a second's
    // worth, from 1 to 0.5, and the 48 after them are more than the rest needs.
    Wait(32); // the delay
    EXPECT_FLOAT_EQ(effect.progress() * 5, 1);
    Wait(32);
    EXPECT_FLOAT_EQ(effect.progress() * 5, 0.5f);
    Wait(48);
    EXPECT_FALSE(effect.isActive());
    effect.TriggerTuneImpact(Tune::Scare, 0, drummer);
    // The old beat is forgotten, so this pulse is a first one again and right by definition.
    EXPECT_FLOAT_EQ(effect.progress() * 5, 1);
    EXPECT_EQ(effect.beatScale(), 1);
}

TEST_F(ImpactEffectsTest, SomeThingsOnlyCountThePulses)
{
    auto& effect = *Make(R"({"components": {"ImpactCountTuneEffect": {"requiredTuneLevel": 1}}})")
                        .Get<ImpactCountTuneEffect>();
    auto beat = [&](int level) { effect.TriggerTuneImpact(Tune::Scare, level, drummer); };
    beat(0);
    beat(1);
    // The pulse of level 0 was below the required level and did not count. One of three is left.
    EXPECT_FLOAT_EQ(effect.GetProgress(), 1 / 3.0f);
    effect.SetImpactCount(5);
    // Setting the count does not complete anything, even above the three needed. That is decided
    // at the next pulse.
    EXPECT_FALSE(effect.isComplete());
    beat(1);
    EXPECT_TRUE(effect.isComplete());
    effect.ResetCompleteness();
    EXPECT_EQ(effect.impactCount(), 0);
    effect.Disable();
    beat(1);
    EXPECT_EQ(effect.impactCount(), 0);
}
