/*
 * Checks conditions that are shared between scenes through InteractionRequirementReference assets.
 * One component works out a status and puts it into the asset, another listens to it, and togglers
 * show or hide objects by it, at once or after an animation. The fixture holds the two assets Fed
 * and Led, which the authored scenes refer to by name, so a SetStatus in a test reaches the
 * components in those scenes. SavedBoolReference assets serve as the conditions underneath.
 */
#include "scripting/requirements/InteractionRequirementReference.h"

#include "core/save/PersistentDataManager.h"
#include "core/save/SavedBoolReference.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "player/UnseenAnimation.h"
#include "scripting/Scripted.h"

// Writes down each state it is told, repeats included, so that a test can also see a call that
// should not have come.
struct TestLook : UnseenAnimation {
    void SetState(std::string_view name, bool state) override
    {
        shown += std::string(name) + (state ? " on;" : " off;");
    }

    std::string shown;
};
COMPONENT(TestLook).base<CharacterAnimation>();

class ReferencesTest : public World {
protected:
    ReferencesTest()
    {
        Author({{"catalogue.json", "{}"},
                {"Fed.asset.json", R"({"type": "InteractionRequirementReference", "guid": "f"})"},
                {"Led.asset.json", R"({"type": "InteractionRequirementReference", "guid": "l"})"},
                {"Door.asset.json", R"({"type": "SavedBoolReference", "guid": "d"})"},
                {"Hay.asset.json", R"({"type": "SavedBoolReference", "guid": "h"})"}});
        fed = Assets::Load<InteractionRequirementReference>("Fed");
        led = Assets::Load<InteractionRequirementReference>("Led");
    }
    ~ReferencesTest() override { Scenes::Quit(); }

    Ref<InteractionRequirementReference> fed, led;
};

TEST_F(ReferencesTest, WhatOneSceneDecidesAnotherKnows)
{
    SceneObject& barn = Make(R"({"components": {"InteractionRequirementReferenceActivator": {
        "requirements": ["asset:Door", "asset:Hay"], "interactionRequirementReference": "Fed"}}})");
    SceneObject& field = Make(R"({"components": {"InteractionRequirementReferenceListener": {
        "interactionRequirementReference": "Fed"}}})");
    auto* known = field.Get<INotifyingInteractionRequirement>();
    int changes = 0;
    // Added before the barn begins, since the notification from its beginning is counted too.
    known->onChanged().Add(nullptr, [&] { ++changes; });
    BeginLevel(barn);
    // The activator passes its status on when it begins, even though nothing is satisfied yet.
    EXPECT_EQ(changes, 1);
    for (const char* name : {"Door", "Hay"}) {
        // Checked before each value is set, so the second pass proves that Door without Hay isn't
        // enough.
        EXPECT_FALSE(known->isSatisfied()) << name;
        Assets::Load<SavedBoolReference>(name)->SetValue(true);
    }
    // The barn is gone before the answer is read: the status must outlive the scene that decided
    // it.
    DestroyNow(&barn);
    EXPECT_TRUE(known->isSatisfied());
    // One from the beginning and one for each of the two values. Setting Door is told as well,
    // although the status stays false.
    EXPECT_EQ(changes, 3);
    led->SetStatus(true);
    EXPECT_EQ(changes, 3) << "of another reference";
    // The entry is found by the asset's guid and holds its name.
    EXPECT_EQ(PersistentDataManager::GetOtherData("f").GetString("InteractionRequirementReference"), "Fed");
}

