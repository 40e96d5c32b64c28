/*
 * Checks the life of scene objects: when hooks run, what copying and reparenting keep, and what
 * happens when hooks destroy or create objects midway. Test components append lines to one shared
 * list, and the tests compare that list with the expected order. Adding a component to an active
 * object creates and enables it at once, while start and update wait for Frames(). Destroy takes
 * effect during a frame, DestroyNow within the call.
 */
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

#include <functional>

#include <gmock/gmock.h>

using testing::ElementsAre;

// Shared by every test here, so the fixture's constructor empties it. Tests that set up Tellers on
// active objects clear it again, because those have already told of create and enable.
static std::vector<std::string> told;

struct IListener {
    virtual ~IListener() = default;
};

struct Teller : Component, IListener {
    void Tell(const char* hook) { told.push_back(name() + " " + hook); }
    void OnCreate() override { Tell("create"); }
    void OnEnable() override { Tell("enable"); }
    void OnStart() override { Tell("start"); }
    void OnUpdate() override { Tell("update"); }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }
};

// Switches its own object off from inside OnEnable, while the object is still being enabled.
struct Shy : Component {
    void OnEnable() override { object().SetActive(false); }
    void OnDisable() override { told.push_back("shy disable"); }
};

struct Linked : Component {
    Ref<IListener> listener;
    std::vector<Ref<SceneObject>> friends;
    Ref<Linked> elsewhere;
    int number = 1;
};

COMPONENT(Linked)
    .field("listener", &Linked::listener)
    .field("friends", &Linked::friends)
    .field("elsewhere", &Linked::elsewhere)
    .field("number", &Linked::number);

class SceneObjectTest : public World {
protected:
    SceneObjectTest() { told.clear(); }
};

TEST_F(SceneObjectTest, HooksComeInOrderAndOnlyWhenActive)
{
    SceneObject& parent = SceneObject::Create("P");
    parent.SetActive(false);
    SceneObject::Create("C", &parent).Add<Teller>();
    Frames();
    EXPECT_TRUE(told.empty());

    parent.SetActive(true);
    Frames();
    EXPECT_THAT(told, ElementsAre("C create", "C enable", "C start", "C update"));
    told.clear();

    // A Ref turns false once its object is gone, without keeping it alive. Destroy only marks the
    // object and its children, so the Ref still holds here, and the child gets one more update
    // before disable and destroy.
    Ref<SceneObject> ref = &parent;
    Destroy(&parent);
    EXPECT_TRUE(parent.children()[0]->destroyRequested());
    EXPECT_TRUE(ref);
    Frames();
    EXPECT_THAT(told, ElementsAre("C update", "C disable", "C destroy"));
    EXPECT_FALSE(ref);
}

TEST_F(SceneObjectTest, DeactivatingInsideEnableDisablesAtOnce)
{
    SceneObject& object = SceneObject::Create("O");
    object.Add<Shy>();
    object.Add<Teller>();
    // Shy is disabled during its own Add. The Teller then joins an inactive object and tells
    // nothing.
    EXPECT_THAT(told, ElementsAre("shy disable"));
}

TEST_F(SceneObjectTest, CopiesPointIntoThemselvesAndCanBeSetUpBeforeTheyWake)
{
    SceneObject& original = SceneObject::Create("Tree");
    SceneObject& leaf = SceneObject::Create("Leaf", &original);
    leaf.Add<Teller>();
    Linked& outside = SceneObject::Create("Outside").Add<Linked>();
    Linked& linked = original.Add<Linked>();
    // The listener and the first friend lie inside the copied tree and must lead to their
    // counterparts in the copy. The second friend and `elsewhere` lie outside it and must stay as
    // they are.
    linked.listener = leaf.Get<Teller>();
    linked.friends = {&leaf, &outside.object()};
    linked.elsewhere = &outside;
    linked.number = 5;
    told.clear();

    SceneObject& copy = original.CopyAsleep();
    // Renaming before Awaken shows that no hook has run yet: the first line told already carries
    // the new name.
    copy.Find("Leaf")->SetName("Petal");
    EXPECT_TRUE(told.empty());
    copy.Awaken();
    // No frame has passed, so there is no start or update yet.
    EXPECT_THAT(told, ElementsAre("Petal create", "Petal enable"));
    EXPECT_EQ(copy.name(), "Tree(Clone)");
    EXPECT_EQ(copy.scene(), original.scene());

    Linked& copied = *copy.Get<Linked>();
    EXPECT_EQ(copied.listener.get(), copy.Find("Petal")->Get<IListener>());
    EXPECT_EQ(copied.friends[0].get(), copy.Find("Petal"));
    EXPECT_EQ(copied.friends[1].get(), &outside.object());
    EXPECT_EQ(copied.elsewhere.get(), &outside);
    EXPECT_EQ(copied.number, 5);
}

