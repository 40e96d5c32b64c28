/*
 * Queues lines and texts with the time at which they end, and draws them through a single
 * DebugDraw component. The public functions only append to its lists, and Present makes the
 * component when the first entry comes. Its late update then builds two draw lists from scratch,
 * one in world space and one in pixels, submits them and drops what has ended.
 */
#include "core/utils/DrawUtils.h"

#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/text/TextLayout.h"

#include <algorithm>

/// Draws them anew in each frame.
struct DebugDraw : Component {
    struct Line {
        Vector3 start, end;
        Color color;
        bool depthTest;
        double until;
    };
    struct Text {
        Vector3 position; // from the object, when it has one
        std::string text;
        Color color;
        float size;
        double until;
        // Tells a text whose object has gone from one that never had an object, as the reference
        // is empty in both cases.
        bool isAttached = false;
        Ref<SceneObject> object = nullptr;
    };

    void OnLateUpdate() override
    {
        _inWorld.Clear();
        _onScreen.Clear();
        if (const Camera* camera = Camera::main()) {
            for (const Line& each : lines)
                Add(each, *camera);
            for (const Text& each : texts)
                Add(each, *camera);
            Drawing::InWorld(_inWorld, Matrix4(1), DrawUtils::lineLayer);
            Drawing::OnScreen(_onScreen);
        }
        // Comes after the drawing, so that an entry with a duration of 0 is still shown once. It
        // also runs without a camera, so ended entries don't pile up.
        std::erase_if(lines, [](const Line& each) { return each.until <= Time::now(); });
        std::erase_if(texts, [](const Text& each) {
            return each.until <= Time::now() || (each.isAttached && !each.object);
        });
    }

    std::vector<Line> lines;
    std::vector<Text> texts;

private:
    void Add(const Line& line, const Camera& camera)
    {
        constexpr float thickness = 0.0015f; // one metre away
        Vector3 eye = camera.transform().position();
        // At a right angle to both the line and the view, so the flat strip faces the camera.
        // Widening each end by its distance keeps the line equally thick in the picture: 10 metres
        // away it reaches 0.015 to either side.
        Vector3 side = Math::Normalize(glm::cross(line.end - line.start, eye - line.start)) * thickness;
        Vector3 atStart = side * glm::distance(eye, line.start), atEnd = side * glm::distance(eye, line.end);
        Vector3 corners[] = {line.start - atStart, line.start + atStart, line.end + atEnd, line.end - atEnd};
        if (!line.depthTest)
            for (Vector3& corner : corners) {
                corner = camera.WorldToScreen(corner);
                // One corner behind the camera drops the whole line. Nothing has been added to a
                // list yet, so no unfinished part stays behind.
                if (corner.z <= 0) // behind the camera
                    return;
                corner.z = 0;
            }

        DrawList& list = line.depthTest ? _inWorld : _onScreen;
        // Both starting points are taken before anything is appended. In a list that has 8
        // vertices, the two triangles become 8, 9, 10 and 8, 10, 11.
        auto first = uint32_t(list.vertices.size());
        list.parts.push_back({.firstIndex = uint32_t(list.indices.size()), .indexCount = 6});
        for (Vector3 corner : corners)
            list.vertices.push_back({corner, {}, line.color});
        for (uint32_t corner : {0, 1, 2, 0, 2, 3})
            list.indices.push_back(first + corner);
    }

    void Add(const Text& text, const Camera& camera)
    {
        // Without this, a text whose object went during its time would be drawn at the world's
        // origin for a frame, since its own position is zero.
        if (text.isAttached && !text.object)
            return;
        Vector3 place = text.position;
        if (text.object)
            place += text.object->transform().position();
        place = camera.WorldToScreen(place);
        if (place.z <= 0)
            return;
        TextLayout layout;
        layout.Read(ReadPlain(text.text), Font::Default());
        // The box has no size, so centring puts the text around the projected point. Wrapping is
        // off because there is no width to wrap to.
        layout.Arrange(
            {.size = text.size, .align = TextAlign::Center, .anchor = TextAnchor::Middle, .wraps = false},
            {place.x, place.y, 0, 0});
        layout.Draw(_onScreen, text.color, {0, 0, 0, 1}, {}, layout.characterCount());
    }

    DrawList _inWorld, _onScreen;
};
COMPONENT(DebugDraw).order(10002); // when the camera is in its place

static PerRun<Ref<DebugDraw>> present;

static DebugDraw& Present()
{
    // The reference is empty at first and again once the component is destroyed; a new holder is
    // then made. Scenes::Keep has to do with the holder, so the lists live as long as it does.
    if (!*present) {
        SceneObject& holder = SceneObject::Create("Debug Draw");
        Scenes::Keep(holder);
        *present = &holder.Add<DebugDraw>();
    }
    return **present;
}

void DrawUtils::DrawLine(Vector3 start, Vector3 end, Color color, float duration, bool depthTest)
{
    Present().lines.push_back({start, end, color, depthTest, Time::now() + duration});
}

void DrawUtils::DrawRay(Vector3 start, Vector3 way, Color color, float duration, bool depthTest)
{
    DrawLine(start, start + way, color, duration, depthTest);
}

void DrawUtils::DrawText(Vector3 position, std::string text, float duration, Color color, float size)
{
    Present().texts.push_back({position, std::move(text), color, size, Time::now() + duration});
}

void DrawUtils::DrawText(SceneObject& object, std::string text, float duration, Color color, float size)
{
    Present().texts.push_back(
        {Math::zero, std::move(text), color, size, Time::now() + duration, true, &object});
}
