/*
 * Checks what a canvas repaints, what the pointer hits and which area images cover. Blots write
 * their names to a shared list whenever they are painted, so a test changes something, runs a
 * frame and sees exactly who was painted anew. Hits are read as names from front to back. The
 * image test needs no frames and adds up the triangles a painter produces.
 */
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/Mask.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"

#include <functional>

// Shared by all tests in the program, which is why the fixture's constructor empties it.
static std::vector<std::string> painted;

struct Blot : Graphic {
    void Paint(CanvasPainter& painter) override
    {
        painted.push_back(name());
        painter.AddQuad(rectTransform().rect(), {}, color());
    }
};

class CanvasTest : public CanvasWorld {
protected:
    CanvasTest() { painted.clear(); }

    static Blot& Add(const char* name, SceneObject& parent, Rect place = {0, 0, 100, 100})
    {
        return Box(name, parent, place).Add<Blot>();
    }

    static std::vector<std::string> Painted()
    {
        // Emptied first, so the result holds this one frame's repaints. An empty result means that
        // nothing had to be painted again, not that nothing is to be seen.
        painted.clear();
        Frames();
        return painted;
    }

    std::vector<std::string> At(Vector2 position)
    {
        std::vector<std::string> names;
        for (const RaycastHit& hit : EventSystem::HitTest(position))
            names.push_back(hit.object->name());
        return names;
    }
};

TEST_F(CanvasTest, PaintsInHierarchyOrderAndOnlyWhatChanged)
{
    Blot& a = Add("A", canvas->object());
    Add("B", a.object());
    SceneObject& panel = Box("Panel", canvas->object(), {0, 0, 800, 600});
    // A canvas of its own inside the outer one: its content is repainted apart from A, B and Last.
    panel.Add<Canvas>();
    Blot& inner = Add("Inner", panel);
    Blot& last = Add("Last", canvas->object());

    // The order between the two canvases is left open here; only who was painted counts.
    EXPECT_THAT(Painted(), UnorderedElementsAre("A", "B", "Inner", "Last"));
    EXPECT_THAT(Painted(), IsEmpty());

    // The changes add up, since none is undone: by the time of clipping the panel is also half
    // faded.
    const std::pair<const char*, std::function<void()>> innerChanges[] = {
        {"color",
         [&] {
             inner.SetColor({1, 0, 0, 1});
         }},
        {"place",
         [&] {
             inner.transform().SetLocalPosition({5, 5, 0});
         }},
        {"size",
         [&] {
             inner.rectTransform().SetSizeDelta({7, 7});
         }},
        {"fading", [&] { panel.Add<CanvasGroup>().SetAlpha(0.5f); }},
        {"clipping", [&] { panel.Add<Mask>(); }},
    };
    for (const auto& [what, change] : innerChanges) {
        change();
        EXPECT_THAT(Painted(), ElementsAre("Inner")) << what;
        // A change is paid for once; a second repaint would mean it was never marked as done.
        EXPECT_THAT(Painted(), IsEmpty()) << what;
    }

    last.object().SetSiblingIndex(0);
    // Reordering repaints the whole outer canvas, now with Last at the back, but not the inner
    // one.
    EXPECT_THAT(Painted(), ElementsAre("Last", "A", "B"));
    a.object().SetActive(false);
    // B is a child of A and goes with it.
    EXPECT_THAT(Painted(), ElementsAre("Last"));
    panel.Get<Canvas>()->SetEnabled(false);
    // A change inside a disabled canvas must not get it painted.
    inner.SetColor({});
    EXPECT_THAT(Painted(), testing::Not(testing::Contains("Inner")));
}

TEST_F(CanvasTest, WhatIsInvisibleOrDestroyedIsNotPainted)
{
    SceneObject& group = Box("Group", canvas->object(), {0, 0, 800, 600});
    group.Add<CanvasGroup>().SetAlpha(0);
    Blot& hidden = Add("Hidden", group);
    EXPECT_THAT(Painted(), IsEmpty());
    group.Get<CanvasGroup>()->SetAlpha(1);
    EXPECT_THAT(Painted(), ElementsAre("Hidden"));
    Destroy(&hidden.object());
    // Lets the destruction take effect, so that Painted looks at the frame after it.
    Frames();
    EXPECT_THAT(Painted(), IsEmpty());
}

TEST_F(CanvasTest, ThePointerHitsWhatIsSeenFromTheFront)
{
    Add("Back", canvas->object());
    SceneObject& panel = Box("Panel", canvas->object(), {0, 0, 50, 50});
    panel.Add<Canvas>();
    auto& raycaster = panel.Add<GraphicRaycaster>();
    auto& group = panel.Add<CanvasGroup>();
    panel.Add<Mask>();
    Add("Inner", panel, {0, 0, 100, 100});
    // Covers the same area as Back and lies in front of it, yet must appear in none of the lists
    // below.
    Add("Deaf", canvas->object()).SetRaycastTarget(false);
    Add("Front", canvas->object(), {0, 0, 20, 20});

    // Later siblings lie in front: 10, 10 is inside all three, while 30, 30 is outside Front's 20
    // x 20.
    EXPECT_THAT(At({10, 10}), ElementsAre("Front", "Inner", "Back"));
    EXPECT_THAT(At({30, 30}), ElementsAre("Inner", "Back"));
    EXPECT_THAT(At({70, 70}), ElementsAre("Back")); // cut off by the mask
    group.SetBlocksRaycasts(false);
    EXPECT_THAT(At({30, 30}), ElementsAre("Back"));
    group.SetBlocksRaycasts(true);
    // Without its raycaster the inner canvas gives no hits to the event system, though it is still
    // seen.
    raycaster.SetEnabled(false);
    EXPECT_THAT(At({30, 30}), ElementsAre("Back"));

    std::vector<RaycastHit> hits; // one given raycaster answers for its own canvas, whatever its state
    raycaster.Raycast({30, 30}, hits);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].object->name(), "Inner");

    auto& top = SceneObject::Create("Top").Add<Canvas>();
    // Sorted below the first canvas although created later, so its blot is hit last.
    top.SetSortingOrder(-1);
    top.object().Add<GraphicRaycaster>();
    Add("Below", top.object());
    EXPECT_THAT(At({70, 70}), ElementsAre("Back", "Below"));
}

