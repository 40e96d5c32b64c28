/*
 * Checks when gameplay roots switch their objects off and on: by the hero's distance, by one call
 * for all roots, and part by part over several frames. The hero is nothing but a position message
 * here, and time passes through Play() and Frames(). One volume stays registered with the culling
 * system from the constructor to the destructor, which takes it out before the member itself is
 * gone.
 */
#include "core/messages/PlayerMessages.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "levels/culling/CullableStatics.h"
#include "levels/culling/CullingSystem.h"
#include "levels/culling/GameplayRootObject.h"

class GameplayRootTest : public World {
protected:
  GameplayRootTest() {
    Make(
        R"({"name": "Eye", "tag": "MainCamera", "components": {"Camera": {}, "CameraBrain": {}}})");
    Make(R"({"name": "View", "components": {"VirtualCamera": {}}})");
    CullingSystem::AddCullable(anything);
  }
  ~GameplayRootTest() override { CullingSystem::RemoveCullable(anything); }

  static void WalkTo(float x) {
    Messenger::Dispatch(NPlayerPositionChange{.position = {x, 0, 0}});
  }

  DummyVolume anything;
};

TEST_F(GameplayRootTest, GoesAMinuteAfterTheHeroAndIsBackAtOnce) {
  SceneObject &nest = Make(
      R"({"name": "Nest", "components": {"GameplayRootObject": {"distanceCull": true, "size": [10, 2, 10]}}})");
  // The box is 10 wide, so its side lies at 5. At 39 the hero is 34 away and at 41 he is 36 away;
  // the limit lies between the two.
  WalkTo(39); // 34 from the box
  Play(1);
  EXPECT_TRUE(nest.activeSelf());
  WalkTo(41);
  Play(59);
  EXPECT_TRUE(nest.activeSelf());
  // 59 seconds were too few, 61 are enough.
  Play(2);
  EXPECT_FALSE(nest.activeSelf());
  WalkTo(39);
  Frames();
  EXPECT_TRUE(nest.activeSelf());

  WalkTo(41);
  SceneObject &far = Make(
      R"({"name": "Far", "components": {"GameplayRootObject": {"distanceCull": true}}})");
  Frames(4);
  EXPECT_FALSE(far.activeSelf()); // nobody was ever near
}

TEST_F(GameplayRootTest, AllCanBeSentAwayAndPartsComeOneByOne) {
  SceneObject &yard = Make(R"({"name": "Yard", "components": {
            "GameplayRootObject": {"subdivided": true, "subObjects": ["./1", "./2", "./3"]}},
        "children": [{"name": "1"}, {"name": "2"}, {"name": "3"}]})");
  SceneObject &far = Make(
      R"({"name": "Far", "position": [90, 0, 0], "components": {"GameplayRootObject": {"distanceCull": true}}})");
  // Counts the children's own switches, whatever the state of the yard above them.
  auto parts = [&] {
    int active = 0;
    for (const char *name : {"1", "2", "3"})
      active += yard.Find(name)->activeSelf();
    return active;
  };
  Frames(4);
  EXPECT_FALSE(far.activeSelf());
  GameplayRootObject::DisableAll();
  // Created after DisableAll(), and still has to stay away until EnableAll().
  SceneObject &late =
      Make(R"({"name": "Late", "components": {"GameplayRootObject": {}}})");
  // The hero now stands right at "Far", which must not bring it back: DisableAll() outranks
  // distance.
  WalkTo(90);
  Frames(3);
  EXPECT_FALSE(yard.activeSelf() || late.activeSelf() || far.activeSelf());
  EXPECT_EQ(parts(), 0);
  WalkTo(0);
  // More than a minute far from "Far", so EnableAll() leaves that one off while the roots without
  // a distance limit return.
  Play(61);
  GameplayRootObject::EnableAll();
  EXPECT_TRUE(yard.activeSelf() && late.activeSelf());
  EXPECT_FALSE(far.activeSelf());
  EXPECT_EQ(parts(), 3);

  auto &root = *yard.Get<GameplayRootObject>();
  root.SetActive(false, false);
  EXPECT_EQ(parts(), 0);
  root.SetActive(true, false);
  // Switched on this way, one part comes at once and the others follow: still one after two
  // frames, three after six. EnableAll() above brought the three together.
  EXPECT_EQ(parts(), 1);
  Frames(2);
  EXPECT_EQ(parts(), 1);
  Frames(4);
  EXPECT_EQ(parts(), 3);
}
