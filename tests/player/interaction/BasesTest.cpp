#include "player/HeroWorld.h"

#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "interactables/SomeHands.h"
#include "player/interaction/InteractionVisualizerBase.h"
#include "player/interaction/SimpleGrabableBase.h"
#include "player/interaction/SimpleInteractableBase.h"

struct TestGlow : Component, IHighlight {
    int changes = 0;
    bool isOn = false;

    void SetHighlight(bool active) override
    {
        isOn = active;
        ++changes;
    }
};
COMPONENT(TestGlow);

struct TestCondition : Component, IInteractionRequirement {
    bool isMet = false;
    bool isSatisfied() const override { return isMet; }
};
COMPONENT(TestCondition);

struct TestDialogueCondition : DialogueRequirement {
    static inline bool isMet = false;
    bool isSatisfied() const override { return isMet; }
};
RECORD(TestDialogueCondition).base<DialogueRequirement>().called("Test");

struct TestBell : SimpleInteractableBase {
    void OnInteract(IInteractor&) override {}
};
COMPONENT(TestBell).base<SimpleInteractableBase>();

struct TestRail : SimpleGrabableBase {
    std::optional<Vector3> end;

    std::optional<Vector3> releasePosition() const override { return end; }
    Vector3 GetNewPosition(Vector3, Vector2, float, float&, Vector3&) override { return {2, 3, 0}; }

protected:
    std::string animationBool() const override { return "isHolding"; }
};
COMPONENT(TestRail).base<SimpleGrabableBase>();

class BasesTest : public HeroWorld {
protected:
    BasesTest()
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
        hand = &hero->object().Add<SomeHands>();
    }

    SomeHands* hand = nullptr;
};

TEST_F(BasesTest, ThingsCanBeUsedOnceAllThatTheyRequireHolds)
{
    SceneObject& bell = Make(R"({"name": "Bell", "components": {"TestCondition": {}, "TestBell": {
        "requirements": ["", "Bell"], "otherRequirements": [null, {"type": "Test"}]}}})");
    for (bool first : {false, true})
        for (bool second : {false, true}) {
            bell.Get<TestCondition>()->isMet = first;
            TestDialogueCondition::isMet = second;
            EXPECT_EQ(bell.Get<TestBell>()->CanInteract(*hand), first && second);
        }
}

TEST_F(BasesTest, TheHighlightGoesFromOneTargetToTheNext)
{
    auto make = [](const char* name) -> SceneObject& {
        return Make(("{\"name\": \"" + std::string(name) + R"(", "components": {"TestBell": {}}, "children": [
            {"name": "On", "components": {"TestGlow": {}}},
            {"name": "Off", "active": false, "components": {"TestGlow": {}}}]})")
                        .c_str());
    };
    SceneObject &a = make("A"), &b = make("B");
    TestGlow &glowA = *a.GetInChildren<TestGlow>(), &glowB = *b.GetInChildren<TestGlow>();
    InteractHighlightActivator label;
    label.SetTarget(nullptr, a.Get<TestBell>());
    label.SetTarget(a.Get<TestBell>(), a.Get<TestBell>());
    EXPECT_EQ(glowA.changes, 1);
    label.SetTarget(a.Get<TestBell>(), b.Get<TestBell>());
    EXPECT_FALSE(glowA.isOn);
    EXPECT_TRUE(glowB.isOn);
    DestroyNow(&glowB);
    label.SetTarget(b.Get<TestBell>(), nullptr);
    EXPECT_EQ(a.Find("Off")->Get<TestGlow>()->changes, 0);
}

TEST_F(BasesTest, WhoHoldsOnIsPutDownOnlyWhereHeCanStand)
{
    TestRail& rail = *Make(R"({"name": "Rail", "components": {"TestRail": {}}})").Get<TestRail>();
    rail.OnGrab(*hand);
    Frames(3);
    EXPECT_NEAR(mover->position().y, 3, 0.01f);
    rail.end = Vector3(0, 10, 0); // in the air
    EXPECT_FALSE(rail.OnRelease(*hand, false));
    EXPECT_TRUE(mover->hasPositionOverrider());
    rail.end = Vector3(5, 0, 0);
    EXPECT_TRUE(rail.OnRelease(*hand, false));
    EXPECT_LT(glm::distance(mover->position(), {5, 0, 0}), 0.1f);
    rail.OnGrab(*hand);
    rail.end = Vector3(0, 10, 0);
    EXPECT_TRUE(rail.OnRelease(*hand, true));
    EXPECT_FALSE(mover->hasPositionOverrider());

    rail.OnGrab(*hand);
    rail.object().SetActive(false); // it goes while he holds it
    EXPECT_FALSE(mover->hasPositionOverrider());
}
