/*
 * Sails a raft between two banks and checks that the hero can walk on and off it, be carried and
 * find paths over it. The fixture puts him on the near bank and counts changes of his jumping
 * state. Tests combine WalkTo(), which drives him by input and checks every frame, with Sail(),
 * which shifts the raft a little per frame. The count runs through the whole test, so a jump while
 * sailing fails the next WalkTo().
 */
#include "player/HeroWorld.h"

#include "engine/Authored.h"
#include "movement/navigation/MovingPlatform.h"

/// Two banks with water between them, and a raft that reaches either with its gangplanks.
class FerryTest : public HeroWorld {
protected:
    FerryTest()
    {
        AddFloor({0, 0, -10}, 20, 20).Bake(); // ends at z = 0
        AddFloor({0, 0, 30}, 20, 20).Bake();  // begins at z = 20
        raft = &Make(R"({"name": "Ferry", "position": [0, -0.1, 2.8], "template": "templates/valley/Raft"})");
        Begin({0, 0, -4});
        mover->onIsJumpingChanged().Add(nullptr, [&](bool) { ++jumps; });
    }

    void Sail(float toZ)
    {
        // The direction is chosen once, so the way must be a whole number of 0.05 steps, give or
        // take 0.01, or the loop would step over toZ and run on. From 2.8 to 17.2 it is 288 steps.
        float step = toZ > raft->transform().position().z ? 0.05f : -0.05f;
        while (std::abs(raft->transform().position().z - toZ) > 0.01f) {
            raft->transform().SetPosition(raft->transform().position() + Vector3(0, 0, step));
            Frames();
        }
        Frames(2);
    }

    /// The hero pushes on until he is there or stands still; he never jumps or leaves the ground.
    void WalkTo(float z)
    {
        float direction = z > mover->position().z ? 1 : -1;
        Push({0, direction});
        for (int i = 0; i < 300 && (z - mover->position().z) * direction > 0; ++i) {
            Vector3 before = mover->position();
            Frames();
            // A failed ASSERT leaves only WalkTo(), not the test that called it.
            ASSERT_LT(OffGround(), 0.01f) << before.z;
            ASSERT_LT(glm::distance(before, mover->position()), 0.3f) << before.z;
        }
        Push({0, 0});
        Frames(2);
        EXPECT_EQ(jumps, 0);
        // Positive once he is past the goal, so he may end at most 0.01 short of it.
        EXPECT_GT((z - mover->position().z) * -direction, -0.01f) << "got only to " << mover->position().z;
    }

    SceneObject* raft = nullptr;
    int jumps = 0;
};

TEST_F(FerryTest, CarriesWhoWalksOnAndOff)
{
    WalkTo(2.8f);
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
    // Now the raft is 2.8 from the far bank, as it was from the near one.
    Sail(17.2f);
    EXPECT_NEAR(mover->position().z, 17.2f, 0.3f);
    WalkTo(24);
    EXPECT_FALSE(mover->currentPlatform());
    WalkTo(17);
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
}

TEST_F(FerryTest, PathsLeadAcrossWhileItTouchesTheBank)
{
    float length;
    EXPECT_TRUE(mover->HasPathTo({0, -0.1f, 3}, length));
    mover->SetTarget({0.5f, -0.1f, 3});
    Play(4);
    EXPECT_NEAR(mover->position().z, 3, 0.15f);
    EXPECT_FALSE(mover->HasPathTo({0, 0, 25}, length));
    EXPECT_TRUE(mover->HasPathTo({0, 0, -4}, length));
    Sail(10);
    EXPECT_FALSE(mover->HasPathTo({0, 0, -4}, length)) << "over open water";
}

TEST_F(FerryTest, MayLieAskewAndAStepHigherOrLowerThanTheBank)
{
    for (float height : {-0.25f, 0.2f}) {
        raft->transform().SetPose({0, height, 2.6f}, Math::Euler({0, 12, 0}));
        Frames(3);
        WalkTo(2.6f);
        WalkTo(-2);
    }
}

TEST_F(FerryTest, HisPlankIsFoundFromBesideIt)
{
    for (const char* part : {"Front", "Back"}) // it lies a step higher than the deck
        raft->Find(part)->transform().SetLocalPosition(raft->Find(part)->transform().localPosition() +
                                                       Vector3(0, 0.2f, 0));
    raft->transform().SetPosition({0, -0.25f, 2.6f});
    Frames(3);
    // WalkTo() pushes along z only, so any shift from x = 0.8 towards the plank has to come from
    // the mover.
    hero->Teleport({0.8f, -0.25f, 2.6f});
    Frames(3);
    WalkTo(-2);
}

TEST_F(FerryTest, WhoStandsOnThePlankGoesAlong)
{
    // The bank ends at z = 0, so at 0.2 he has just left it.
    WalkTo(0.2f);
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
    Sail(17.2f);
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
    WalkTo(24);
}