TEST_F(SceneObjectTest, ReparentingKeepsTheWorldPoseOrTheLocalOne)
{
    SceneObject& parent = SceneObject::Create("P");
    parent.transform().SetPose({10, 0, 0}, Math::Euler({0, 90, 0}));
    SceneObject& child = SceneObject::Create("C");
    child.transform().SetPosition({0, 0, 5});
    child.SetParent(&parent);
    EXPECT_TRUE(Math::Same(child.transform().position(), {0, 0, 5}));
    child.transform().SetLocalPosition({0, 0, 1});
    // The parent's turn of 90 degrees takes local z to world x, so the child stands at 10 + 1 =
    // 11.
    EXPECT_LT(glm::distance(child.transform().position(), Vector3(11, 0, 0)), 1e-5f); // clockwise from above
    parent.transform().SetPosition({0, 0, 0});
    EXPECT_LT(glm::distance(child.transform().position(), Vector3(1, 0, 0)), 1e-5f);
    // With false the local pose is kept. Without a parent, local (0, 0, 1) becomes the world
    // position.
    child.SetParent(nullptr, false);
    EXPECT_TRUE(Math::Same(child.transform().position(), {0, 0, 1}));
}

TEST_F(SceneObjectTest, DestroyingNowLetsTheCallInProgressFinish)
{
    struct Suicidal : Component {
        void OnUpdate() override
        {
            Ref<Suicidal> self = this;
            DestroyNow(&object());
            // The Ref is already empty here, yet name() must still work: the component's memory
            // has to outlast the hook that is running.
            told.push_back(self ? "there" : "gone");
            told.push_back(name());
        }
    };
    SceneObject::Create("S").Add<Suicidal>();
    SceneObject::Create("T").Add<Teller>();
    told.clear();
    Frames(2);
    // T starts before S updates, since starts come ahead of updates in a frame. S is gone after
    // the first frame, so the second adds only T's update.
    EXPECT_THAT(told, ElementsAre("T start", "gone", "S", "T update", "T update"));
}

TEST_F(SceneObjectTest, AnErrorInOneHookLeavesTheOthers)
{
    struct Failing : Component {
        void OnUpdate() override { throw std::runtime_error("broken string"); }
    };
    // The failing object is created first, so its exception comes before T's update and would
    // swallow it if it ended the loop.
    SceneObject::Create("F").Add<Failing>();
    SceneObject::Create("T").Add<Teller>();
    Log::Capture log;
    told.clear();
    Frames();
    EXPECT_TRUE(log.Has("F: ")) << log.text;
    EXPECT_TRUE(log.Has("broken string"));
    EXPECT_THAT(told, ElementsAre("T start", "T update"));
}

/// Does something to the world in one of its hooks.
struct Meddler : Component {
    std::function<void()> onCreate = [] {}, onUpdate = [] {}, onDestroy = [] {};
    void OnCreate() override { onCreate(); }
    void OnUpdate() override { onUpdate(); }
    void OnDestroy() override { onDestroy(); }
};

