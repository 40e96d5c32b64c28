/*
 * Checks that a rectangle follows the safe area of the screen through its anchors and reports each
 * change once. The parent's Maker counts the reports and triggers the trial areas, both through
 * wired events.
 */
#include "engine/Authored.h"
#include "engine/canvas/RectTransform.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/window/Screen.h"
#include "platform/AndroidPlatformSDK.h"
#include "platform/Platform.h"
#include "platform/PlatformWorld.h"

/// Hears of changes, and asks for trial areas.
struct Maker : Component {
    void Count() { ++changes; }

    WiredEvent tries;
    int changes = 0;
};
COMPONENT(Maker).field("tries", &Maker::tries).call("Count", &Maker::Count);

TEST_F(PlatformTest, ARectangleStaysInTheSafePartOfTheScreen)
{
    Platform::RegisterPlatformSDK<AndroidPlatformSDK>();
    Platform::Init(nullptr);
    Screen::SetSize(1080, 2400);
    SceneObject& phone = Make(R"({"name": "Phone", "components": {
            "Canvas": {}, "Maker": {"tries": [{"target": "Safe:SafeArea", "call": "TryNextArea"}]}},
        "children": [{"name": "Safe", "components": {"SafeArea": {
            "onChange": [{"target": "Phone", "call": "Count"}]}}}]})");
    auto& safe = *phone.Find("Safe")->Get<RectTransform>();
    auto& maker = *phone.Get<Maker>();
    // Anchors are fractions of the screen, so the offsets must stay zero.
    auto expect = [&](Vector2 min, Vector2 max, int changes) {
        EXPECT_LT(glm::distance(safe.anchorMin(), min) + glm::distance(safe.anchorMax(), max), 1e-4f);
        EXPECT_EQ(safe.offsetMin(), Vector2(0));
        EXPECT_EQ(safe.offsetMax(), Vector2(0));
        EXPECT_EQ(maker.changes, changes);
    };

    Screen::SetSafeArea({0, 100, 1080, 2200});
    // A new area is noticed between 0.9 and 1.1 s later. The top anchor is (100 + 2200) / 2400.
    Play(0.9f);
    EXPECT_EQ(maker.changes, 0);
    Play(0.2f);
    expect({0, 100 / 2400.0f}, {1, 2300 / 2400.0f}, 1);
    Play(3);
    EXPECT_EQ(maker.changes, 1);

    // Each try is applied at once and counts as a change: 1 + 4 = 5. The fourth area starts at 270
    // / 1080 = 0.25 and ends at 1200 / 2400 = 0.5 of the height. The fifth is the full screen.
    for (int i = 0; i < 4; ++i)
        maker.tries();
    expect({0.25f, 0}, {1, 0.5f}, 5);
    EXPECT_EQ(Screen::safeArea(), Rect(270, 0, 810, 1200)) << "for everybody";
    Play(2);
    EXPECT_EQ(maker.changes, 5);
    maker.tries();
    expect({0, 0}, {1, 1}, 6);
}
