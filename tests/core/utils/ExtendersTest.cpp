/*
 * Checks small helpers for cameras, texts, dates, lists, vectors, colours, rectangles and tweens,
 * and the calls of the Reparenter component. The tests do not depend on each other. Those on plain
 * values pick numbers at an edge, such as a tie, a limit or an empty list; the others build
 * objects in the World and let frames or seconds pass.
 */
#include "core/utils/CameraUtils.h"
#include "core/utils/ColourExtender.h"
#include "core/utils/DateUtils.h"
#include "core/utils/LayerMaskUtils.h"
#include "core/utils/ListUtils.h"
#include "core/utils/MathUtilsGloam.h"
#include "core/utils/RectTransformExtender.h"
#include "core/utils/StringUtils.h"
#include "core/utils/TweenUtils.h"
#include "core/utils/VectorExtender.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

#include <map>

using ExtendersTest = World;

TEST_F(ExtendersTest, HowLargeAMeterIsOnTheScreen)
{
    // Without a camera there is nothing to measure, and -1 says so.
    EXPECT_EQ(CameraUtils::currentScreenHeightOfOneWorldMeter(), -1);
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    Camera& other = SceneObject::Create("Other").Add<Camera>();
    // From here the point at z = 5 is 15 away instead of 5, so a meter looks a third as high.
    other.transform().SetPosition({0, 0, -10});
    float nearHeight = CameraUtils::GetScreenHeightOfOneWorldMeter({0, 0, 5});
    CameraUtils::SetMainCamera(&other);
    EXPECT_NEAR(CameraUtils::GetScreenHeightOfOneWorldMeter({0, 0, 5}), nearHeight / 3, 0.01f);
    EXPECT_NEAR(CameraUtils::currentScreenHeightOfOneWorldMeter(), nearHeight / 3, 0.01f);
    // When the chosen camera is destroyed, the one that remains takes over.
    DestroyNow(&other);
    EXPECT_EQ(CameraUtils::mainCamera(), &camera);
}

TEST_F(ExtendersTest, LineBreaksAndNumbers)
{
    EXPECT_EQ(StringUtils::ConvertEOL("One[EOL] two[EOL]three"), "One\ntwo\nthree");
    // "\r\n" is a single break, while two "\n" are two.
    EXPECT_TRUE(StringUtils::HasOnlyLineBreak("\r\n"));
    EXPECT_FALSE(StringUtils::HasOnlyLineBreak("\n\n"));
    // Digits are grouped in threes from the right and the minus is not counted, so no separator
    // follows it in "-123 456".
    for (auto [value, text] :
         {std::pair(1234567, "1 234 567"), {-123456, "-123 456"}, {999, "999"}, {-1, "-1"}})
        EXPECT_EQ(StringUtils::AddIntSeparators(value), text);
    EXPECT_EQ(StringUtils::AddIntSeparators(12345, "."), "12.345");
}

TEST_F(ExtendersTest, DaysOfFebruary)
{
    // Months count from 0, so 1 is February. 1900 divides by 100 but not by 400 and is no leap
    // year; 2000 is one.
    for (auto [year, days] : {std::pair(1900, 28), {2000, 29}, {2023, 28}, {2024, 29}})
        EXPECT_EQ(DateUtils::GetDaysInMonth(1, year), days) << year;
}

TEST_F(ExtendersTest, Lists)
{
    std::vector<int> numbers{3, 1, 1};
    int found = 7;
    EXPECT_TRUE(ListUtils::TryGetAt(numbers, 0, found) && found == 3);
    // Index 3 is one past the end. A failed call also sets the result back to 0, or the 3 found
    // before would remain.
    EXPECT_FALSE(ListUtils::TryGetAt(numbers, 3, found) || found);
    EXPECT_FALSE(ListUtils::TryGetAt(numbers, -1, found));
    // An empty list gives the type's default value instead of failing.
    EXPECT_EQ(ListUtils::Random(std::vector<int>()), 0);

    std::vector<std::pair<float, char>> things{{3, 'a'}, {1, 'b'}, {1, 'c'}};
    // 'b' and 'c' tie at 1, and the first of them wins.
    EXPECT_EQ(ListUtils::GetMin(things, [](auto& each) { return each.first; }).second, 'b');

    std::vector<int> order{0, 1, 2};
    std::map<std::vector<int>, int> orders;
    // Six orders share 600 shuffles, about 100 each with a spread near 9, so asking for more than
    // 60 fails only if the shuffle is clearly uneven.
    for (int i = 0; i < 600; ++i) {
        ListUtils::Randomise(order);
        ++orders[order];
    }
    EXPECT_EQ(orders.size(), 6u);
    for (const auto& [each, count] : orders)
        EXPECT_GT(count, 60);

    SceneObject& object = SceneObject::Create("Lamp");
    // Neither the sprite renderer nor the null may come through the filter.
    std::vector<Ref<Component>> parts{&object.Add<SpriteRenderer>(), nullptr, &object.Add<Camera>()};
    int cameras = 0;
    for (Camera* each : ListUtils::FilterCast<Camera>(parts))
        cameras += each == object.Get<Camera>();
    EXPECT_EQ(cameras, 1);
}

