/*
 * Drives climbs with gamepad input and checks where the hero ends up, which pose bools are set and
 * when he is free. Most climbs run through Grab, which jumps and expects a hold within 0.6 s, then
 * Push, whose direction lasts until the next one, and Land, which waits for the release. The
 * interactor's currentGrabable tells what he holds on to, and the position overrider tells that
 * his mover is not free.
 */
#include "core/messages/PlayerMessages.h"
#include "engine/Authored.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "figures/BaseCharacterAnimation.h"
#include "interactables/climbing/ClimbSpot.h"
#include "interactables/climbing/ClimbSpotArea.h"
#include "player/TerraceWorld.h"
#include "player/interaction/OrvanelInteractor3D.h"

/// Hears what is told of a climb.
struct Lesson : Object {
    // Each step adds its word and a space, so one string shows both the order and any repeats.
    std::string steps;
    int ends = 0;

    Lesson()
    {
        Messenger::AddListener<NPlayerTutorialStepStart, &Lesson::OnStart>(this,
                                                                           QuellipTutorialStates::Climb);
        Messenger::AddListener<NPlayerTutorialStepComplete, &Lesson::OnComplete>(
            this, QuellipTutorialStates::Climb);
        Messenger::AddListener<NClimbEnd, &Lesson::OnEnd>(this);
    }
    void OnStart() { steps += "start "; }
    void OnComplete() { steps += "complete "; }
    void OnEnd() { ++ends; }
};

class ClimbingTest : public TerraceWorld {
protected:
    ClimbingTest() : TerraceWorld(20)
    {
        Begin({-3, 0, 1.6f});
        hands = hero->interactor();
    }

    static void Jump()
    {
        InputFeed::Set("<Gamepad>/buttonSouth", {1, 0});
        Frames(3);
        InputFeed::Set("<Gamepad>/buttonSouth", {0, 0});
    }

    void Grab()
    {
        Jump();
        Play(0.6f);
        // A fatal assertion in a helper returns from the helper only, so the test itself goes on
        // after a missed grab.
        ASSERT_TRUE(hands->currentGrabable());
    }

    /// Plays until he is free again.
    void Land()
    {
        // The last push goes on through this loop, so the caller sets the direction first. The 500
        // frames keep a climb that never ends from hanging the test.
        for (int i = 0; i < 500 && hands->currentGrabable(); ++i)
            Frames();
        // Centred, so that a push meant for the climb does not walk him on.
        Push({0, 0});
        Frames();
        EXPECT_FALSE(mover->hasPositionOverrider());
        EXPECT_LT(OffGround(), 0.1f);
    }

    Vector3 place() const { return mover->position(); }
    bool Shows(const char* name) const { return hands->Anim()->object().Get<Animator>()->GetBool(name); }

    OrvanelInteractor3D* hands = nullptr;
};

TEST_F(ClimbingTest, UpAWallAcrossItAndDown)
{
    Grab();
    EXPECT_NEAR(place().z, 2, 0.01f);
    Vector3 start = place();
    Play(0.5f);
    EXPECT_EQ(place(), start); // he hangs on

    Push({1, 0});
    Play(3);
    EXPECT_NEAR(place().x, -1.2f, 0.01f); // this edge leads nowhere
    EXPECT_TRUE(hands->currentGrabable());
    Push({0, 1});
    Land();
    // He comes out on top at the x he had reached sideways: -1.2 is kept while y becomes 3.
    EXPECT_LT(glm::distance(place(), {-1.2f, 3, 3.1f}), 0.3f);
    EXPECT_FALSE(Shows("isClimbingFree"));

    Push({0, -1}); // over the edge he climbs by himself
    Play(1.5f);
    // Held without a jump. The push down still lasts, so Land brings him to the foot.
    ASSERT_TRUE(hands->currentGrabable());
    Land();
    EXPECT_LT(place().y, 0.1f);
}

TEST_F(ClimbingTest, UpALadderAndBackWhateverTheCameraDoes)
{
    // It has to listen before the grab, or it would miss the start of the climb.
    Lesson lesson;
    hero->Teleport({3, 0, 1.4f});
    Frames(3);
    Grab();
    EXPECT_TRUE(Shows("isClimbingVertical"));
    eye->transform().SetEuler({0, 0, 80}); // now it looks level, and right is up
    // With the eye rolled by 80 degrees, right on the stick points almost straight up in the
    // world.
    Push({1, 0});
    Land();
    EXPECT_FALSE(Shows("isClimbingVertical"));
    EXPECT_LT(glm::distance(place(), {3, 3, 3.65f}), 0.2f);
    EXPECT_EQ(lesson.steps, "start complete ");
    EXPECT_NEAR(lesson.ends, 25, 2); // in each frame of the jump

    // The roll has to go first, or down on the stick would no longer mean down the ladder.
    eye->transform().SetEuler({15, 0, 0});
    Grab();
    Push({0, -1});
    Land();
    EXPECT_LT(place().y, 0.1f);
}

