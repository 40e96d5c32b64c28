#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

class Image;
class Sprite;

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
    Ref<SceneObject> _midRay;            // one that goes upwards, a little farther, and stays longer
    float _startRadius = 50;             // in units of the canvas
    float _endRadius = 300;
    float _midRayXtraEndOffset = 10;
    float _burstSpeed = 0.5f; // seconds

    int _midIndex = 0; // of that one
    Vector3 _centre{0};
    float _scale = 0; // of the canvas; 0 before `Init`
};

/// Beside a picture that comes and goes: each time it is another one of a list.
class OnEnableSpriteSwapper : public Component {
public:
    void ShiftSprites();

    void OnEnable() override;
    void OnDisable() override { ShiftSprites(); }

private:
    friend struct Description<OnEnableSpriteSwapper>;

    std::vector<Ref<Sprite>> _sprites;
    Ref<Image> _image;
};
