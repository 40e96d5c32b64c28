#pragma once

#include "engine/camera/VirtualCamera.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Layers.h"

class Collider;
class TargetGroup;

/// Keeps the camera at an offset from what it follows.
class CameraFollow : public CameraStage {
public:
    Vector3 offset{0, 0, -10};
    Vector3 damping{1, 1, 1};     // seconds to catch up, along the axes of the offset
    bool turnsWithTarget = false; // else the offset is in the world

    Order when() const override { return Order::Body; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};

/// Turns the camera to what it looks at.
class CameraLookAt : public CameraStage {
public:
    Vector3 offset{0}; // in the world, from what it looks at
    float damping = 0; // seconds to catch up

    Order when() const override { return Order::Aim; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};

/// Looks down on what it follows, and more steeply where the ground would hide it.
class CameraTilt : public CameraStage {
public:
    float angle = 20; // below the horizon
    float steepest = 60;
    float clearance = 0.5f; // from the ground to the line of sight
    float height = 1.2f;    // of what must be seen, above what it follows
    float damping = 1;      // seconds to tilt
    LayerMask ground;
    float smallestLand = 12; // what is smaller doesn't count: it grows pale instead

    Order when() const override { return Order::Aim; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;

private:
    bool IsLand(const Collider& collider) const;
    float FindFreeAngle(Vector3 seen, float heading, float distance) const;
};

/// Moves the camera, without turning it, so that what it follows keeps its place in the picture and its
/// distance. A target group is kept in view as a whole.
class CameraFraming : public CameraStage {
public:
    enum class GroupFit { Horizontal, Vertical, HorizontalAndVertical, None };
    enum class Adjustment { ZoomOnly, DollyOnly, DollyThenZoom };

    Vector3 offset{0}; // from what it follows, in that one's own space
    float distance = 10;
    Vector3 damping{1, 1, 1};       // seconds to catch up, along the camera's axes
    bool followsTurns = true;       // the camera's own turns lead it around its target without damping
    Vector2 place{0.5f, 0.5f};      // in the picture, from its lower left
    Vector2 deadZone{0, 0};         // share of the picture in which the target moves freely
    float deadZoneDepth = 0;        // and how far it does so along the view
    Vector2 softZone{0.8f, 0.8f};   // share of the picture that it never leaves
    bool unlimitedSoftZone = false; // it may leave the picture
    Vector2 bias{0};                // of the soft zone against the dead one, -0.5 to 0.5

    /// When it comes into play, the target is in its place at once; else it may be anywhere in the dead zone.
    bool centerOnActivate = true;

    // It shows where the target will be, if it goes on like that.
    float lookaheadTime = 0;      // seconds from now
    float lookaheadSmoothing = 0; // seconds in which it believes in a change of pace
    bool lookaheadIgnoresHeight = false;

    GroupFit groupFit = GroupFit::HorizontalAndVertical;
    Adjustment adjustment = Adjustment::DollyOnly; // how a group fits in
    float groupSize = 0.8f;                        // share of the picture that it fills
    float maxDollyIn = 0;                          // from `distance`
    float maxDollyOut = 5000;
    Vector2 distanceRange{1, 5000};
    Vector2 fieldOfViewRange{3, 60};
    Vector2 orthographicSizeRange{1, 5000}; // for a picture without perspective, which can only zoom

    /// What it framed last.
    Vector3 trackedPoint() const { return _trackedPoint; }

    Order when() const override { return Order::Framing; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;

private:
    Vector3 LookAhead(Vector3 point, float delta);
    float FitGroup(const TargetGroup& group, CameraState& state, bool isOrthographic, float aspect,
                   float delta);

    Ref<SceneObject> _target;
    Vector3 _lastPoint{0};
    Vector3 _pace{0}; // units a second
    Vector3 _trackedPoint{0};
    Quaternion _lastRotation = Math::identity;
    float _fieldOfView = 0;
    float _orthographicSize = 0;
};

ENUM_NAMES(CameraFraming::GroupFit, {CameraFraming::GroupFit::Horizontal, "Horizontal"},
           {CameraFraming::GroupFit::Vertical, "Vertical"},
           {CameraFraming::GroupFit::HorizontalAndVertical, "HorizontalAndVertical"},
           {CameraFraming::GroupFit::None, "None"})
ENUM_NAMES(CameraFraming::Adjustment, {CameraFraming::Adjustment::ZoomOnly, "ZoomOnly"},
           {CameraFraming::Adjustment::DollyOnly, "DollyOnly"},
           {CameraFraming::Adjustment::DollyThenZoom, "DollyThenZoom"})

/// Keeps the camera inside a box in the world.
class CameraLimits : public CameraStage {
public:
    Vector3 least{-1e6f};
    Vector3 most{1e6f};
    /// Keeps the picture's left and right there, too, at the depth of whom it follows: a room's walls frame it. So much of
    /// the picture may lie outside.
    bool holdsPicture = false;
    float outside = 0.08f;

    Order when() const override { return Order::Final; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};