TEST_F(ExtendersTest, PointsOnALine)
{
    std::vector<std::pair<int, int>> points;
    auto note = [&](int x, int y) { points.emplace_back(x, y); };
    MathUtilsGloam::PlotLine(0, 0, 3, 1, note);
    // Both ends are included. The true height is 1/3 at x = 1 and 2/3 at x = 2, which round to 0
    // and 1.
    EXPECT_EQ(points, (std::vector<std::pair<int, int>>{{0, 0}, {1, 0}, {2, 1}, {3, 1}}));
    points.clear();
    MathUtilsGloam::PlotLine(2, 2, 2, 2, note);
    MathUtilsGloam::PlotLine(0, 0, -1, -2, note);
    // One point for the line that goes nowhere, and three for the other, which takes a step for
    // each unit of its longer side.
    EXPECT_EQ(points.size(), 4u);
}

TEST_F(ExtendersTest, WaysWithoutAnAxis)
{
    EXPECT_EQ(VectorExtender::Distance({0, 5, 0}, {3, 0, 4}, Vector3Axis::y), 5);
    EXPECT_EQ(VectorExtender::Distance({0, 5, 0}, {3, 0, 4}, Vector3Axis::x | Vector3Axis::z), 5);
    // A difference of 0.005 still counts as equal, 0.02 does not.
    EXPECT_TRUE(VectorExtender::Compare({1, 1, 1}, {1, 1.005f, 1}));
    EXPECT_FALSE(VectorExtender::Compare({1, 1, 1}, {1, 1, 0.98f}));
    // Layer numbers wrap at 32, so 33 means bit 1. Together with bit 0 that leaves all but the
    // lowest two.
    EXPECT_EQ(LayerMaskUtils::CreateEverythingBut({0, 33}).bits, ~3u);
}

TEST_F(ExtendersTest, ColoursOfAllThings)
{
    auto& sprite = SceneObject::Create("Sprite").Add<SpriteRenderer>();
    ColourExtender::SetAlpha(sprite, 0.5f);
    // Values are clamped to the range 0 to 1, so 2 becomes 1 and -1 becomes 0. The alpha set
    // before must survive.
    ColourExtender::SetRgb(sprite, 0.25f, 2, -1);
    EXPECT_EQ(sprite.color, (Color{0.25f, 1, 0, 0.5f}));
}

TEST_F(ExtendersTest, RectanglesThatMeet)
{
    auto& left = RectTransform::Of(SceneObject::Create("Left"));
    auto& right = RectTransform::Of(SceneObject::Create("Right"));
    right.transform().SetPosition({100, 0, 0});
    EXPECT_FALSE(RectTransformExtender::Overlaps(left, right)); // they touch
    right.transform().SetLocalScale({1.1f, 1, 1});
    EXPECT_TRUE(RectTransformExtender::Overlaps(left, right));
    // A negative scale turns the rectangle inside out; it meets the other only if the last
    // argument allows for that.
    right.transform().SetLocalScale({-1.1f, 1, 1});
    EXPECT_FALSE(RectTransformExtender::Overlaps(left, right));
    EXPECT_TRUE(RectTransformExtender::Overlaps(left, right, true));
}

TEST_F(ExtendersTest, APlacedTweenIsTakenOver)
{
    auto& anim = *Make(R"({"name": "Lid", "components": {
        "TweenAnimation": {"kind": "Move", "endValue": [0, 4, 0], "duration": 1, "delay": 0.5, "ease": "Linear"}}})")
                      .Get<TweenAnimation>();
    auto height = [&] { return anim.transform().position().y; };
    // A quarter of the way to 4 is 1. The tween then rests there for the whole second, and the
    // delay plays no part.
    TweenUtils::Goto(anim, 0.25f);
    Play(1);
    EXPECT_FLOAT_EQ(height(), 1);

    int ends = 0;
    for (int time = 1; time <= 2; ++time) {
        // Playing starts over from the beginning, delay included: after 0.98 seconds 0.48 of the
        // move are done, which gives 1.92. The second round must call only its own delegate, so
        // ends grows by one each time.
        TweenUtils::Play(anim, true, Delegate<>(nullptr, [&] { ++ends; }));
        Play(0.98f);
        EXPECT_NEAR(height(), 1.9f, 0.2f);
        Play(1);
        EXPECT_EQ(height(), 4);
        EXPECT_EQ(ends, time);
    }
    TweenUtils::Goto(anim, 0);
    EXPECT_EQ(height(), 0);
    // Without animation the end value is set at once, with no time passing.
    TweenUtils::Play(anim, false);
    EXPECT_EQ(height(), 4);

    TweenUtils::Play(anim, true);
    Play(1);
    // Killing stops the tween where it is, part of the way up, and does not jump to either end.
    TweenUtils::Kill(anim);
    float left = height();
    Play(1);
    EXPECT_EQ(height(), left);
}

TEST_F(ExtendersTest, AStructureOfEmptyObjects)
{
    SceneObject& root = Make(R"({"name": "Root", "components": {"Reparenter": {"targetParents": ["./Old"]}},
        "children": [{"name": "Old"}, {"name": "Guide", "components": {"DestroyOnPlay": {}}}]})");
    Component* reparenter = root.components().front();
    auto call = [&](const char* name) {
        // The calls are found by name in the type's description, so the test needs no header of
        // the component.
        reparenter->type().FindCall(name)->call(static_cast<Object*>(reparenter), Json());
    };
    // Guide has removed itself on play, which leaves only Old.
    ASSERT_EQ(root.children().size(), 1u);
    call("GenerateStructure");
    ASSERT_EQ(root.children().size(), 2u);
    EXPECT_EQ(root.children()[1]->name(), "Old");
    call("ReGatherStructure");
    // The field was authored with one target; after gathering it lists both children.
    EXPECT_EQ(reparenter->type().FindField("targetParents")->write(static_cast<Object*>(reparenter)).size(),
              2u);
}