TEST_F(ClimbingTest, WithoutGroundBeyondTheEndHeHangsOn)
{
    hero->Teleport({3, 0, 1.4f});
    // Moves the ledge away from the end of the climb, so that there is nothing to step on to.
    ladder->Find("Top/Ledge")->transform().SetLocalPosition({0, 4, 0});
    Frames(3);
    Grab();
    Push({0, 1});
    Play(4);
    EXPECT_TRUE(hands->currentGrabable());
    EXPECT_TRUE(Shows("isClimbingVertical"));
    // He stops right at the highest point and keeps the climbing pose while up is still pushed.
    EXPECT_LT(glm::distance(place(), ladder->Find("Top/Highest")->transform().position()), 0.001f);
    Push({0, -1});
    Land();
}

TEST_F(ClimbingTest, WhoeverTakesHimOffPutsHimBackNearby)
{
    hero->Teleport({3, 0, 1.4f});
    Frames(3);
    Grab();
    Push({0, 1});
    Land(); // on top ...
    Grab();
    Push({0, -1});
    Play(0.6f);
    EXPECT_NEAR(place().y, 1, 0.6f);
    Push({0, 0});
    hands->Release(true); // ... where that climb has ended and this one hasn't
    Frames(3);
    // He is set down at the foot although this climb began on top: from about y 1 the ground below
    // is nearer than the one at 3.
    EXPECT_LT(place().y, 0.1f);
    EXPECT_LT(OffGround(), 0.1f);

    Grab();
    ladder->SetActive(false); // the ladder goes while he is on it
    Frames(3);
    // Nobody calls Release here, so switching the ladder off must itself undo the hold, the
    // overrider and the pose.
    EXPECT_FALSE(hands->currentGrabable());
    EXPECT_FALSE(mover->hasPositionOverrider());
    EXPECT_FALSE(Shows("isClimbingVertical"));
}

TEST_F(ClimbingTest, ASavedClimberStandsWhereHeBegan)
{
    // Taken before the jump, as this is the ground that the loaded game must put him back on.
    Vector3 foot = place();
    Grab();
    Push({0, 1});
    Play(0.5f);
    Push({0, 0});
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::LoadLevelFromSlot(0);
    // Some frames pass before isReady is asked, so the wait does not depend on the load having
    // begun within the call.
    Frames(5);
    for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
        Frames();
    // Since place() reads through mover, both are fetched from the loaded level before it is used
    // again.
    hero = Scenes::Get<PlayerCharacter>();
    mover = hero->mover();
    EXPECT_FALSE(mover->hasPositionOverrider());
    EXPECT_LT(glm::distance(place(), foot), 0.5f);
}

/// A wall around a corner, of which the other half is made of single vertices.
TEST_F(ClimbingTest, OverAnEdgeToAnotherWall)
{
    // In the world the edge stands at x -3 + 1 = -2 and the next wall begins at -3 + 1.2 = -1.8.
    // Once he is beyond -1.7 he must have crossed the gap between them.
    SceneObject& corner = Make(R"({"name": "Corner", "position": [-3, 0, 1.9], "components": {
        "ClimbMesh2": {"features": ["Corner/Up", "Corner/Over", "Corner/Down"]},
        "ClimbSpotArea": {"climbMesh": "Corner"}}, "children": [
        {"name": "Up", "position": [0, 3, 0], "components": {"ClimbMeshPoint": {}}},
        {"name": "Down", "components": {"ClimbMeshPoint": {}}},
        {"name": "Over", "components": {"EdgeAreaConnection2": {
            "vertex1": "Corner/Over/1", "vertex2": "Corner/Over/2", "connectedArea": "Corner/Next"}},
            "children": [{"name": "1", "position": [1, 3, 0]}, {"name": "2", "position": [1, 0, 0]}]},
        {"name": "Next", "components": {"ClimbSpotArea": {"climbMesh": "Corner/Next"}, "ClimbMesh": {
            "vertecies": ["Corner/Next/1", "Corner/Next/2", "Corner/Next/3"], "triangles": [0, 1, 2]}}, "children": [
            {"name": "1", "position": [1.2, 0, 0]}, {"name": "2", "position": [1.2, 3, 0]},
            {"name": "3", "position": [4, 0, 0]}]}]})");
    hands->GrabOn(*corner.Get<ClimbSpotArea>());
    Play(0.6f);
    Push({1, 0});
    Play(1.2f);
    EXPECT_EQ(hands->currentGrabable(), corner.Find("Next")->Get<ClimbSpotArea>());
    // The area he left must let go when the next one takes him, or two would claim him at once.
    EXPECT_EQ(corner.Get<ClimbSpotArea>()->state(), ClimbSpotBase::State::None);
    EXPECT_TRUE(Shows("isClimbingFree"));
    EXPECT_GT(place().x, -1.7f);
}
