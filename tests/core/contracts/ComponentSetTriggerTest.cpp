/*
 * Puts a sheep with several colliders into a pen and checks that the trigger counts the component,
 * not its colliders. The fixture builds both objects around the origin, a test gives the sheep its
 * colliders, and frames must pass before the pen notices a move. The hooks of Pen count arrivals
 * and departures, which shows repeated calls that count() alone would hide.
 */
#include "core/contracts/ComponentSetTrigger.h"
#include "engine/World.h"
#include "engine/physics/RigidBody.h"

struct Sheep : Component {};

struct Pen : ComponentSetTrigger<Sheep> {
    // Returned by checkRigidbody(), so a test sets it before the first frames pass.
    bool looksOnBodies = false;
    int came = 0, left = 0;

    bool checkRigidbody() const override { return looksOnBodies; }
    void OnAddInternal(Sheep&, Collider&) override { ++came; }
    void OnRemoveInternal(Sheep&, Collider*) override { ++left; }
};

class ComponentSetTriggerTest : public World {
protected:
    ComponentSetTriggerTest()
    {
        auto& volume = pen.object().Add<BoxCollider>();
        volume.SetTrigger(true);
        // The pen reaches from -2 to 2 on each axis, which the positions in the tests rely on.
        volume.SetSize({4, 4, 4});
    }

    static BoxCollider& AddBody(SceneObject& to, Vector3 center = {0, 0, 0})
    {
        auto& collider = to.Add<BoxCollider>();
        collider.SetCenter(center);
        return collider;
    }

    // Members are set up before the constructor's body runs, so the body can already use the pen.
    Pen& pen = SceneObject::Create("Pen").Add<Pen>();
    SceneObject& sheep = SceneObject::Create("Sheep");
};

TEST_F(ComponentSetTriggerTest, AComponentLeavesWithTheLastOfItsColliders)
{
    sheep.Add<Sheep>();
    AddBody(sheep);
    AddBody(sheep, {2, 0, 0});
    Frames(2);
    EXPECT_EQ(pen.count(), 1);
    // The colliders are now centred at -3 and -1: the first is out, the second still in, so the
    // sheep stays. At -9 and -7 both are out.
    sheep.transform().SetPosition({-3, 0, 0});
    Frames(2);
    EXPECT_EQ(pen.left, 0);
    sheep.transform().SetPosition({-9, 0, 0});
    Frames(2);
    EXPECT_EQ(pen.count(), 0);
    EXPECT_EQ(pen.came, 1);
    EXPECT_EQ(pen.left, 1);
}

TEST_F(ComponentSetTriggerTest, WhoIsSwitchedOffOrDestroyedInsideIsGone)
{
    sheep.Add<Sheep>();
    AddBody(sheep);
    AddBody(sheep);
    Frames(2);
    sheep.SetActive(false);
    // No frame has passed, and two colliders make one departure.
    EXPECT_EQ(pen.count(), 0);
    EXPECT_EQ(pen.left, 1);
    sheep.SetActive(true);
    Frames(2);
    EXPECT_EQ(pen.first(), sheep.Get<Sheep>());
    DestroyNow(&sheep);
    EXPECT_EQ(pen.count(), 0);
    EXPECT_FALSE(pen.first());
}

TEST_F(ComponentSetTriggerTest, BodiesCountDownOnlyWhatTheyCountedUp)
{
    pen.looksOnBodies = true;
    sheep.Add<Sheep>();
    // Kinematic, so that gravity doesn't move the sheep between the checks.
    sheep.Add<RigidBody>().SetKinematic(true);
    AddBody(SceneObject::Create("Head", &sheep));
    AddBody(SceneObject::Create("Tail", &sheep), {2, 0, 0});
    Frames(2);
    EXPECT_EQ(pen.count(), 1);
    sheep.transform().SetPosition({-3, 0, 0}); // the head is out
    Frames(2);
    EXPECT_EQ(pen.count(), 1);
    // Switching the pen off lets go of the sheep once, though one of its colliders had left
    // before.
    pen.SetEnabled(false);
    EXPECT_EQ(pen.left, 1);
}

TEST_F(ComponentSetTriggerTest, AVolumeIgnoresItsBearer)
{
    sheep.Add<Sheep>();
    AddBody(sheep);
    // The pen now hangs below the sheep, whose own collider overlaps it and must not count.
    pen.object().SetParent(&sheep);
    Frames(2);
    EXPECT_EQ(pen.count(), 0);
}
