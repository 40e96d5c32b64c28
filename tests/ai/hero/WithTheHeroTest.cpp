/*
 * Checks things that depend on where the hero is: progress along a path, objects that turn to him
 * or go with him, and friends who follow him through a passage. The tests teleport him and let a
 * few frames pass, since the components notice his new place only as the world runs. The floor is
 * baked in the constructor, before any test makes an agent that walks on it.
 */
#include "engine/physics/Make.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

class WithTheHeroTest : public HeroWorld {
protected:
    WithTheHeroTest()
    {
        AddFloor({0, 0, 0}, 40, 40).Bake();
        Begin({0, 0, 0});
    }
};

TEST_F(WithTheHeroTest, HisWayIsMeasured)
{
    // The path runs 6 from A to B and 2 from B to C, 8 in all. It isn't looping, so the way back
    // from C to A doesn't count.
    SceneObject& zone = Make(R"({"name": "Zone", "components": {
            "BoxCollider": {"isTrigger": true, "size": [30, 9, 30]},
            "Path": {"waypoints": ["A", "B", "C"], "looping": false}, "PlayerPathProgressZone": {"playerPath": "Zone"}},
        "children": [{"name": "A"}, {"name": "B", "position": [6, 0, 0]}, {"name": "C", "position": [6, 0, 2]}]})");
    auto& way = *zone.Get<IProgressProvider>();
    int changes = 0;
    way.OnProgressChanged().Add(&zone, [&](float, float) { ++changes; });
    // The first place is nearest to (2, 0, 0), and 2 / 8 gives 0.25. The second is the end itself.
    // The third lies before A and is held at 0.
    const std::pair<Vector3, float> cases[] = {{{2, 0, 1}, 0.25f}, {{6, 0, 2}, 1}, {{-3, 0, 0}, 0}};
    for (const auto& [place, progress] : cases) {
        hero->Teleport(place, Math::identity);
        Frames(5);
        EXPECT_NEAR(way.progress(), progress, 0.01f) << place.x;
    }
    Play(1);
    // Allows two notices for each of the three places. Standing still must not give any, or the
    // last second alone would exceed this.
    EXPECT_LE(changes, 3 * 2);
}

TEST_F(WithTheHeroTest, ThingsFaceHimAndGoWithHim)
{
    SceneObject& owl =
        Make(R"({"name": "Owl", "position": [0, 3, 5], "components": {"RotateLookAtPlayer": {}}})");
    SceneObject& lamp =
        Make(R"({"name": "Lamp", "position": [9, 0, 0], "components": {"ParentToPlayer": {}}})");
    SceneObject& camera =
        Make(R"({"name": "Eye", "tag": "MainCamera", "position": [5, 7, 5], "components": {"Camera": {}}})");
    SceneObject& sign = Make(R"({"name": "Sign", "position": [0, 0, 5], "components": {
        "RotateToCamera": {"axis": [0, 1, 0], "faceNormal": [0, 0, 1]}}})");
    hero->Teleport({5, 0, 5}, Math::identity);
    Frames(2);
    // The owl hangs 3 above the hero's ground and still looks level: only the direction across the
    // ground counts.
    ExpectNear(owl.transform().rotation() * Math::forward, {1, 0, 0}, 0.001f);
    // The camera is at the same x and z as the hero but 7 up; turning about the y axis alone
    // leaves that height out.
    ExpectNear(sign.transform().rotation() * Math::forward, {1, 0, 0}, 0.001f);
    ExpectNear(lamp.transform().position(), hero->transform().position(), 0.001f);
    // Straight above the sign there is no direction left across the axis, so the sign must keep
    // its last rotation.
    camera.transform().SetPosition({0, 9, 5}); // on the axis
    Frames(2);
    ExpectNear(sign.transform().rotation() * Math::forward, {1, 0, 0}, 0.001f);
}

TEST_F(WithTheHeroTest, HisFriendsFollowHimThroughAPassage)
{
    // The friend starts inside the Friends box, which reaches 4.5 to either side, while the Door
    // is 10 away.
    SceneObject& passage = Make(R"({"name": "Passage", "components": {"TransferController": {
            "transferablesDettection": "Friends", "playerDettection": "Door", "enterPosition": "In", "exitPosition": "Out"}},
        "children": [
            {"name": "Friends", "components": {"BoxCollider": {"isTrigger": true, "size": [9, 9, 9]}, "TransferZone": {}}},
            {"name": "Door", "position": [10, 0, 0], "components": {"BoxCollider": {"isTrigger": true}, "PlayerZone": {}}},
            {"name": "In", "position": [3, 0, 0]}, {"name": "Out", "position": [12, 0, 8]}]})");
    SceneObject& friendly = Make(R"({"name": "Friend", "components": {
        "SphereCollider": {}, "NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4},
        "CharacterMoverTransferable": {"mover": "Friend"}}})");
    BeginLevel(passage);
    Frames(5);
    // The stop at 7 takes him out of the Door, so that the last step is a second entering while
    // the friend is still under way.
    for (Vector3 place : {Vector3(10, 0, 0), Vector3(7, 0, 0), Vector3(10, 0, 0)}) { // he comes twice
        hero->Teleport(place, Math::identity);
        Play(0.2f);
    }
    Play(2);
    // At its speed of 4 the friend could walk about 10 in these 2.6 seconds, but Out is over 14
    // from its start, so the passage must have put it there.
    ExpectNear(friendly.transform().position(), {12, 0, 8}, 0.3f);
    // A target left over from the passage would keep the friend from following its own aims again.
    EXPECT_FALSE(friendly.Get<CharacterMover>()->hasTargetOverrider());
}
