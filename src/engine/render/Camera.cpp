/*
 * Turns a camera's lens settings and its object's pose into matrices, and uses these to lead
 * between the world, the viewport and the screen's pixels. Enabled cameras stand in one list for
 * the run and leave it when disabled; both the main camera and the drawing order are taken from
 * it. Points go through the view and then the projection, and rays go back through the inverse of
 * the same product, so a change to either matrix affects both directions alike.
 */
#include "engine/render/Camera.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"

#include <algorithm>
#include <cmath>

COMPONENT(Camera)
    .field("fieldOfView", &Camera::fieldOfView)
    .field("orthographic", &Camera::orthographic)
    .field("orthographicSize", &Camera::orthographicSize)
    .field("nearClip", &Camera::nearClip)
    .field("farClip", &Camera::farClip)
    .field("lensShift", &Camera::lensShift)
    .field("viewport", &Camera::viewport)
    .field("depth", &Camera::depth)
    .field("cullingMask", &Camera::cullingMask)
    .field("background", &Camera::background)
    .field("backgroundColor", &Camera::backgroundColor)
    .field("sorting", &Camera::sorting)
    .field("sortAxis", &Camera::sortAxis)
    .field("opaqueSorting", &Camera::opaqueSorting);

static PerRun<std::vector<Camera*>> cameras; // in the order of enabling

void Camera::OnEnable()
{
    cameras->push_back(this);
}

void Camera::OnDisable()
{
    std::erase(*cameras, this);
}

Camera* Camera::main()
{
    for (Camera* each : *cameras)
        if (each->object().tag() == "MainCamera")
            return each;
    return cameras->empty() ? nullptr : cameras->front();
}

std::vector<Camera*> Camera::all()
{
    // Sorts a copy, since main() relies on the order of enabling. The stable sort keeps that order
    // among cameras of equal depth.
    std::vector<Camera*> sorted = *cameras;
    std::stable_sort(sorted.begin(), sorted.end(), [](Camera* a, Camera* b) { return a->depth < b->depth; });
    return sorted;
}

float Camera::aspect() const
{
    if (_aspect)
        return *_aspect;
    // Half the width of a 1600 by 900 screen gives 1.78 * 0.5 = 0.89. An empty viewport gives 1
    // instead of a division by zero.
    return viewport.width > 0 && viewport.height > 0 ? Screen::aspect() * viewport.width / viewport.height
                                                     : 1;
}

Matrix4 Camera::view() const
{
    Matrix4 view = glm::inverse(Math::Pose(transform().position(), transform().rotation()));
    // The object looks along plus z but the projection expects minus z, so the row that yields z
    // is negated.
    for (int column = 0; column < 4; ++column)
        view[column][2] = -view[column][2];
    return view;
}

Matrix4 Camera::projection() const
{
    if (_projection)
        return *_projection;
    Matrix4 result(0);
    float depth = std::max(farClip - nearClip, 1e-4f);
    if (orthographic) {
        float height = std::max(orthographicSize, 1e-4f);
        result[0][0] = 1 / (height * aspect());
        result[1][1] = 1 / height;
        result[2][2] = -2 / depth;
        // The picture is two units wide here, so a shift of 0.5 moves what is seen by 1, half the
        // width, to the left.
        result[3][0] = -2 * lensShift.x;
        result[3][1] = -2 * lensShift.y;
        result[3][2] = -(farClip + nearClip) / depth;
        result[3][3] = 1;
    } else {
        float height = std::tan(glm::radians(std::clamp(fieldOfView, 0.01f, 179.0f)) / 2);
        result[0][0] = 1 / (height * aspect());
        result[1][1] = 1 / height;
        // Stands in the column for z: the division by w, which is -z, leaves the same constant -2
        // * lensShift as in the orthographic case.
        result[2][0] = 2 * lensShift.x;
        result[2][1] = 2 * lensShift.y;
        result[2][2] = -(farClip + nearClip) / depth;
        result[2][3] = -1;
        result[3][2] = -2 * farClip * nearClip / depth;
    }
    return result;
}

Vector3 Camera::WorldToViewport(Vector3 world) const
{
    Vector4 seen = view() * Vector4(world, 1);
    Vector4 clip = projection() * seen;
    // In perspective w is 0 for points in the camera's own plane; a tiny number keeps the division
    // finite.
    float w = clip.w == 0 ? 1e-6f : clip.w;
    return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, -seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 world) const
{
    Vector3 place = WorldToViewport(world);
    return {(viewport.x + place.x * viewport.width) * float(Screen::width()),
            (viewport.y + place.y * viewport.height) * float(Screen::height()), place.z};
}

/// From pixels of the screen to shares of the camera's part of it.
static Vector2 ScreenToViewport(const Rect& viewport, Vector2 place)
{
    Vector2 size = viewport.size() * Screen::size();
    // A viewport without size has no shares to give, so its middle is the answer.
    return size.x > 0 && size.y > 0 ? (place - Vector2(viewport.x, viewport.y) * Screen::size()) / size
                                    : Vector2(0.5f);
}

Ray Camera::ViewportRay(Vector2 place) const
{
    Matrix4 fromClip = glm::inverse(projection() * view());
    auto at = [&](float depth) {
        Vector4 point = fromClip * Vector4(place.x * 2 - 1, place.y * 2 - 1, depth, 1);
        return Vector3(point) / point.w;
    };
    // Depth -1 is the near plane. The second point, at depth 0, lies between the planes and only
    // serves for the direction.
    Vector3 origin = at(-1);
    return {origin, Math::Normalize(at(0) - origin)};
}

Ray Camera::ScreenRay(Vector2 place) const
{
    return ViewportRay(ScreenToViewport(viewport, place));
}
