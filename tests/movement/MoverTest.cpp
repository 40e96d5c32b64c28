#include "player/HeroWorld.h"

#include "engine/assets/ObjectBuilder.h"
#include "movement/mover/MoverSavers.h"
#include "movement/navigation/MovingPlatform.h"

// A goal that records what the mover reports. `hits` adds up over frames, while `stuck` keeps just
// the latest frame count it was given, so a test may set it to 0 and watch it rise again.
struct Goal : Object, ITargetOverrider {
    Vector3 place{0};
    bool takesPartialWays = true;
    int hits = 0, stuck = 0;

    Vector3 position() const override { return place; }
    bool acceptPartialPath() const override { return takesPartialWays; }
    void OnHitTarget(CharacterMover&) override { ++hits; }
    void OnStuckOnPosition(CharacterMover&, int frames) override { stuck = frames; }
};

/// Holds a character in the air.
struct Holder : Object, IPositionOverrider {
    Vector3 place{0, 5, 0};

    Vector3 GetNewPosition(Vector3, Vector2, float, float& speed, Vector3&) override
    {
        // Speed is passed by reference, so the holder decides it as well as the place.
        speed = 0;
        return place;
    }
};

// Leaves the direction as it is, so a test that sees the character stand still sees the effect of
// the registration alone.
struct Wall : Object, IMovementBlocker {
    Vector3 GetForward(Vector3, Vector3 forward, Vector2) override { return forward; }
};

struct Mud : Component, IMovementSpeedModifier {
    float factor = 0.5f;
    bool stopsSprint = false;

    float speedModifier() const override { return factor; }
    bool blockSprint() const override { return stopsSprint; }
};

class MoverTest : public HeroWorld {
protected:
    MoverTest()
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
    }
};

TEST_F(MoverTest, SpeedIsTheProductOfAllThatCounts)
{
    Mud& mud = SceneObject::Create("Mud").Add<Mud>();
    Mud& load = SceneObject::Create("Load").Add<Mud>();
    EXPECT_THROW(mover->AddSpeedModifier(nullptr), std::invalid_argument);
    mover->AddSpeedModifier(&mud);
    mover->AddSpeedModifier(&load);
    // Both modifiers count: 4 * 0.5 * 0.5 = 1, and sprinting then multiplies by 1.6.
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 1);
    mover->SetSprinting(true);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 1.6f);

    load.stopsSprint = true;
    mover->SetSpeedModifier(2);
    EXPECT_FALSE(mover->isSprinting());
    // 4 * 2 * 0.5 * 0.5 = 2, without the 1.6 because one modifier that blocks sprinting is enough.
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 2);
    // An inactive modifier neither slows nor blocks. The sprint asked for earlier comes back
    // without a new SetSprinting().
    load.object().SetActive(false);
    mover->SetSpeedModifier(1);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4 * 0.5f * 1.6f);

    // The mover must drop a destroyed modifier by itself; what remains is the walking speed and
    // the sprint, 6.4.
    Destroy(&mud.object()); // nobody took it off
    Frames(2);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4 * 1.6f);
}

TEST_F(MoverTest, TheTopGoalIsWalkedToAndTold)
{
    Goal near, far;
    near.place = {2, 0, 0};
    far.place = {6, 0, 0};
    mover->SetTargetOverrider(&far);
    mover->SetTargetOverrider(&near);
    // Setting the same goal twice must not stack it twice: the one removal below already brings
    // `far` back.
    mover->SetTargetOverrider(&near);
    mover->SetTarget({-5, 0, 0}); // not while others have the target
    Play(1);
    EXPECT_GT(near.hits, 0);
    EXPECT_EQ(far.hits, 0);
    EXPECT_EQ(near.stuck, 0); // standing at the end of its way is no trouble
    mover->RemoveTargetOverrider(&near);
    Play(2);
    EXPECT_GT(far.hits, 0);
    EXPECT_NEAR(mover->position().x, 6, 0.1f);
    mover->SetNullTarget();

    // Behind a gap too wide to jump: it walks to the edge, or not at all.
    AddFloor({40, 0, 0}, 10, 10).Bake();
    Goal beyond;
    beyond.place = {40, 0, 0};
    beyond.takesPartialWays = false;
    mover->SetTargetOverrider(&beyond);
    // Half a second is about 25 frames, so more than 10 stuck frames means that it was told nearly
    // from the start. Without partial ways the mover doesn't set out at all and stays at x = 6.
    Play(0.5f);
    EXPECT_NEAR(mover->position().x, 6, 0.1f);
    EXPECT_GT(beyond.stuck, 10);
    beyond.takesPartialWays = true;
    Play(3);
    // The ground ends at x = 15 and the next begins at 35. Standing at the edge is not a hit,
    // since the goal itself was not reached.
    EXPECT_GT(mover->position().x, 14);
    EXPECT_EQ(beyond.hits, 0);

    beyond.place = {0, 30, 0}; // far from all ground
    beyond.stuck = 0;
    Play(0.5f);
    EXPECT_GT(beyond.stuck, 10);
}

