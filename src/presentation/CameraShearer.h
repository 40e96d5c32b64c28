#pragma once

#include "engine/camera/VirtualCamera.h"

class Camera;
class CameraShearer;
class ShearFramingTransposer;

/// The settings of a `CameraShearer`, to go from some to others.
struct CameraShearerData {
    float verticalAngle = 0;
    float horisontalAngle = 0;
    float fov = 0;
    float heightAtFocus = 0;

    void SetData(const CameraShearer& shearer);
    static CameraShearerData Lerp(const CameraShearerData& from, const CameraShearerData& to, float t);
    std::string ToText() const;
};

/// Shears a camera's picture by two angles about its own object, which stays where it is in the picture. It
/// drives a plain camera, a virtual one, or both; those on or below its object unless set.
class CameraShearer : public Component {
public:
    float verticalAngle() const { return _verticalAngle; }
    float horisontalAngle() const { return _horisontalAngle; }
    float heightAtFocus() const { return _heightAtFocus; }
    float fov() const;
    void SetFov(float degrees);

    void SetValues(const CameraShearerData& data);
    void TriggerUpdate();

    /// The sheared projection, and where its camera must stand.
    static Matrix4 Sheer(Matrix4 projection, float horizontal, float vertical, float distance, float aspect,
                         float fov, Vector3& cameraPosition);

    void OnLateUpdate() override { TriggerUpdate(); }
    void OnDisable() override;

private:
    friend struct Description<CameraShearer>;

    void ShearCameraItself();
    void ShearVirtualCamera();

    float _verticalAngle = 0; // degrees
    float _horisontalAngle = 0;
    float _heightAtFocus = 1; // of the picture, in the world
    Ref<Camera> _camera;
    Ref<VirtualCamera> _virtualCamera;
    bool _setVirtualCameraTransfposer = true; // makes the virtual camera follow this object
};

/// Tells a tool how high the picture is where a virtual camera looks.
class CameraShearerGizmo : public Component {
public:
    /// At what it follows; 10 without one.
    float heightAtFocus() const;

private:
    friend struct Description<CameraShearerGizmo>;

    Ref<Camera> _camera;
    Ref<VirtualCamera> _virtualCamera;
};

/// Beside a virtual camera that frames: tells and sets the shift of its lens as angles.
class VirtualCameraShearer : public Component {
public:
    float horisontalAngle() const { return angles().x; } // degrees
    float verticalAngle() const { return angles().y; }
    void SetHorisontalAngle(float degrees) { SetAngles({degrees, verticalAngle()}); }
    void SetVerticalAngle(float degrees) { SetAngles({horisontalAngle(), degrees}); }

    float distance() const;
    void SetDistance(float distance);
    float heightAtFocus() const;
    void SetHeightAtFocus(float height);
    float fov() const;
    void SetFov(float degrees);

private:
    friend struct Description<VirtualCameraShearer>;

    VirtualCamera& virtualCamera() const;
    ShearFramingTransposer& framing() const;
    Vector2 angles() const;
    void SetAngles(Vector2 degrees);

    bool _fovSetHeight = false; // a new field of view changes the height at the focus, not the distance
};
