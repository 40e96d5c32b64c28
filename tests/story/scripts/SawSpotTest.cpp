/*
 * Tests sawing a log: the hero takes the handle, the saw's travel adds up to cuts, and after two
 * cuts of 3 units the spot is finished. The saw is moved directly, not through the hero's input.
 * Begin can rebuild the sawhorse from a saved state, so a half-cut log is followed across a
 * reload. The hero's own figure is hidden while he saws and must reappear when the sawhorse is
 * destroyed, the work is finished or he lets go.
 */
#include "dialogue/TalkWorld.h"
#include "engine/animation/Animator.h"
#include "interactables/grabbing/GrabMover.h"
#include "movement/mover/CharacterAnimation.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "scripting/Scripted.h"

/// The hero at a sawhorse. The saw goes two units along its line.
class SawSpotTest : public TalkWorld {
protected:
    SawSpotTest()
    {
        life.parameters = {
            {"isSawing"}, {"logState", AnimatorController::Parameter::Kind::Int}, {"dadArrived"}};
        life.layers.emplace_back().states.emplace_back().name = "Rest";
        life.OnLoaded();
        Begin();
    }

    void Begin(const Json& saved = {})
    {
        spot = &Make(R"({"name": "Sawhorse", "components": {"GuidComponent": {"guid": "saw"}, "Animator": {},
            "Skeleton": {}, "OrvanelSkinChanger": {"skeletonAnimation": "Sawhorse"},
            "SawhorseCharacterAnimation": {"sawHorseAnimator": "Sawhorse", "skinChanger": "Sawhorse"},
            "SawSpotController": {"sawMovementNotifier": "Saw", "sawDistancePerCut": 3, "cutsToComplete": 2,
                "sawhorseCharacter": "Sawhorse", "grabSpot": "Handle"}},
            "children": [
                {"name": "Saw", "position": [0, 0.5, 1.5], "components": {"RigidBody": {"isKinematic": true},
                    "MoveDistanceNotifier": {"startPoint": "Start", "endPoint": "End"}},
                 "children": [{"name": "Handle", "position": [0, -0.5, -0.8], "components": {"SphereCollider": {"isTrigger": true},
                    "GrabMover": {"movingBase": "Saw", "pathStart": "Start", "pathEnd": "End", "customRelease": true}}}]},
                {"name": "Start", "position": [0, 0.5, 1.5]}, {"name": "End", "position": [0, 0.5, 3.5]}]})");
        // Set before BeginLevel, so that isSawing and logState are there when the level starts.
        spot->Get<Animator>()->SetController(&life);
        BeginLevel(*spot, saved);
        Frames(3);
    }

    // The handle has customRelease, so ending the interaction does not let go of it: isHeld is
    // still true after this returns.
    void Press() const
    {
        hero->interactor()->OnInteractBegin();
        Frames(3);
        hero->interactor()->OnInteractEnd();
    }
    void Saw(float distance) const
    {
        SceneObject& saw = *spot->Find("Saw");
        // Goes to and fro in half units. Saw(3) from 1.5 visits 2, 2.5, 2, 2.5, 2, 2.5: 3 units of
        // travel, though the saw ends only 1 unit away. The frame after each step lets that step
        // be noticed.
        for (float z = saw.transform().position().z; distance > 0; distance -= 0.5f) {
            z += z > 2.4f ? -0.5f : 0.5f;
            saw.transform().SetPosition({0, 0.5f, z});
            Frames();
        }
    }
    bool isDone() const { return spot->Get<IInteractionRequirement>()->isSatisfied(); }
    bool isHeld() const { return spot->GetInChildren<GrabMover>()->curentInteractor(); }
    bool isHeroVisible() const { return hero->interactor()->Anim()->object().activeSelf(); }

    AnimatorController life;
    SceneObject* spot = nullptr;
};

TEST_F(SawSpotTest, TheLogIsCutUpOnce)
{
    Press();
    ASSERT_TRUE(isHeld());
    EXPECT_FALSE(isHeroVisible());
    Saw(3);
    EXPECT_FALSE(isDone());

    Json saved = SavedState(*spot);
    DestroyNow(spot);
    EXPECT_TRUE(isHeroVisible()) << "the saw was gone while he held it";
    Begin(saved);
    EXPECT_EQ(spot->Get<Animator>()->GetInteger("logState"), 1);

    // One cut came back with the save, so 3 more units are enough for the two that are needed.
    Press();
    Saw(3);
    EXPECT_TRUE(isDone());
    Frames(8);
    EXPECT_FALSE(isHeld());
    EXPECT_TRUE(isHeroVisible());
    EXPECT_FALSE(spot->Get<Animator>()->GetBool("isSawing"));
    Press();
    EXPECT_FALSE(isHeld()) << "nothing is left to saw";
}

TEST_F(SawSpotTest, WhoLetsGoIsSeenAgain)
{
    Press();
    hero->interactor()->Release(true);
    EXPECT_TRUE(isHeroVisible());
    EXPECT_FALSE(spot->Get<Animator>()->GetBool("isSawing"));
    Frames(3);
    Press();
    EXPECT_TRUE(isHeld());
}
