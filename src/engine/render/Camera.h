#pragma once

#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Layers.h"
#include "engine/render/gpu/Frustum.h"

#include <optional>

class Texture;

/// Shows the world from where its object stands, looking along the object's forward axis. Several cameras
/// draw over each other, those of a higher depth later. Everything here works without a window too.
class Camera : public Component {
public:
    enum class Background { Sky, Color, Keep, KeepAll }; // Keep clears the depth only
    enum class Sorting { Default, Distance, Depth, Axis };

    /// The one tagged "MainCamera", else the first there is; none when no camera is enabled.
    static Camera* main();
    /// The enabled ones in the order in which they draw.
    static std::vector<Camera*> all();

    float fieldOfView = 50; // from the lower to the upper edge, in degrees
    bool orthographic = false;
    float orthographicSize = 5; // half the height shown
    float nearClip = 0.2f;
    float farClip = 400;
    /// Moves the picture without a turn: 0.5 is half its width or height.
    Vector2 lensShift{0};
    /// The part of the screen that it fills, as shares of it.
    Rect viewport{0, 0, 1, 1};
    float depth = 0;
    LayerMask cullingMask;
    Background background = Background::Sky;
    Color backgroundColor{0, 0, 0, 1};

    /// How see-through things are ordered: by distance, by depth along the view, or along an axis. Those
    /// farther along are drawn first. Default is the distance, or the depth for orthographic cameras.
    Sorting sorting = Sorting::Default;
    Vector3 sortAxis{0, 0, 1};
    /// How solid things are ordered. The nearest first spares painting what they hide, the others the changes between
    /// unlike ones. The picture is the same.
    enum class OpaqueSorting { Default, FrontToBack, NoDistanceSort };
    OpaqueSorting opaqueSorting = OpaqueSorting::Default;

    /// Width by height of the picture; that of the viewport unless set.
    float aspect() const;
    void SetAspect(float aspect) { _aspect = aspect; }

    /// From the world to the camera's own space, where x is right, y up and the view goes along minus z.
    Matrix4 view() const;
    Matrix4 projection() const;
    /// Takes the place of the one that follows from the lens until it is reset.
    void SetProjection(const Matrix4& projection) { _projection = projection; }
    void ResetProjection() { _projection = {}; }
    Frustum frustum(float margin = 0) const { return Frustum(projection() * view(), margin); }

    // Viewport places run from (0, 0) in the lower left to (1, 1); screen places are in pixels; z is the
    // distance along the view, negative behind the camera.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 WorldToScreen(Vector3 world) const;
    /// Starts on the near plane.
    Ray ViewportRay(Vector2 place) const;
    Ray ScreenRay(Vector2 place) const;

    /// Draws what it sees, once, into the texture; without canvases and texts, unless `handIn` hands them in. Those are
    /// then in this picture only.
    void Render(Texture& into, void (*handIn)() = nullptr);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<Camera>;

    std::optional<float> _aspect;
    std::optional<Matrix4> _projection;
};

ENUM_NAMES(Camera::Background, {Camera::Background::Sky, "Sky"}, {Camera::Background::Color, "Color"},
           {Camera::Background::Keep, "Keep"}, {Camera::Background::KeepAll, "KeepAll"})
ENUM_NAMES(Camera::Sorting, {Camera::Sorting::Default, "Default"}, {Camera::Sorting::Distance, "Distance"},
           {Camera::Sorting::Depth, "Depth"}, {Camera::Sorting::Axis, "Axis"})
ENUM_NAMES(Camera::OpaqueSorting, {Camera::OpaqueSorting::Default, "Default"},
           {Camera::OpaqueSorting::FrontToBack, "FrontToBack"},
           {Camera::OpaqueSorting::NoDistanceSort, "NoDistanceSort"})
