/*
 * Tests the scripted components that drive a character's animation. AnimationNotes takes the place
 * of a real animation and records what it is told. Begin builds a scene with a Goat that carries
 * it and the component under test, a target called There, and two tunes that serve as triggers.
 * The tests complete a tune or trigger an effect, let time pass and compare the notes, the shown
 * speed or the shown value.
 */
#include "Scripted.h"
#include "engine/object/Describe.h"
#include "player/UnseenAnimation.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneWorld.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// Notes what a character is to show.
class AnimationNotes : public UnseenAnimation {
public:
    void SetMoveSpeedAndDirection(float speed, Vector3 forward, bool) override
    {
        shownSpeed = speed;
        shownForward = forward;
    }
    // States are noted with " on" or " off" and triggers by name alone, so one list keeps both
    // kinds and their order.
    void SetState(std::string_view name, bool state) override { Note(name, state ? " on" : " off"); }
    void SetFloat(std::string_view, float value) override { shownValue = value; }
    void SetTrigger(std::string_view name) override { Note(name, ""); }

    void Note(std::string_view name, const char* what) { notes.push_back(std::string(name) + what); }
    // Hands over the notes and leaves the list empty, so each check sees only what came since the
    // last one.
    std::vector<std::string> Take() { return std::exchange(notes, {}); }

    std::vector<std::string> notes;
    // The value begins at -1, outside the range from 0 to 1 that is tested, so a 0 shows that it
    // was really set.
    float shownSpeed = 0, shownValue = -1;
    Vector3 shownForward{0};
};
COMPONENT(AnimationNotes);

class AnimationsTest : public TuneWorld {
protected:
    void Begin(const std::string& component)
    {
        // The text of the component goes in among the Goat's own components, so it must be one or
        // more JSON members without a comma at the end.
        scene = &Make((R"({"children": [
            {"name": "Goat", "components": {"AnimationNotes": {}, "GuidComponent": {"guid": "goat"}, )" +
                       component + R"(}},
            {"name": "There", "position": [4, 0, 0]},
            {"name": "Tune", "components": {"TuneEffect": {}}}, {"name": "Other", "components": {"TuneEffect": {}}}
        ]})")
                          .c_str());
        goat = scene->Find("Goat")->Get<AnimationNotes>();
        BeginLevel(*scene);
    }
    void Complete(const char* tune) { scene->Find(tune)->Get<TuneEffect>()->SetComplete(true, nullptr); }

    SceneObject* scene = nullptr;
    AnimationNotes* goat = nullptr;
};

TEST_F(AnimationsTest, AnEffectSetsAStateAndAResetCanJumpThere)
{
    Begin(R"("CharacterAnimationResettableTriggerEffect": {
        "anim": "Goat", "animationTriggerBool": "awake", "animationResetOff": "lie down"})");
    auto& effect = *goat->Get<IResettableTriggerEffect>();
    effect.Trigger();
    EXPECT_THAT(goat->Take(), ElementsAre("awake on"));
    effect.ResetToState(true);
    EXPECT_THAT(goat->Take(), ElementsAre("awake on"));
    effect.ResetToState(false);
    // The way back first fires the reset trigger and then turns the state off. The way forward
    // above only sets the state, just as a trigger does.
    EXPECT_THAT(goat->Take(), ElementsAre("lie down", "awake off"));

    Begin(
        R"("CharacterAnimationResettableTriggerEffect": {"anim": "Goat", "animationResetOff": "lie down"})");
    // Without a name for the state there is nothing to set, and nothing may be noted.
    goat->Get<IResettableTriggerEffect>()->Trigger();
    EXPECT_THAT(goat->Take(), IsEmpty());
}

TEST_F(AnimationsTest, AStateFollowsACompletion)
{
    Begin(R"("ToggleAnimationOnComplete": {
        "trigger": "Tune", "anim": "Goat", "stateName": "asleep", "stateWhenActive": false})");
    // The state is already set when the level begins, not only at the first change. With
    // stateWhenActive false it is reversed: on while the tune is incomplete, off afterwards.
    EXPECT_THAT(goat->Take(), ElementsAre("asleep on"));
    Complete("Tune");
    EXPECT_THAT(goat->Take(), ElementsAre("asleep off"));
}

TEST_F(AnimationsTest, WhatIsMovedSeemsToWalk)
{
    Begin(R"("MoveToPositionReactor": {
        "trigger": "Tune", "moveToTarget": "There", "moveDuration": 2, "anim": "Goat", "maxMovementSpeed": 4})");
    Complete("Tune");
    for (int i = 0; i < 50; ++i) {
        Frames();
        // There is 4 away and is reached in 2 seconds, a speed of 2. Against the maxMovementSpeed
        // of 4 that shows as 0.5.
        EXPECT_NEAR(goat->shownSpeed, 0.5f, 0.01f);
        EXPECT_EQ(goat->shownForward, Math::right);
    }
    Play(1.1f);
    EXPECT_EQ(goat->shownSpeed, 0);
}

TEST_F(AnimationsTest, WhoseWayEndsStandsStill)
{
    Begin(R"("ObjectPatroll": {
        "movingObject": "Goat", "patrollPoints": ["Tune", "There"], "endBehaviour": "Stop", "speed": 4, "anim": "Goat"})");
    // The way is 4 long at a speed of 4, so it ends after one second: this check falls in the
    // middle, the next ones half a second after the end.
    Play(0.5f);
    EXPECT_NEAR(goat->shownSpeed, 1, 0.01f);
    Play(1);
    EXPECT_NEAR(goat->transform().position().x, 4, 0.001f);
    EXPECT_EQ(goat->shownSpeed, 0);
}

TEST_F(AnimationsTest, AParameterShowsBothStatesAndTheWayBetween)
{
    Begin(R"("TwoWayToggleMoverAnimated": {
        "activateTrigger": "Tune", "deactivateTrigger": "Other", "anim": "Goat", "moveDuration": 2})");
    EXPECT_EQ(goat->shownValue, 0);
    Complete("Tune");
    Play(1);
    // Half of the 2 seconds gives half of the way from 0 to 1. The room of 0.02 is for the length
    // of a frame; at both ends the value has to be exact.
    EXPECT_NEAR(goat->shownValue, 0.5f, 0.02f);
    Play(1.1f);
    EXPECT_EQ(goat->shownValue, 1);
    Complete("Other");
    Play(2.1f);
    EXPECT_EQ(goat->shownValue, 0);
}
