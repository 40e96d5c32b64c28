/*
 * Drops, pushes, freezes and destroys rigid bodies over a wide floor and checks where they end up.
 * The fixture lays the floor, Ball() adds a sphere with a body, and Play() or Frames() lets the
 * world run until the next look at it. Collision callbacks write lines into the static list told,
 * which the first test compares in order. Expected heights follow from a ball radius of 0.5 and a
 * gravity of 9.81.
 */
#include "Make.h"

#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/render/Mesh.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all fixtures of this file because the components have no other way to reach the test;
// the constructor empties it before each test.
static std::vector<std::string> told;

struct Bell : Component {
    void OnCollisionEnter(const Collision& collision) override
    {
        told.push_back(name() + " hit " + collision.collider.name());
        velocity = collision.velocity;
    }
    void OnCollisionExit(const Collision& collision) override
    {
        told.push_back(name() + " left " + collision.collider.name());
    }
    // Taken from the latest hit. For a ball that falls on the floor it points up, so it is the
    // other side's velocity as seen from this one.
    Vector3 velocity{0};
};

struct Pusher : Component {
    Vector3 force{0};
    void OnPhysicsStep() override { Get<RigidBody>()->AddForce(force); }
};

class RigidBodyTest : public World {
protected:
    RigidBodyTest()
    {
        told.clear();
        floor.SetSize({40, 1, 40}); // its top is at 0
    }

    static RigidBody& Ball(Vector3 position)
    {
        return Make<SphereCollider>("Ball", position).object().Add<RigidBody>();
    }

    BoxCollider& floor = Make("Floor", {0, -0.5f, 0});
};

TEST_F(RigidBodyTest, FallsAndLandsAndTellsIt)
{
    RigidBody& ball = Ball({0, 3, 0});
    Bell& bell = ball.object().Add<Bell>();
    Play(0.5f);
    // Half a second of falling is 9.81 * 0.25 / 2 = 1.23 units, so the ball is near 1.77 and still
    // clear of the floor.
    EXPECT_NEAR(ball.position().y, 3 - 9.81f * 0.25f / 2, 0.1f);
    EXPECT_NEAR(ball.velocity().y, -9.81f / 2, 0.1f);
    EXPECT_THAT(told, IsEmpty());
    Play(4);
    ExpectNear(ball.position(), {0, 0.5f, 0}, 0.03f);
    EXPECT_THAT(told, ElementsAre("Ball hit Floor"));
    // From 3 down to its rest at 0.5 the ball falls 2.5 units, which gives sqrt(49.05), about 7
    // units a second.
    ExpectNear(bell.velocity, {0, std::sqrt(2 * 9.81f * 2.5f), 0}, 0.3f);

    told.clear();
    ball.transform().SetPosition({5, 2, 0}); // moved by hand, it falls from there
    Play(0.1f);
    EXPECT_THAT(told, ElementsAre("Ball left Floor"));
    Play(4);
    ExpectNear(ball.position(), {5, 0.5f, 0}, 0.03f);
}

TEST_F(RigidBodyTest, WakesWhenWhatItRestsOnGoes)
{
    BoxCollider& shelf = Make("Shelf", {0, 5, 0});
    RigidBody& ball = Ball({0, 6, 0});
    // The shelf's top is at 5.5, so the ball rests at 6. The long wait gives it time to come to a
    // full rest before its support is taken away.
    Play(6);
    EXPECT_NEAR(ball.position().y, 6, 0.03f);
    shelf.transform().SetPosition({0, 5, 10});
    Play(3);
    EXPECT_NEAR(ball.position().y, 0.5f, 0.03f);
}

TEST_F(RigidBodyTest, PushedToTheRightItRollsWithFallingZ)
{
    RigidBody& ball = Ball({0, 0.5f, 0});
    ball.object().Add<Pusher>().force = {10, 0, 0};
    Play(0.3f);
    EXPECT_GT(ball.position().x, 0.2f);
    // Rolling towards +x turns the ball negatively about z, which Euler angles show as less than
    // 360. Between 270 and 350 means it turned by 10 to 90 degrees; 0.2 units of rolling at radius
    // 0.5 are already 23.
    EXPECT_GT(ball.transform().euler().z, 270); // backwards from 360
    EXPECT_LT(ball.transform().euler().z, 350);

    // The Pusher keeps adding its force, which a kinematic body has to ignore.
    ball.SetKinematic(true);
    Vector3 place = ball.position();
    Play(0.5f);
    ExpectNear(ball.position(), place);
    EXPECT_EQ(ball.velocity(), Math::zero);
}

