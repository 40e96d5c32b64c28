#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Rays that burst out of a place on a screen and fade.
class ShineRays : public Component {
public:
    /// Lays the rays in a circle around the target, as large as the screen wants it now.
    void Init();
    /// One burst. Nothing before `Init`.
    void Shine();

    void OnCreate() override;

private:
    friend struct Description<ShineRays>;

    Vector3 GetOffset(float angle, float radius) const;

    Ref<SceneObject> _target;
    std::vector<Ref<SceneObject>> _rays; // pictures that point up, each with a canvas group
    Ref<SceneObject> _midRay;            // one that goes farther and stays longer
    float _startRadius = 50;             // in units of the canvas
    float _endRadius = 300;
    float _midRayXtraEndOffset = 10;
    float _burstSpeed = 0.5f; // seconds

    Vector3 _centre{0};
    float _scale = 0; // of the canvas; 0 before `Init`
};
