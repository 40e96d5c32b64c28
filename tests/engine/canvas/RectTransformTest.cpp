/*
 * Checks where anchors, pivot, size and offsets put a rectangle, and what is kept when the screen,
 * the parent or the object's position changes. Expected rectangles are in screen pixels from the
 * lower left, while anchored positions are in canvas units from the anchors. The two differ as
 * soon as the canvas is scaled.
 */
#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasWorld.h"

class RectTransformTest : public CanvasWorld {};

static Rect WorldRect(const RectTransform& rect)
{
    // Corner 0 is the lower left and corner 2 the upper right, which is enough for rectangles that
    // are not turned.
    auto corners = rect.worldCorners();
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

TEST_F(RectTransformTest, HangsOnItsParentByAnchors)
{
    struct Case {
        Vector2 anchorMin, anchorMax, pivot, position, sizeDelta;
        Rect onScreen;
    };
    // In the first case the middle is at 400 + 10, 300, so the left edge is at 410 - 50 = 360 and
    // the lower one at 275. In the second the top is at 600 - 10 and the bottom 50 below it, at
    // 540. With anchors apart, sizeDelta is added to the room between them: 800 - 40 = 760.
    const Case cases[] = {
        {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {10, 0}, {100, 50}, {360, 275, 100, 50}},
        {{0, 1}, {0, 1}, {0, 1}, {20, -10}, {100, 50}, {20, 540, 100, 50}},
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-40, -20}, {20, 10, 760, 580}},
        {{0, 0}, {0.5f, 1}, {1, 0}, {0, 0}, {0, 0}, {0, 0, 400, 600}},
    };
    for (const Case& each : cases) {
        RectTransform& rect = RectTransform::Of(SceneObject::Create("R", &canvas->object()));
        rect.SetAnchors(each.anchorMin, each.anchorMax);
        rect.SetPivot(each.pivot);
        rect.SetSizeDelta(each.sizeDelta);
        rect.SetAnchoredPosition(each.position);
        EXPECT_EQ(WorldRect(rect), each.onScreen);
    }
}

TEST_F(RectTransformTest, OffsetsReachFromAnchorsToCorners)
{
    RectTransform& rect = RectTransform::Of(SceneObject::Create("R", &canvas->object()));
    rect.SetAnchors({0, 0}, {1, 1});
    // The uneven pivot must not matter to offsets: the edges are at 0 - 40 and 800 - 10, which
    // makes 830, and at 0 and 600 + 20.
    rect.SetPivot({0.25f, 0.75f});
    rect.SetOffsetMin({-40, 0});
    rect.SetOffsetMax({-10, 20});
    EXPECT_EQ(WorldRect(rect), (Rect{-40, 0, 830, 620}));
    EXPECT_EQ(rect.offsetMin(), Vector2(-40, 0));
    EXPECT_EQ(rect.offsetMax(), Vector2(-10, 20));
}

TEST_F(RectTransformTest, FollowsTheScreenAndItsOwnTransform)
{
    canvas->SetReferenceSize({400, 300});
    Frames();
    EXPECT_EQ(canvas->scaleFactor(), 2);
    EXPECT_EQ(canvas->rectTransform().size(), Vector2(400, 300));

    RectTransform& rect = RectTransform::Of(Box("R", canvas->object(), {0, 0, 10, 10}));
    rect.SetAnchors({1, 1}, {1, 1});
    // The middle is at 395, 295 in canvas units and at 790, 590 in pixels, and 10 units show as 20
    // pixels.
    rect.SetAnchoredPosition({-5, -5});
    EXPECT_EQ(WorldRect(rect), (Rect{780, 580, 20, 20}));

    rect.transform().SetPosition({100, 50, 0}); // moving the object moves the rectangle
    // Pixel 100, 50 is unit 50, 25, measured from the anchor at 400, 300.
    EXPECT_EQ(rect.anchoredPosition(), Vector2(-350, -275));

    Screen::SetSize(1600, 600); // wider: the height decides
    Frames();
    // The factor stays 2, so the canvas becomes 1600 / 2 = 800 units wide. The rectangle keeps its
    // distance from the upper right and moves to (800 - 350) * 2 = 900.
    EXPECT_EQ(canvas->rectTransform().size(), Vector2(800, 300));
    EXPECT_EQ(rect.anchoredPosition(), Vector2(-350, -275));
    EXPECT_EQ(rect.transform().position(), Vector3(900, 50, 0));
}

TEST_F(RectTransformTest, ANewParentKeepsTheWorldPoseOrTheOffsets)
{
    SceneObject& left = Box("Left", canvas->object(), {0, 0, 200, 600});
    SceneObject& right = Box("Right", canvas->object(), {400, 0, 400, 600});
    RectTransform& rect = RectTransform::Of(SceneObject::Create("R", &left));
    rect.SetAnchoredPosition({30, 0});

    // The world pose is kept: the anchor moves from Left's middle at 100 to Right's at 600, so the
    // offset becomes 130 - 600 = -470.
    rect.object().SetParent(&right, true);
    EXPECT_EQ(rect.transform().position(), Vector3(130, 300, 0));
    EXPECT_EQ(rect.anchoredPosition(), Vector2(-470, 0));

    rect.SetAnchoredPosition({30, 0});
    // Here the offset is kept, and the object moves from 600 + 30 to 100 + 30.
    rect.object().SetParent(&left, false);
    EXPECT_EQ(rect.anchoredPosition(), Vector2(30, 0));
    EXPECT_EQ(rect.transform().position(), Vector3(130, 300, 0));
}

TEST_F(RectTransformTest, AuthoredCanvasesLoadAndCopiesKeepTheirPlace)
{
    Author({{"Panel.template.json", R"({
        "name": "Panel",
        "components": { "RectTransform": { "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [-100, -100] } },
        "children": [ {
            "name": "Close",
            "components": {
                "RectTransform": { "anchorMin": [1, 1], "anchorMax": [1, 1], "pivot": [1, 1],
                                   "anchoredPosition": [-10, -10], "sizeDelta": [40, 40] },
                "Image": { "color": [1, 0, 0] }, "Button": {} }
        } ] })"}});
    auto* panel = Assets::Load<SceneObject>("Panel");
    ASSERT_TRUE(panel);
    // Copies a copy, so that a live object under the canvas is cloned as well as the loaded
    // template. Close has its upper right corner 10 inside the panel's, at 740, 540.
    SceneObject& copy = Clone(Clone(*panel, &canvas->object()), &canvas->object());
    EXPECT_EQ(WorldRect(*copy.Get<RectTransform>()), (Rect{50, 50, 700, 500}));
    EXPECT_EQ(WorldRect(*copy.Find("Close")->Get<RectTransform>()), (Rect{700, 500, 40, 40}));
}
