/*
 * Tests effects that can be triggered and reset, and components that save, delay or undo a
 * completion. Scene builds a level that has a CountingEffect and a tune beside the objects of the
 * test, and In fetches a component of a child by its type. Most tests trigger something and check
 * the counter as time passes. Those about saving build the scene again from the same text and load
 * the state into it, where done effects must be reset to their end and not run again.
 */
#include "Scripted.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/particles/ParticleSystem.h"
#include "tunes/TuneEffect.h"

/// Counts how often it was triggered, and notes its last reset.
class CountingEffect : public Component, public IResettableTriggerEffect {
public:
    void Trigger() override { ++count; }
    void ResetToState(bool complete) override { state = complete; }
    int count = 0;
    // -1 means that it was never reset; afterwards it is 0 or 1, whatever the last reset asked
    // for.
    int state = -1;
};
COMPONENT(CountingEffect);

class EffectsTest : public World {
protected:
    ~EffectsTest() override { Scenes::Quit(); }

    SceneObject& Scene(const std::string& children)
    {
        // Each call points scene, counter and tune at the new objects. References taken with In
        // before the call still belong to the former scene and have to be fetched again.
        scene = &Make((R"({"children": [{"name": "Counter", "components": {"CountingEffect": {}}},
                                        {"name": "Tune", "components": {"TuneEffect": {}}}, )" +
                       children + "]}")
                          .c_str());
        counter = scene->Find("Counter")->Get<CountingEffect>();
        tune = scene->Find("Tune")->Get<TuneEffect>();
        return *scene;
    }
    template <class T>
    T& In(const char* child)
    {
        return *scene->Find(child)->Get<T>();
    }

    SceneObject* scene = nullptr;
    CountingEffect* counter = nullptr;
    TuneEffect* tune = nullptr;
};

TEST_F(EffectsTest, ADelayedEffectComesForEachTriggerUnlessItIsReset)
{
    // The null among the effects stands for an empty entry, which has to be passed over.
    Scene(
        R"({"name": "Delay", "components": {"DelayTriggerEffect": {"delay": 1, "subEffects": ["Counter", null]}}})");
    auto& delay = In<IResettableTriggerEffect>("Delay");
    delay.Trigger();
    Play(0.5f);
    delay.Trigger();
    Play(0.6f);
    // The triggers came at 0 and 0.5 seconds, so they fall due at 1 and 1.5. At 1.1 one has
    // arrived, at 1.6 both: the second neither replaces nor delays the first.
    EXPECT_EQ(counter->count, 1);
    Play(0.5f);
    EXPECT_EQ(counter->count, 2);
    delay.Trigger();
    // A reset drops the trigger that is still waiting and hands its state on to the counter.
    delay.ResetToState(true);
    Play(2);
    EXPECT_EQ(counter->count, 2);
    EXPECT_EQ(counter->state, 1);
}

TEST_F(EffectsTest, AnObjectMovesHopsAndComesBack)
{
    Scene(
        R"({"name": "Stone", "position": [1, 0, 0]}, {"name": "There", "position": [5, 0, 0], "rotation": [0, 90, 0]},
             {"name": "Move", "active": false, "components": {
                 "MoveObjectTriggerEffect": {"movingObject": "Stone", "targetPosition": "There"}}},
             {"name": "Bounce", "components": {
                 "BounceObjectTriggerEffect": {"movingObject": "Stone", "power": 2}}})");
    Transform& stone = scene->Find("Stone")->transform();
    auto& move = In<IResettableTriggerEffect>("Move");
    // The object with this effect is inactive, so the reset has to work without its having been
    // started. It takes over place and rotation at once, and must remember the first place for the
    // way back.
    move.ResetToState(true);
    EXPECT_EQ(stone.position().x, 5);
    EXPECT_NEAR(stone.euler().y, 90, 0.1f);
    move.ResetToState(false);
    EXPECT_EQ(stone.position().x, 1);

    In<ITriggerEffect>("Bounce").Trigger();
    Play(0.5f);
    // The hop takes about a second, so its top, as high as the power of 2, is reached halfway.
    EXPECT_NEAR(stone.position().y, 2, 0.1f);
    // The stone is at the top here. If the new hop took that as its ground, the stone would end at
    // a height of 2.
    In<ITriggerEffect>("Bounce").Trigger(); // begins anew from the ground
    Play(1.1f);
    EXPECT_EQ(stone.position(), Vector3(1, 0, 0));
}

TEST_F(EffectsTest, AFlowerOpensOnce)
{
    BeginLevel(
        Scene(R"({"name": "Flower", "components": {"MeshRenderer": {}, "ParticleSystem": {"emits": false},
        "GuidingFlowerTriggerEffect": {"glowObject": "Glow", "renderer": "Flower:MeshRenderer", "burstEmitter": "Flower"}}},
        {"name": "Glow"})"));
    auto& flower = In<IResettableTriggerEffect>("Flower");
    auto opened = [&] { return In<MeshRenderer>("Flower").overrides.Float("_Frame_Offset"); };
    // The glow is authored active, so it is the flower that hides it when the level begins.
    EXPECT_FALSE(scene->Find("Glow")->activeSelf());
    flower.Trigger();
    flower.Trigger();
    EXPECT_EQ(In<ParticleSystem>("Flower").count(), 4);
    EXPECT_TRUE(scene->Find("Glow")->activeSelf());
    Play(0.5f);
    EXPECT_GT(opened(), 0.2f);
    EXPECT_LT(opened(), 1);
    // The reset has to stop the running change as well; otherwise the offset would climb again in
    // the second that follows.
    flower.ResetToState(false); // in the middle of it
    Play(1);
    EXPECT_EQ(opened(), 0);
    flower.ResetToState(true);
    EXPECT_EQ(opened(), 1);
}

