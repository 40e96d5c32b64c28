/*
 * Moves colliders in and out of trigger volumes and checks who is told, how often and in which
 * order. The volume and the visitor each carry a Doorman, which writes what it hears into the
 * static list told. Told() runs a frame and empties that list, so each expectation covers just
 * what happened since the one before. The two start apart, and each test brings them together in
 * its own way.
 */
#include "Make.h"
#include "engine/object/Scene.h"

#include <functional>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

static std::vector<std::string> told;

// Lines read from the listener's side: "Volume in Visitor" is the volume hearing that the visitor
// came in.
struct Doorman : Component {
    void OnTriggerEnter(Collider& other) override { told.push_back(name() + " in " + other.name()); }
    void OnTriggerExit(Collider& other) override { told.push_back(name() + " out " + other.name()); }
};

class TriggerTest : public World {
protected:
    TriggerTest()
    {
        volume.SetSize(Vector3(4));
        volume.SetTrigger(true);
        volume.object().Add<Doorman>();
        visitor.object().Add<Doorman>();
    }

    static std::vector<std::string> Told()
    {
        Frames();
        // Leaves the list empty for the next call. Tests that call std::exchange themselves,
        // without a frame, check what is told during the change itself.
        return std::exchange(told, {});
    }

    BoxCollider& volume = Make("Volume", Math::zero);
    SphereCollider& visitor = Make<SphereCollider>("Visitor", {10, 0, 0});
};

TEST_F(TriggerTest, BothSidesAreToldOncePerCollider)
{
    EXPECT_THAT(Told(), IsEmpty());
    BoxCollider& second = visitor.object().Add<BoxCollider>();
    // With the visitor at x = 2 its ball covers 1.5 to 2.5 and overlaps the volume, which ends at
    // 2. This box is then centred at 3 and begins at 2.5, so it enters later and brings a second
    // pair of calls.
    second.SetCenter({1, 0, 0});

    visitor.transform().SetPosition({2, 0, 0}); // the second is still outside
    EXPECT_THAT(Told(), ElementsAre("Volume in Visitor", "Visitor in Volume"));
    EXPECT_THAT(Told(), IsEmpty());
    visitor.transform().SetPosition(Math::zero);
    EXPECT_THAT(Told(), ElementsAre("Volume in Visitor", "Visitor in Volume"));
    visitor.transform().SetPosition({-10, 0, 0});
    EXPECT_THAT(Told(), ElementsAre("Volume out Visitor", "Visitor out Volume", "Volume out Visitor",
                                    "Visitor out Volume"));
}

