/*
 * Checks where a speech bubble is put for a speaker's place on the panel, purely with numbers and
 * without a scene. In x the panel runs from -960 to 960, and heights count from its bottom edge, 0
 * to 1080. The bubble normally stands above the head and hangs below the feet when there is no
 * room. Further tests add what it must keep clear of: a card at the top, displays in the corners
 * and a picture beside it.
 */
#include "dialogue/bubbles/BubblePlacement.h"

#include <gtest/gtest.h>

static const Rect panel{-960, -540, 1920, 1080};
static const BubbleMeasures measures{{700, 200}, 32, 38, 14, 75};

struct PlacementCase {
    const char* what;
    Vector2 head;
    Vector2 maxDistance;
    bool isBelow;
    Vector2 bubble; // from the speaker's head
    float arrow;    // from the speaker
};

class BubblePlacementTest : public testing::TestWithParam<PlacementCase> {};

TEST_P(BubblePlacementTest, StaysInsideAndPointsAtTheSpeaker)
{
    const PlacementCase& given = GetParam();
    // The feet are 100 below the head. A standing bubble starts 88 above the head; a hanging one
    // has its top 64 below the feet, so its lower edge is at -100 - 64 - 200 = -364.
    BubblePlace place =
        PlaceBubble(measures, {given.head - Vector2(0, 100), given.head, 50}, panel, given.maxDistance);
    EXPECT_EQ(place.isBelow, given.isBelow);
    // The result comes in two parts, a place and the bubble's offset from it, and only their sum
    // says where the bubble is.
    EXPECT_NEAR(place.place.x + place.bubble.x - given.head.x, given.bubble.x, 0.01f);
    EXPECT_NEAR(place.place.y + place.bubble.y - given.head.y, given.bubble.y, 0.01f);
    EXPECT_NEAR(place.arrow.x, given.arrow, 0.01f);
}

INSTANTIATE_TEST_SUITE_P(
    Speakers, BubblePlacementTest,
    testing::Values(PlacementCase{"in the middle", {0, 500}, {0.5f, 0.5f}, false, {0, 88}, 0},
                    PlacementCase{"without room above", {0, 800}, {0.5f, 0.5f}, true, {0, -364}, 0},
                    PlacementCase{"near the left side", {-640, 500}, {0.5f, 0.5f}, true, {30, -364}, 0},
                    PlacementCase{"low at the left side", {-640, 400}, {0.5f, 0.5f}, false, {30, 88}, 0},
                    PlacementCase{"at the very side", {-960, 400}, {0.5f, 0.5f}, false, {350, 88}, 75},
                    PlacementCase{"at the right side", {960, 400}, {0.5f, 0.5f}, false, {-350, 88}, -75},
                    PlacementCase{"too far outside", {-1500, 400}, {0.1f, 0.5f}, false, {0, 88}, 0},
                    PlacementCase{"below the panel", {0, -200}, {0.5f, 0.5f}, false, {0, 200}, 0},
                    PlacementCase{"high above the panel", {0, 1300}, {0.5f, 0.5f}, true, {0, -420}, 0}),
    [](const auto& info) {
        std::string name = info.param.what;
        std::replace(name.begin(), name.end(), ' ', '_');
        return name;
    });

TEST(BubblePlacement, NextToASideOneHangsFromALowerHeight)
{
    auto hangs = [](float x, float y) {
        return PlaceBubble(measures, {{x, y - 100}, {x, y}, 50}, panel, {0.5f, 0.5f}).isBelow;
    };
    // The top of the paper is 288 above the head.
    EXPECT_FALSE(hangs(0, 1080 - 289)); // clear of both sides
    // Near the sides the limit is lower than 1080: 720 on the left and 900 on the right. Each pair
    // lies one unit to either side of it: 433 + 288 = 721 hangs, 431 + 288 = 719 doesn't.
    EXPECT_TRUE(hangs(-520, 720 - 287));
    EXPECT_FALSE(hangs(-520, 720 - 289));
    EXPECT_TRUE(hangs(520, 900 - 287));
    EXPECT_FALSE(hangs(520, 900 - 289));
}

TEST(BubblePlacement, ItKeepsBelowACard)
{
    // Gives the height of the bubble's upper edge. A card of 300 leaves 1080 - 300 = 780 as the
    // highest one allowed.
    auto top = [](float y, float height = 100, float bottom = 0) {
        BubbleSpeaker speaker{{0, y - height}, {0, y}, 50};
        BubbleCover cover{300, {}, {}, bottom};
        BubblePlace place = PlaceBubble(measures, speaker, panel, {0.5f, 0.5f}, false, cover);
        return place.place.y + place.bubble.y + measures.size.y;
    };
    EXPECT_EQ(top(400), 688); // far below it already
    // It would reach 552 + 288 = 840 and is lowered to 780. Its lower edge is then at 580, still
    // above the head.
    EXPECT_EQ(top(552), 780);
    EXPECT_EQ(top(780), 616);      // where it would hide his face it hangs
    // With the feet at 180 a hanging bubble would reach from 116 down to -84, below the panel, so
    // it stays under the card.
    EXPECT_EQ(top(780, 600), 780); // unless there is no room for that either
    EXPECT_EQ(top(780, 100, 500), 780);
    EXPECT_EQ(top(980), 780);      // it would hang from the speaker's feet
    EXPECT_EQ(top(1600), 1436);    // who is gone takes it along
}

TEST(BubblePlacement, ItKeepsClearOfTheDisplayInTheCorners)
{
    BubbleCover cover{0, {240, 250}, {460, 230}};
    auto top = [&](float x) {
        BubblePlace place =
            PlaceBubble(measures, {{x, 500}, {x, 600}, 50}, panel, {0.5f, 0.5f}, false, cover);
        EXPECT_FALSE(place.isBelow);
        return place.place.y + place.bubble.y + measures.size.y;
    };
    // The bubble covers -350 to 350, while the displays begin beyond -720 and 500, so it keeps its
    // usual 600 + 288. Over the left display it may reach 1080 - 250 = 830, over the right one
    // 1080 - 230 = 850.
    EXPECT_EQ(top(0), 888);    // between them
    EXPECT_EQ(top(-480), 830); // half over the left one
    EXPECT_EQ(top(400), 850);
}

TEST(BubblePlacement, BesideAPictureItNeverHangs)
{
    // At this height it would reach 1288 and hang if the flag were not set.
    EXPECT_FALSE(PlaceBubble(measures, {{0, 900}, {0, 1000}, 50}, panel, {0.5f, 0.5f}, true).isBelow);
}