TEST_F(ReferencesTest, ObjectsFollowReferencesAndConditions)
{
    // Fence and Gate share their references but react in opposite ways, and so do Lamp and Moth.
    // Always has no references and Moon has only a null one; both are expected to be shown
    // throughout.
    SceneObject& made = Make(R"({"children": [
        {"name": "Fence", "components": {"InteractionRequirementReferenceToggler": {
            "interactionRequirementReferences": ["Fed", "Led"]}}},
        {"name": "Gate", "components": {"InteractionRequirementReferenceToggler": {
            "interactionRequirementReferences": ["Fed", "Led"], "isShowingIfInteractionRequirementComplete": true}}},
        {"name": "Always", "components": {"InteractionRequirementReferenceToggler": {}}},
        {"name": "Lamp"}, {"name": "Moth"}, {"name": "Moon"},
        {"name": "Togglers", "components": {"RequirementObjectToggler": [
            {"object": "Lamp", "requirements": ["asset:Fed", null], "isShowingIfRequirementsMet": true},
            {"object": "Moth", "requirements": ["asset:Fed"]},
            {"object": "Moon", "requirements": [null], "isShowingIfRequirementsMet": true}]}}]})");
    // Names the active children in authored order, so one comparison covers the hidden ones too.
    auto shown = [&] {
        std::string names;
        for (SceneObject* each : made.children())
            names += each->activeSelf() ? each->name() + " " : "";
        return names;
    };
    BeginLevel(made);
    EXPECT_EQ(shown(), "Fence Always Moth Moon Togglers ");
    fed->SetStatus(true);
    // Fed alone is enough for Lamp and Moth to change places, while Fence and Gate wait for Led as
    // well.
    EXPECT_EQ(shown(), "Fence Always Lamp Moon Togglers ");
    led->SetStatus(true);
    EXPECT_EQ(shown(), "Gate Always Lamp Moon Togglers ");
    fed->SetStatus(false);
    // Led is still on here: losing one of two references brings Fence back.
    EXPECT_EQ(shown(), "Fence Always Moth Moon Togglers ");
}

TEST_F(ReferencesTest, WhatIsTakenAwayByAnAnimationComesBackWithIt)
{
    SceneObject& made = Make(R"({"name": "Brambles", "components": {"TestLook": {},
        "InteractionRequirementReferenceToggler": {"interactionRequirementReferences": ["Fed"], "anim": "Brambles",
            "animName": "withered", "animStateIfInteractionRequirementComplete": true}}})");
    const std::string& look = made.Get<TestLook>()->shown;
    BeginLevel(made);
    // The look is set once at the beginning, to match a condition that isn't met.
    EXPECT_EQ(look, "withered off;");
    fed->SetStatus(true);
    fed->SetStatus(true);
    // The repeated SetStatus(true) must not start the animation again.
    EXPECT_EQ(look, "withered off;withered on;");
    Play(0.5f);
    // Taken back half a second into withering. The two seconds that follow are longer than
    // withering takes, so an object that is still active shows that the pending removal was
    // dropped.
    fed->SetStatus(false);
    Play(2);
    EXPECT_TRUE(made.activeSelf()) << "it grew again in time";
    fed->SetStatus(true);
    // The object goes between 0.9 and 1.1 seconds after the condition is met, so the animation can
    // be seen first.
    Play(0.9f);
    EXPECT_TRUE(made.activeSelf());
    Play(0.2f);
    EXPECT_FALSE(made.activeSelf());
    fed->SetStatus(false);
    // Coming back needs no time: it is active before anything is played.
    EXPECT_TRUE(made.activeSelf());
}

TEST_F(ReferencesTest, WhatAnAnimationTookAwayIsStillGoneInASavedGame)
{
    // Set before the scene exists, as it would be after loading a game. The object must then be
    // gone at once, without the delay of an animation.
    fed->SetStatus(true);
    SceneObject& made = Make(R"({"name": "Brambles", "components": {"TestLook": {},
        "InteractionRequirementReferenceToggler": {"interactionRequirementReferences": ["Fed"], "anim": "Brambles",
            "animName": "withered", "animStateIfInteractionRequirementComplete": true}}})");
    BeginLevel(made);
    EXPECT_FALSE(made.activeSelf());
    EXPECT_EQ(made.Get<TestLook>()->shown, "") << "it doesn't wither again";
    fed->SetStatus(false);
    EXPECT_TRUE(made.activeSelf());
    // The look is first told something when the object returns, and it is told the state that fits
    // a condition no longer met.
    EXPECT_EQ(made.Get<TestLook>()->shown, "withered off;");
}