TEST_F(SceneObjectTest, HooksMayDestroyWhatIsBeingWokenOrDestroyed)
{
    // Asleep, so that onCreate can be set before it runs.
    SceneObject& object = SceneObject::CreateAsleep("O");
    Meddler& meddler = object.Add<Meddler>();
    Linked& victim = object.Add<Linked>();
    object.Add<Teller>();
    // Removes two components, the running one among them, while the object's components are being
    // woken. The Teller behind them must still get its turn.
    meddler.onCreate = [&] {
        DestroyNow(&victim);
        DestroyNow(&meddler);
    };
    object.Awaken();
    EXPECT_THAT(told, ElementsAre("O create", "O enable")); // nobody is passed over
    told.clear();

    SceneObject& child = SceneObject::Create("C", &object);
    Meddler& inner = child.Add<Meddler>();
    // Destroying `inner` runs this hook, which destroys the whole tree above it, `inner` included.
    // The Teller on O must still hear disable and destroy just once.
    inner.onDestroy = [&] {
        inner.SetEnabled(false);
        inner.SetEnabled(true);
        DestroyNow(&object);
        child.SetParent(nullptr); // it is gone, and stays so
    };
    DestroyNow(&inner);
    EXPECT_THAT(told, ElementsAre("O disable", "O destroy"));
    EXPECT_TRUE(Scenes::active().roots().empty());
    // No expectation follows in this test: it is enough that creating below a destroyed parent and
    // running two frames goes through.
    SceneObject::Create("Late", &child).Add<Teller>();
    Frames(2);
}

TEST_F(SceneObjectTest, EverythingStartsBeforeItsFirstStep)
{
    // The expectations sit in the hooks, so each Strict checks itself, whether it was made in an
    // update or in a routine.
    struct Strict : Component {
        bool hasStarted = false;
        void OnStart() override { hasStarted = true; }
        void OnUpdate() override { EXPECT_TRUE(hasStarted); }
        void OnPhysicsStep() override { EXPECT_TRUE(hasStarted); }
        void OnLateUpdate() override { EXPECT_TRUE(hasStarted); }
    };
    Meddler& meddler = SceneObject::Create("M").Add<Meddler>();
    meddler.onUpdate = [] { SceneObject::Create("S").Add<Strict>(); };
    // The lambda must not capture anything: it dies with this statement, while the routine goes on
    // in a later frame.
    meddler.Start([]() -> Routine {
        co_await NextFrame{};
        SceneObject::Create("S").Add<Strict>();
    }());
    Frames(2);
}

TEST_F(SceneObjectTest, AnObjectCanBeCopiedIntoItself)
{
    SceneObject& box = SceneObject::Create("Box");
    SceneObject& lid = SceneObject::Create("Lid", &box);
    // The target lies inside the source. The copy must hold the tree as it was before the copy was
    // attached, or it would contain itself.
    Clone(box, &lid);
    EXPECT_TRUE(box.Find("Lid/Box(Clone)/Lid"));
    EXPECT_FALSE(box.Find("Lid/Box(Clone)/Lid/Box(Clone)"));
}

TEST_F(SceneObjectTest, NothingComesToLifeWhileTheProgramEnds)
{
    Meddler& meddler = SceneObject::Create("M").Add<Meddler>();
    SceneObject& original = SceneObject::Create("T");
    // Switched off before the Teller is added, so the original never tells anything, and its clone
    // would first wake at SetActive(true).
    original.SetActive(false);
    original.Add<Teller>();
    meddler.onDestroy = [&] {
        SceneObject::Create("N").Add<Teller>();
        Clone(original).SetActive(true);
    };
    Scenes::Quit();
    EXPECT_THAT(told, ElementsAre());
}

TEST_F(SceneObjectTest, NumbersThatAFieldCannotHoldAreReported)
{
    uint8_t small = 7;
    // Below the range, just above it, a fraction, far too large, and text instead of a number.
    // Each must leave the old 7 in place.
    for (const Json& wrong : {Json(-1), Json(256), Json(1.5), Json(1e30), Json("8")}) {
        // A fresh capture for each value, so that an earlier message can't satisfy the check.
        Log::Capture log;
        Value::Kind<uint8_t>::Read(wrong, small, Value::LoggingReader());
        EXPECT_TRUE(log.Has("needs a")) << wrong.ToText();
        EXPECT_EQ(small, 7);
    }
    Value::Kind<uint8_t>::Read(255, small, Value::LoggingReader());
    EXPECT_EQ(small, 255);
}
