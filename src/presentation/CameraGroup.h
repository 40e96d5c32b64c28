#pragma once

#include "engine/object/Component.h"

/// Beside a target group: all such groups in all scenes frame the same things, ten at most.
class CameraGroupController : public Component {
public:
    static constexpr int TARGET_COUNT = 10;

    /// Nothing when it is one already.
    static void AddTarget(SceneObject& target, float weight, float radius);
    static void RemoveTarget(SceneObject& target);

    void OnStart() override;
};

/// Is framed while enabled.
class AddToCameraGroup : public Component {
public:
    void OnEnable() override { CameraGroupController::AddTarget(object(), _weight, _radius); }
    void OnDisable() override { CameraGroupController::RemoveTarget(object()); }

private:
    friend struct Description<AddToCameraGroup>;

    float _weight = 1;
    float _radius = 1;
};
