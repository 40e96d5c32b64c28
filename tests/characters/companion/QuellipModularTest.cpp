/*
 * Puts one companion creature through a three-state mind script: it walks with the hero, runs for
 * cover when lightning is dispatched, stays hidden, then returns. The fixture files the script
 * under the path that the creature's Mind child names as its template, so the two must stay in
 * step. The test moves the hero, lets time pass, and judges by distance and by whether the Body
 * child is active.
 */
#include "characters/companion/QuellipModular.h"
#include "ai/minds/AIController.h"
#include "core/messages/WeatherMessages.h"
#include "engine/Authored.h"
#include "engine/render/Camera.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

static const char* const mind = R"(
begins: Follows

Follows:
    walks with the hero
    when it thunders -> Runs

Runs:
    runs into hiding
    then -> Hides

Hides:
    stays hidden
    when 1 seconds have passed -> Follows
)";

struct QuellipModularTest : HeroWorld {
    QuellipModularTest() : HeroWorld({{"minds/Friend.mind", mind}}) {}
};

TEST_F(QuellipModularTest, FollowsHidesFromThunderAndComesBack)
{
    Begin({0, 0, 0});
    AddFloor({0, 0, 0}, 30, 30).Bake();
    Make(
        R"({"name": "Camera", "position": [0, 20, -20], "rotation": [45, 0, 0], "components": {"Camera": {}}})");
    Make(
        R"({"name": "Near Him", "layer": "Cover", "position": [0.5, 0, 0], "components": {"SphereCollider": {"isTrigger": true}}})");
    Make(
        R"({"name": "Bush", "layer": "Cover", "position": [7, 0, 2], "components": {"SphereCollider": {"isTrigger": true}}})");
    SceneObject& level = Make(R"({"name": "Level", "children": [{"name": "Friend", "position": [5, 0, 0],
        "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"rotationObject": "Friend"}, "RigidBody": {"isKinematic": true},
            "SphereCollider": {"isTrigger": true, "radius": 12}, "QuellipSpotDettector": {"layerMask": ["Cover"]},
            "QuellipModular": {"mover": "Friend", "visuals": "Friend/Body", "spotDettector": "Friend"}},
        "children": [{"name": "Body"}, {"name": "Mind", "template": "minds/Friend"}]}]})");
    SceneObject& creature = *level.Find("Friend");
    Frames(3);
    BeginLevel(level);
    Play(4);
    EXPECT_LT(glm::distance(creature.transform().position(), hero->transform().position()), 1.5f);

    hero->Teleport({3, 0, 0});
    Play(3);
    Messenger::Dispatch(NLightning{});
    // Stops at the first frame in which the body is gone, at most 300 frames on, so that the
    // distance below is taken while it hides and not after it has come back.
    for (int i = 0; i < 300 && creature.Find("Body")->activeSelf(); ++i)
        Frames();
    EXPECT_FALSE(creature.Find("Body")->activeSelf());
    // With the hero at x = 3, the nearer cover is 2.5 from him and the Bush about 4.5, so hiding
    // at either passes.
    EXPECT_GT(glm::distance(creature.transform().position(), hero->transform().position()), 2);
    Play(4);
    EXPECT_TRUE(creature.Find("Body")->activeSelf());
    EXPECT_LT(glm::distance(creature.transform().position(), hero->transform().position()), 1.5f);

    Camera::main()->fieldOfView = 15;
    // Since x is 0 on the second pass, the conditional below gives 4 seconds to the first jump and
    // 6 to the way back. Only the end of the whole trip is checked.
    for (float x : {-14.0f, 0.0f}) { // through a door
        hero->Teleport({x, 0, 0});
        Play(x ? 4 : 6);
    }
    EXPECT_LT(glm::distance(creature.transform().position(), hero->transform().position()), 1.5f);
}