TEST_F(RigidBodyTest, FrozenAxesAndGravityHold)
{
    RigidBody& ball = Ball({0, 3, 0});
    ball.SetGravity(false);
    ball.SetFrozen(RigidBody::Freeze::PositionX | RigidBody::Freeze::RotationY);
    // The x part and the spin about y are along frozen axes and must come to nothing; z alone
    // moves, by 1 unit in the one second.
    ball.SetVelocity({1, 0, 1});
    ball.SetAngularVelocity({0, 1, 0});
    Play(1);
    ExpectNear(ball.position(), {0, 3, 1}, 0.03f);
    ExpectNear(ball.transform().forward(), Math::forward);
}

TEST_F(RigidBodyTest, TheKinematicGoesWhereItIsToldAndPushes)
{
    RigidBody& ball = Ball({0, 0.5f, 2});
    BoxCollider& ram = Make("Ram", {0, 0.5f, 0});
    RigidBody& body = ram.object().Add<RigidBody>();
    body.SetKinematic(true);
    for (int i = 1; i <= 50; ++i) {
        body.MovePosition({0, 0.5f, 0.05f * float(i)});
        Frames();
    }
    ExpectNear(body.position(), {0, 0.5f, 2.5f});
    // The ram's front ends at 2.5 + 0.5 = 3, so a ball of radius 0.5 that was pushed and not
    // passed through is at 3.5 or beyond.
    EXPECT_GT(ball.position().z, 3.4f);
}

TEST_F(RigidBodyTest, WhoWalksIntoItSendsItOffNoFasterThanHeComes)
{
    RigidBody& ball = Ball({0, 0.5f, 2});
    auto& walker = Make<CapsuleCollider>("Walker", {0, 1, 0});
    float fastest = 0;
    for (int i = 1; i <= 100; ++i) {
        // The walker has no body of its own, so the ball can learn his speed only from how far he
        // is moved in a frame.
        walker.transform().SetPosition({0, 1, 0.08f * float(i)}); // 4 metres a second
        Frames();
        fastest = std::max(fastest, glm::length(ball.velocity()));
    }
    EXPECT_GT(fastest, 3);
    EXPECT_LT(fastest, 5);
}

TEST_F(RigidBodyTest, MadeOfSeveralCollidersItStandsOnThem)
{
    // A table whose origin is on the floor; one leg is short, so it leans.
    SceneObject& table = SceneObject::Create("Table");
    table.transform().SetPosition({0, 0.2f, 0});
    Make("Top", {0, 1, 0}, &table).SetSize({2, 0.2f, 2});
    for (Vector3 corner : {Vector3(-1, 0.5f, -1), {1, 0.5f, -1}, {-1, 0.5f, 1}, {1, 0.5f, 1}})
        Make("Leg", corner * Vector3(0.9f, 1, 0.9f), &table).SetSize({0.2f, 1, 0.2f});
    table.Add<RigidBody>().SetMass(20);
    Play(4);
    ExpectNear(table.transform().position(), Math::zero, 0.05f);
    EXPECT_GT(table.transform().up().y, 0.999f);
    EXPECT_NEAR(Physics::RayCast({{0, 5, 0}, {0, -1, 0}})->distance, 3.9f, 0.05f);

    // Child 0 is the top and 1 to 4 are the legs in the order of the loop. The last two stand at z
    // = 0.9, so the table loses one side. The higher index goes first, since removing child 3
    // would shift child 4.
    DestroyNow(table.children()[4]);
    DestroyNow(table.children()[3]);
    Play(3);
    EXPECT_LT(table.transform().up().y, 0.95f);
}

TEST_F(RigidBodyTest, BouncesByItsMaterial)
{
    PhysicsMaterial rubber;
    rubber.bounciness = 0.9f;
    RigidBody& ball = Ball({0, 3, 0});
    ball.Get<Collider>()->SetMaterial(&rubber);
    float highest = 0;
    for (int i = 0; i < 75; ++i) {
        Frames();
        // The fall takes about 0.71 seconds, or 36 frames of 0.02. Counting from frame 46 leaves
        // out the starting height of 3, which would pass the check without a bounce.
        if (i > 45)
            highest = std::max(highest, ball.position().y);
    }
    EXPECT_GT(highest, 2);
}

TEST_F(RigidBodyTest, LandsOnThinMeshesFromHighAbove)
{
    Mesh field({{{-5, 0, -5}}, {{5, 0, -5}}, {{-5, 0, 5}}, {{5, 0, 5}}}, {0, 2, 1, 1, 2, 3});
    Make<MeshCollider>("Field", {0, 5, 0}).SetMesh(&field);
    RigidBody& apple = Ball({1, 25, 1});
    // After falling 19.9 units the apple does almost 20 a second, or 0.4 in 0.02 seconds. That is
    // twice its diameter, so looking for overlaps at the end of a step could miss the flat mesh.
    apple.Get<SphereCollider>()->SetRadius(0.1f);
    Play(6);
    EXPECT_NEAR(apple.position().y, 5.1f, 0.05f);
}
