#pragma once

#include "engine/camera/CameraStages.h"

/// The framing of the cameras through which the game is played. `ShearCamera` goes with it.
class ShearFramingTransposer : public CameraFraming {
public:
    ShearFramingTransposer()
    {
        adjustment = Adjustment::ZoomOnly;
        maxDollyIn = 5000;
    }

    /// That of a virtual camera's object, made when there is none.
    static ShearFramingTransposer& Of(SceneObject& camera);

    // Kept for tools; framing doesn't read them.
    float horisontalAngle = 0;
    float verticalAngle = 0;

    /// Brings values that make no sense into their limits. Whoever edits them calls it.
    void Validate();

    // The dead and the soft zone as parts of the picture, from its lower left.
    Rect softGuideRect() const;
    Rect hardGuideRect() const;
    void SetSoftGuideRect(Rect rect);
    void SetHardGuideRect(Rect rect);

    void OnCreate() override { Validate(); }
};

/// Shears the picture in place of turning the camera: it looks along one fixed direction, so that what stands
/// upright is upright in the picture, while the framed point keeps its place.
class ShearCamera : public CameraStage {
public:
    Vector3 targetForward{0, 0, 1};

    // Of the picture: changing the field of view keeps its height at the focus, by the distance.
    float fieldOfView() const;
    void SetFieldOfView(float degrees);
    float heightAtFocus() const;
    void SetHeightAtFocus(float height);

    Order when() const override { return Order::Final; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;

private:
    ShearFramingTransposer& framing() const { return ShearFramingTransposer::Of(object()); }
};
