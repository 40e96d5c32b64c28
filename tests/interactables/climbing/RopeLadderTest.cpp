/*
 * Unrolls a rope ladder and checks its planks, its roll, its sound and whether it can be climbed.
 * Trigger starts the unrolling, which then goes on by itself with the frames, while ResetToState
 * must put the ladder at either end at once. The parts are looked up by name below the object made
 * from the template.
 */
#include "interactables/climbing/RopeLadder.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/render/Renderer.h"
#include "interactables/climbing/ClimbSpot.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

/// The game's own ladder, 2.2 m high with planks half a metre apart.
class RopeLadderTest : public HeroWorld {
protected:
    // The world is built first, with the looping rope sound, and then the ladder. The member
    // object must stay declared before ladder, which is fetched from it.
    RopeLadderTest()
        : HeroWorld({{"sounds/Test.sounds.json", R"({"type": "SoundBank", "events": [
              {"path": "event:/Interactables/ClimbSpot/Rope", "loop": true}]})"}}),
          object(Make(R"({"template": "templates/climbing/Rope Ladder", "position": [0, 3, 0],
              "components": {"RopeLadderAnimation": {"plankSpacing": 0.5}},
              "parts": {"Top": {"position": [0, 0, -0.6]}, "Bottom": {"position": [0, -2.2, -0.6]}}})")),
          ladder(*object.Get<RopeLadder>())
    {
        BeginLevel(object);
    }

    size_t planks() const { return object.Find("Planks")->children().size(); }
    bool isRattling() const
    {
        return AudioUtils::IsPlaying(object.Find("Unrolling")->Get<SoundEventEmitter>());
    }

    SceneObject& object;
    RopeLadder& ladder;
};

TEST_F(RopeLadderTest, UnrollsOnceAndCanThenBeClimbed)
{
    const auto& spot = *object.Get<ClimbSpot>();
    const auto& roll = *object.Find("Roll/Planks")->Get<MeshRenderer>();
    EXPECT_FALSE(spot.interactable());
    ladder.Trigger();
    EXPECT_TRUE(isRattling());
    Play(0.5f);
    size_t halfway = planks();
    EXPECT_LT(halfway, 4u);
    EXPECT_TRUE(roll.enabled());
    Play(2);
    EXPECT_GT(planks(), halfway);
    ASSERT_EQ(planks(), 4u);
    // At 0.5 m apart, 2.2 m would take 4.4 planks. There are four, spread to 2.2 / 4 = 0.55, so
    // they hang at 2.45, 1.9, 1.35 and 0.8, the last one right at the bottom.
    EXPECT_NEAR(object.Find("Planks")->children()[0]->transform().position().y, 3 - 0.55f, 0.001f);
    EXPECT_NEAR(object.Find("Planks")->children()[3]->transform().position().y, 0.8f, 0.001f);
    EXPECT_FALSE(roll.enabled());
    EXPECT_FALSE(isRattling());
    EXPECT_TRUE(spot.interactable());

    ladder.Trigger();
    Frames();
    EXPECT_FALSE(isRattling());
    EXPECT_EQ(planks(), 4u);
}

TEST_F(RopeLadderTest, ResetWheneverItStaysAsItIsPut)
{
    for (float seconds : {0.f, 0.05f, 0.2f, 0.5f, 3.f})
        for (bool complete : {false, true}) {
            // Clears the round before, so that each one unrolls from nothing. The resets come
            // before a frame has run, on the way, and at 3 s, when it is done.
            ladder.ResetToState(false);
            ladder.Trigger();
            Play(seconds);
            ladder.ResetToState(complete);
            // Looks at once and again 3 s later, by when an unrolling that was still running would
            // have added planks.
            for (int look = 0; look < 2; ++look, Play(3)) {
                EXPECT_EQ(planks(), complete ? 4u : 0u);
                EXPECT_EQ(ladder.isSatisfied(), complete);
                EXPECT_FALSE(isRattling());
            }
        }
}