// Position overriders stack: the latest holds the character, and when it goes the one before takes
// over. While held, the agent is off and the place to save stays the last one on the ground.
TEST_F(MoverTest, WhoeverHasThePositionGivesItBack)
{
    mover->SetTarget({3, 0, 0});
    Frames(10);
    Vector3 left = mover->position();
    Holder first;
    auto second = std::make_unique<Holder>();
    second->place = {4, 3, 4};
    mover->SetPositionOverrider(&first);
    mover->SetPositionOverrider(second.get());
    // Holds at once, with no frame in between.
    EXPECT_EQ(mover->position(), second->place);
    EXPECT_FALSE(mover->agent()->enabled());
    EXPECT_FALSE(mover->isSatisfied());
    EXPECT_EQ(mover->safeSavePosition(), left);

    // The holder dies while registered; the next frame must fall back to `first` and not touch the
    // dead one.
    second.reset(); // without a word
    Frames();
    EXPECT_EQ(mover->position(), first.place);
    mover->RemovePositionOverrider(&first, Vector3(1, 0.3f, 1));
    // The release point is put down on the ground, from y = 0.3 to 0. The target set before the
    // hold is still there and is walked to next.
    EXPECT_EQ(mover->position(), Vector3(1, 0, 1));
    EXPECT_TRUE(mover->agent()->enabled());
    Play(1.5f); // it goes on to where it was going
    EXPECT_NEAR(mover->position().x, 3, 0.1f);

    // From one hold to the next the saved place stays one on the ground.
    mover->SetPositionOverrider(&first);
    left = mover->safeSavePosition();
    // No frame runs between release and the next hold, so the mover stands at the holder's place,
    // y = 5, and that must not become the saved place.
    mover->RemovePositionOverrider(&first);
    mover->SetPositionOverrider(&first);
    EXPECT_EQ(mover->safeSavePosition(), left);
    mover->RemovePositionOverrider(&first); // in the air
    Frames(2);
    EXPECT_LT(OffGround(), 0.01f);
}

// Each SetMovementBlocker() needs its own removal, even for the same blocker, but a destroyed
// blocker stops counting by itself.
TEST_F(MoverTest, BlockersAreCounted)
{
    Wall wall;
    mover->SetTarget({8, 0, 0});
    mover->SetMovementBlocker(&wall);
    mover->SetMovementBlocker(&wall);
    mover->RemoveMovementBlocker(&wall);
    // One of two registrations is left, so he must not move at all.
    Play(0.5f);
    EXPECT_EQ(mover->position(), Vector3(0, 0, 0));
    {
        Wall forgotten;
        mover->SetMovementBlocker(&forgotten);
        mover->RemoveMovementBlocker(&wall);
        Play(0.2f);
        EXPECT_EQ(mover->position(), Vector3(0, 0, 0));
    }
    Play(1);
    EXPECT_GT(mover->position().x, 3); // still on its way
}

// ---- Jumps ----

class JumpTest : public MoverTest {
protected:
    JumpTest()
    {
        // It begins at z = 15.5 and the main floor ends at 15.
        AddFloor({0, 0.8f, 18}, 10, 5).Bake(); // half a metre behind the edge
        mover->onIsJumpingChanged().Add(nullptr, [this](bool starts) { starts ? ++started : ++ended; });
    }