TEST_F(CanvasTest, ImagesCoverTheRightArea)
{
    // Twice as wide as high: keeping this shape in a square of 100 leaves 100 x 50, the 5000
    // expected below.
    Texture texture(20, 10);
    Sprite bordered(texture);
    // Set by the field's name, as data would set it. The cast is needed because the reader takes
    // the object by its base type.
    Type::Of<Sprite>().FindField("border")->read(static_cast<Object*>(&bordered), Json::Parse("[4, 2, 4, 3]"),
                                                 Value::LoggingReader());
    struct Case {
        const char* fields;
        float amount;
        // A filled image covers its share of the square's 10000: an amount of 0.3 gives 3000,
        // 0.125 gives 1250.
        float area; // of a square of 100 x 100
    };
    const Case cases[] = {
        {R"({ "style": "Simple" })", 1, 10000},
        {R"({ "preserveAspect": true })", 1, 5000},
        {R"({ "style": "Sliced" })", 1, 10000},
        {R"({ "style": "Tiled" })", 1, 10000},
        {R"({ "style": "Filled", "fill": "Linear", "fillFrom": "Right" })", 0.3f, 3000},
        {R"({ "style": "Filled", "fillFrom": "Top" })", 0.125f, 1250},
        {R"({ "style": "Filled", "fillFrom": "Left", "fillClockwise": false })", 0.75f, 7500},
        {R"({ "style": "Filled" })", 1, 10000},
        {R"({ "style": "Filled" })", 0, 0},
    };
    for (const Case& each : cases) {
        Image& image = Box("Image", canvas->object(), {0, 0, 100, 100}).Add<Image>();
        Json fields = Json::Parse(each.fields);
        // Every name in a case has to be a field of the image, as the result of FindField is used
        // unchecked.
        for (const auto& [name, value] : fields.members())
            image.type().FindField(name)->read(static_cast<Object*>(&image), value, Value::LoggingReader());
        image.SetSprite(&bordered);
        image.SetFillAmount(each.amount);
        DrawList list;
        CanvasPainter painter(list);
        image.Paint(painter);
        float area = 0;
        for (size_t i = 0; i < list.indices.size(); i += 3) {
            Vector3 a = list.vertices[list.indices[i]].position;
            Vector3 b = list.vertices[list.indices[i + 1]].position - a;
            Vector3 c = list.vertices[list.indices[i + 2]].position - a;
            // Half the cross product of two edges: (100, 0) and (100, 50) give 2500. The absolute
            // value makes the winding irrelevant, while gaps lower the sum and overlaps raise it.
            area += std::abs(b.x * c.y - b.y * c.x) / 2;
        }
        EXPECT_NEAR(area, each.area, 1) << each.fields;
    }
}

TEST_F(CanvasTest, CanvasesInTheWorldAreHitThroughTheCamera)
{
    SceneObject& view = SceneObject::Create("Camera");
    view.Add<Camera>();
    view.transform().SetPosition({0, 0, -10});
    Author({{"Sign.template.json",
             R"({"name": "Sign", "components": {"Canvas": {"mode": "World"}, "GraphicRaycaster": {}}})"}});
    // The loaded template serves as the model; the clone is what stands in the scene.
    SceneObject& sign = Clone(*Assets::Load<SceneObject>("Sign"));
    // Shrinks 100 canvas units to 1 in the world.
    sign.transform().SetLocalScale(Vector3(0.01f));
    sign.transform().SetPose({2, 0, 5}, Math::Euler({0, 30, 0}));
    SceneObject& wood = SceneObject::Create("Wood", &sign);
    wood.Add<Blot>();
    EXPECT_THAT(Painted(), ElementsAre("Wood"));

    // The wood reaches 50 from its centre, so 45 is still on it and 55 is past its edge. Going
    // through the camera takes in the sign's turn of 30 degrees and the perspective.
    Vector2 seenAt = view.Get<Camera>()->WorldToScreen(wood.transform().ToWorld({45, 45, 0}));
    EXPECT_THAT(At(seenAt), ElementsAre("Wood"));
    seenAt = view.Get<Camera>()->WorldToScreen(wood.transform().ToWorld({55, 0, 0}));
    EXPECT_THAT(At(seenAt), IsEmpty());
    view.transform().SetEuler({0, 180, 0}); // it stands behind
    // A point behind the camera could still be projected onto the screen, so the sign must be
    // ruled out by its depth.
    EXPECT_THAT(At({400, 300}), IsEmpty());
}