TEST_F(TriggerTest, WhoIsSwitchedOffHasLeftAndComesAnew)
{
    visitor.transform().SetPosition(Math::zero);
    Told();
    const char *visitorIsOut = "Volume out Visitor", *volumeIsOut = "Visitor out Volume";
    struct Case {
        const char* name;
        std::function<void(bool)> set;
        const char* told; // to the other
    };
    for (const Case& each :
         {Case{"visitor", [&](bool on) { visitor.SetEnabled(on); }, visitorIsOut},
          Case{"visitor's object", [&](bool on) { visitor.object().SetActive(on); }, visitorIsOut},
          Case{"volume", [&](bool on) { volume.SetEnabled(on); }, volumeIsOut},
          Case{"volume's object", [&](bool on) { volume.object().SetActive(on); }, volumeIsOut}}) {
        SCOPED_TRACE(each.name);
        each.set(false);
        // No frame has run yet, so the exit has to come from within the switching call. The side
        // that was switched off hears nothing.
        EXPECT_THAT(std::exchange(told, {}), ElementsAre(each.told)) << "at once";
        EXPECT_THAT(Told(), IsEmpty());
        each.set(true);
        EXPECT_THAT(Told(), ElementsAre("Volume in Visitor", "Visitor in Volume"));
        // At the end of the frame the overlap is the same as before, yet the exit and the new
        // entry must both be told.
        each.set(false); // within one frame
        each.set(true);
        EXPECT_THAT(Told(), ElementsAre(each.told, "Volume in Visitor", "Visitor in Volume"));
    }
    Destroy(&visitor.object());
    EXPECT_THAT(Told(), ElementsAre(visitorIsOut));
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(TriggerTest, WhoGoesTogetherHearsNothingOfIt)
{
    // Both sides hang under one parent and go with a single call, so neither is left to be told
    // about the other.
    SceneObject& room = SceneObject::Create("Room");
    volume.object().SetParent(&room);
    visitor.object().SetParent(&room);
    visitor.transform().SetPosition(Math::zero);
    Told();
    room.SetActive(false);
    EXPECT_THAT(Told(), IsEmpty());
    room.SetActive(true);
    Told();
    // Now they no longer share a parent, and it is the unloading of the scene that takes both.
    visitor.object().SetParent(nullptr);
    Scenes::Unload(&Scenes::active());
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(TriggerTest, VolumesMayMoveAndGrowAndMeetEachOther)
{
    // The volume now covers x from 6 to 10 and reaches the visitor, whose ball begins at 9.5. Here
    // it is the trigger that moves while the other stands still.
    volume.transform().SetPosition({8, 0, 0});
    EXPECT_THAT(Told(), ElementsAre("Volume in Visitor", "Visitor in Volume"));
    volume.transform().SetPosition(Math::zero);
    EXPECT_THAT(Told(), ElementsAre("Volume out Visitor", "Visitor out Volume"));
    visitor.SetTrigger(true);
    EXPECT_THAT(Told(), IsEmpty());
    // A radius of 9 around x = 10 reaches down to 1, past the volume's face at 2. Both are
    // triggers now, and which side hears first is left open.
    visitor.SetRadius(9);
    EXPECT_THAT(Told(), UnorderedElementsAre("Volume in Visitor", "Visitor in Volume"));
}

TEST_F(TriggerTest, ABodyHearsForItsCollidersButNotOfThem)
{
    SceneObject& hero = SceneObject::Create("Hero");
    hero.Add<RigidBody>().SetKinematic(true);
    hero.Add<Doorman>();
    Make("Foot", Math::zero, &hero);
    Make("Ear", Math::zero, &hero).SetTrigger(true);
    // Moved away before the first frame, since at the origin the foot and the ear would be inside
    // the volume.
    hero.transform().SetPosition({0, 0, 20});
    EXPECT_THAT(Told(), IsEmpty());
    hero.transform().SetPosition({10, 0, 0});
    // The Doorman sits beside the body on Hero and hears for the ear below it, while the visitor
    // is told of the ear itself. The foot is solid, like the visitor, and causes no trigger call.
    // Nor do foot and ear tell of each other, though they overlap.
    EXPECT_THAT(Told(), ElementsAre("Hero in Visitor", "Visitor in Ear"));
}

struct Trap : Component {
    void OnTriggerEnter(Collider& other) override { DestroyNow(&other.object()); }
};

TEST_F(TriggerTest, WhatIsToldMayDestroy)
{
    volume.object().Add<Trap>();
    visitor.transform().SetPosition(Math::zero);
    // The volume's Doorman was added before the Trap and hears of the entry first. The Trap then
    // destroys the visitor in the middle of the telling, so the exit follows at once and the
    // visitor's own entry is never told.
    EXPECT_THAT(Told(), ElementsAre("Volume in Visitor", "Volume out Visitor"));
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(TriggerTest, ABoxThatTumblesInsideNeverSeemsToLeave)
{
    // However it is turned, a box of size 1 reaches at least 0.5 from its centre, here to x = 1.7,
    // and so past the volume's face at 2. The loop keeps y within 1.2 and z within 1.5, so the two
    // overlap in each of its poses.
    BoxCollider& crate = Make("Crate", {2.2f, 0, 0});
    EXPECT_THAT(Told(), ElementsAre("Volume in Crate"));
    for (int i = 0; i < 2000; ++i) {
        crate.transform().SetPosition({2.2f, float(i % 7) * 0.2f, float(i % 31) * 0.05f});
        crate.transform().SetEuler({float(i * 7), float(i * 13), 0});
        ASSERT_THAT(Told(), IsEmpty()) << i;
    }
}