    int started = 0, ended = 0;
};

TEST_F(JumpTest, WalkingAgainstAnEdgeJumpsAfterAWhile)
{
    hero->Teleport({0, 0, 14});
    Play(10); // standing there doesn't count
    Push({0, 1});
    // From z = 14 the edge is 1 away, 0.25 s at speed 4, so he has pushed against it for only
    // about 0.15 s. Had the ten idle seconds counted, he would have jumped already.
    Play(0.4f);
    EXPECT_EQ(started, 0);
    Play(1);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(ended, 1);
    EXPECT_NEAR(mover->position().y, 0.8f, 0.01f);
}

TEST_F(JumpTest, NobodyJumpsThroughAHedge)
{
    SceneObject& hedge = SceneObject::Create("Hedge");
    hedge.SetLayer(Layers::Named("Wall"));
    // Fills the gap from z = 15.0 to 15.4 and stands 2.2 high. The 1.5 s below is longer than the
    // 1.4 s in which the test above has jumped and landed.
    hedge.transform().SetPosition({0, 1.1f, 15.2f});
    hedge.Add<BoxCollider>().SetSize({10, 2.2f, 0.4f});
    hero->Teleport({0, 0, 14});
    Push({0, 1});
    Play(1.5f);
    EXPECT_EQ(started, 0);
}

TEST_F(JumpTest, TheButtonJumpsAheadOrOnTheSpot)
{
    InputFeed::Press("<Gamepad>/buttonSouth");
    Frames(2);
    EXPECT_TRUE(mover->isJumping());
    Play(1);
    EXPECT_EQ(ended, 1);
    EXPECT_NEAR(glm::length(mover->position()), 0, 0.01f);

    // Let go first, so that the next press is a change again.
    InputFeed::Release("<Gamepad>/buttonSouth");
    mover->SetTarget({8, 0, 0});
    Play(0.5f);
    InputFeed::Press("<Gamepad>/buttonSouth");
    Play(3);
    // At the second press he is near x = 2; the jump drops his target, or three more seconds would
    // bring him to 8.
    EXPECT_LT(mover->position().x, 3); // he stays where he lands
    // A fixed base for the count, however many jumps ended above.
    ended = 1;

    hero->Teleport({0, 0, 14});
    EXPECT_EQ(mover->safeSavePosition(), mover->position());
    mover->JumpTo({0, 0.8f, 16.5f});
    Frames(8);
    // In the air the place to save is the one he took off from.
    EXPECT_EQ(mover->safeSavePosition(), Vector3(0, 0, 14));
    hero->Teleport({5, 0, 5}); // in the middle of the jump
    EXPECT_FALSE(mover->isJumping());
    // Breaking off a jump by teleport reports its end once, so listeners get an end for every
    // start.
    EXPECT_EQ(ended, 2);
    Holder holder;
    mover->SetPositionOverrider(&holder);
    mover->RemovePositionOverrider(&holder, Vector3(5, 0, 5));
    // Nothing of the broken jump may move him once the hold is over.
    Play(1);
    EXPECT_EQ(mover->position(), Vector3(5, 0, 5));
}

TEST_F(JumpTest, PathsLeadOverLinksByJumping)
{
    // Both ends lie 0.4 inside their floors, whose edges are at z = 15 and 15.5.
    Navigation::AddLink({{0, 0, 14.6f}, {0, 0.8f, 15.9f}});
    mover->SetTarget({0, 0.8f, 18});
    Play(8);
    EXPECT_GT(started, 0);
    EXPECT_NEAR(mover->position().z, 18, 0.15f);
}