TEST_F(EffectsTest, ASavedEffectRunsOnceAndIsFoundDone)
{
    const char* authored = R"({"name": "Once", "components": {
            "GuidComponent": {"guid": "once"},
            "SavedCompleteTriggerEffect": {"subEffects": ["Counter", "Show"]}}},
        {"name": "Show", "components": {"ActivateObjectTriggerEffect": {"enableObject": "Hidden"}}},
        {"name": "Hidden"})";
    BeginLevel(Scene(authored));
    auto& once = In<ICompleteStateProvider>("Once");
    // Satisfied means here that it can still be triggered: before the run it is satisfied and not
    // complete, afterwards the reverse.
    EXPECT_TRUE(once.isSatisfied() && !once.isComplete());
    EXPECT_FALSE(scene->Find("Hidden")->activeSelf());
    In<ITriggerEffect>("Once").Trigger();
    In<ITriggerEffect>("Once").Trigger();
    EXPECT_EQ(counter->count, 1);
    EXPECT_TRUE(!once.isSatisfied() && once.isComplete());

    Json saved = SavedState(*scene);
    BeginLevel(Scene(authored), saved);
    EXPECT_EQ(counter->count, 0);
    // Loading resets the effects to their done state without triggering them, so the count stays 0
    // while the hidden object shows.
    EXPECT_EQ(counter->state, 1);
    EXPECT_TRUE(scene->Find("Hidden")->activeSelf());
    // A reset to the beginning also lifts the lock, so the next trigger runs the effects once
    // more.
    In<IResettableTriggerEffect>("Once").ResetToState(false);
    EXPECT_FALSE(scene->Find("Hidden")->activeSelf());
    In<ITriggerEffect>("Once").Trigger();
    EXPECT_EQ(counter->count, 1);
}

TEST_F(EffectsTest, ACompletionIsRemembered)
{
    const char* authored = R"({"name": "Once", "components": {
        "GuidComponent": {"guid": "once"},
        "SavedEffectController": {"trigger": "Tune", "effects": ["Counter"]}}})";
    BeginLevel(Scene(authored));
    // With nothing saved, the effects are reset to their undone state when the level begins.
    EXPECT_EQ(counter->state, 0);
    tune->SetComplete(true, nullptr);
    tune->SetComplete(true, nullptr);
    EXPECT_EQ(counter->count, 1);

    Json saved = SavedState(*scene);
    BeginLevel(Scene(authored), saved);
    EXPECT_EQ(counter->state, 1);
    EXPECT_EQ(counter->count, 0);
    // After loading, the tune no longer reacts, since its completion has been used. Unlike the
    // effect in the test above, this component counts as satisfied once it is done.
    EXPECT_FALSE(tune->reacting());
    EXPECT_TRUE(In<ICompleteStateProvider>("Once").isSatisfied());
}

TEST_F(EffectsTest, CompletionsAreUndoneAfterAWhile)
{
    const char* authored = R"({"name": "Blocker", "components": {"TuneEffect": {}}},
        {"name": "Timer", "components": {"CompleteResetTimer": {
            "trigger": "Tune", "resetables": ["Tune"], "resetBlockers": ["Blocker"],
            "delayTime": 1, "clearedBlockDelayTime": 0.5}}})";
    BeginLevel(Scene(authored));
    tune->SetComplete(true, nullptr);
    Play(0.9f);
    EXPECT_TRUE(tune->isComplete());
    Play(0.2f);
    EXPECT_FALSE(tune->isComplete());

    auto& blocker = In<TuneEffect>("Blocker");
    // The first argument is not the new state: with false the blocker is completed as well, and it
    // holds the reset back for the whole 3 seconds.
    blocker.SetComplete(false, nullptr);
    tune->SetComplete(true, nullptr);
    Play(3);
    // Once the blocker is cleared, the shorter wait of 0.5 counts. Blocking again after 0.1
    // doesn't stop it: the tune is still complete at 0.4 and undone at 0.6.
    blocker.ResetCompleteness();
    Play(0.1f);
    blocker.SetComplete(false, nullptr); // too late
    Play(0.3f);
    EXPECT_TRUE(tune->isComplete());
    Play(0.2f);
    EXPECT_FALSE(tune->isComplete());

    Scene(authored); // saved while it was complete
    // Completed before the level begins, so no change is announced afterwards; the timer has to
    // look at the state when it starts.
    tune->SetComplete(false, nullptr);
    BeginLevel(*scene);
    Play(1.1f);
    EXPECT_FALSE(tune->isComplete());
}

TEST_F(EffectsTest, ARequirementHoldsAfterAWhileWithoutChange)
{
    BeginLevel(Scene(R"({"name": "Calm", "components": {"RequirementSattisfactionDellay": {
        "satisfactionDellay": 2, "requirements": {"_rq": ["Tune"]}}}})"));
    auto& calm = In<INotifyingInteractionRequirement>("Calm");
    int changes = 0;
    calm.onChanged().Add(nullptr, [&] { ++changes; });
    EXPECT_FALSE(calm.isSatisfied());
    tune->SetComplete(true, nullptr);
    Play(1.5f);
    // Announces a change though the state is the same. The 2 seconds count from here, so it fails
    // after 1.9 and holds after 2.1.
    tune->OnCompleteChanged()(); // satisfied still, but it begins anew
    Play(1.9f);
    EXPECT_FALSE(calm.isSatisfied());
    Play(0.2f);
    EXPECT_TRUE(calm.isSatisfied());
    EXPECT_EQ(changes, 1);
    tune->ResetCompleteness();
    // Only the way to satisfied is delayed; losing it shows at once and is announced as the second
    // change.
    EXPECT_FALSE(calm.isSatisfied());
    EXPECT_EQ(changes, 2);
}