class RaftTest : public JumpTest {
protected:
    RaftTest()
    {
        ObjectBuilder builder("test");
        // The box reaches from y = -1 to 0, so its top is level with the main floor.
        raft = &builder.Add(Json::Parse(R"({"name": "Raft", "position": [0, 0, -18], "components": {
            "BoxCollider": {"center": [0, -0.5, 0], "size": [6, 1, 5]}, "NavigationSurface": {},
            "MovingPlatform": {"surface": "Raft", "blockPlayerMovementWhenMoving": true}}})"));
        builder.Finish();
        raft->Awaken();
        hero->Teleport({0, 0, -18});
        Frames(2);
    }

    void Drift()
    {
        // The raft moves before the frame runs, so the mover sees the shift in that same frame.
        raft->transform().SetPosition(raft->transform().position() + Vector3(0.2f, 0, -0.1f));
        Frames();
    }

    SceneObject* raft = nullptr;
};

TEST_F(RaftTest, PlatformsCarryWhoStandsOnThem)
{
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
    Push({1, 0}); // nobody walks on it while it moves
    for (int i = 0; i < 50; ++i)
        Drift();
    // 50 drifts of (0.2, 0, -0.1) make (10, 0, -5). Had the push counted, he would be about 4
    // further along x, if still on board.
    EXPECT_NEAR(mover->position().x, 10, 0.2f);
    EXPECT_NEAR(mover->position().z, -23, 0.01f);
    EXPECT_LT(OffGround(), 0.01f);
    hero->Teleport({0, 0, 0});
    Frames(2);
    EXPECT_FALSE(mover->currentPlatform());
}

TEST_F(RaftTest, AJumpKeepsTheSwingOfItsPlatform)
{
    mover->JumpTo(mover->position());
    while (mover->isJumping()) {
        Drift();
        // Measured in the raft's own space, where a jump on the spot must stay on the spot.
        Vector3 onRaft = raft->transform().ToLocal(mover->position());
        ASSERT_LT(glm::length(Vector2(onRaft.x, onRaft.z)), 0.01f);
    }
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(mover->currentPlatform(), raft->Get<MovingPlatform>());
}

TEST_F(MoverTest, SaversPutCharactersBack)
{
    SceneObject& chest = SceneObject::Create("Chest");
    chest.Add<GuidComponent>();
    auto& where = chest.Add<PositionSaver>();
    JSONSaveData data;
    chest.transform().SetPosition({1, 2, 3});
    where.Save(data);
    chest.transform().SetPosition({0, 0, 0});
    where.Load(data);
    EXPECT_EQ(chest.transform().position(), Vector3(1, 2, 3));

    // The chest has no mover, so these savers must write nothing at all rather than empty entries.
    JSONSaveData ofTheGone;
    chest.Add<CharacterMoverPositionAndRotationSaver>().Save(ofTheGone);
    chest.Add<CharacterMoverTargetSaver>().Save(ofTheGone);
    EXPECT_FALSE(ofTheGone.hasAny());

    hero->Teleport({4, 0, 4}, Math::Euler({0, 90, 0}));
    ASSERT_TRUE(SaveManager::Save());
    // Moved and turned away first, so that Load() has something to put back.
    hero->Teleport({0, 0, 0}, Math::identity);
    hero->Load();
    EXPECT_NEAR(glm::distance(mover->position(), {4, 0, 4}), 0, 1e-4f);
    EXPECT_NEAR(mover->forward().x, 1, 1e-4f);
}

TEST_F(MoverTest, WhoWasSavedWhereNoGroundIsAnyMoreBeginsAtTheStart)
{
    hero->Teleport({12, 0, 12}, Math::identity);
    Frames(5);
    ASSERT_TRUE(SaveManager::Save());
    DestroyNow(&Scenes::Get<NavigationSurface>()->object());
    // Covers -3 to 3 on both axes, so the saved (12, 0, 12) has no ground near it.
    NavigationSurface& smaller = AddFloor({0, 0, 0}, 6, 6);
    Scenes::Keep(smaller.object());
    smaller.Bake();

    Log::Capture log;
    SaveManager::LoadLevelFromSlot(0);
    Frames(5);
    // Waits for the level for at most 500 frames, so a load that hangs fails the checks below
    // instead of running on.
    for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
        Frames();
    Frames(40);
    // The character is looked up again, since loading a level may have replaced the one in
    // `mover`.
    EXPECT_LT(glm::length(Scenes::Get<PlayerCharacter>()->mover()->position()), 1);
    EXPECT_TRUE(log.Has("no ground at the saved place"));
}
