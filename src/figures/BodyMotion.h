#pragma once

#include "engine/animation/AnimationNames.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <string>
#include <vector>

// What gives solid characters weight.

/// Turns smoothly to where the object above looks, or somebody wants, and leans into the curve.
class TurningBody : public Component {
public:
    float turnTime = 0.3f; // seconds
    float lean = 0.05f;    // degrees for each degree a second, at a walk
    float mostLean = 12;

    /// None lets it look again where the object above does.
    void LookTo(Vector3 direction) { _lookTo = direction; }

    void OnEnable() override;
    void OnLateUpdate() override;

private:
    Vector3 _lookTo{0};
    float _heading = 0;
    float _leaning = 0;
    Vector3 _lastPosition{0};
};

/// Hangs from its object and trails behind when that moves: the end of a scarf, a feather.
class TrailingPart : public Component {
public:
    float length = 0.25f;
    float stiffness = 90; // how strongly it goes back to where it rests
    float drag = 7;       // how much the air holds it
    float flutter = 0.6f; // in the air that streams by
    Vector3 liftsTo{0};   // lies on something, and can only be lifted this way, in the object above

    void OnEnable() override;
    void OnLateUpdate() override;

private:
    Vector3 RestingWay() const;

    Quaternion _rest = Math::identity;
    bool _isRestKnown = false;
    Vector3 _end{0};
    Vector3 _pace{0};
};

/// Lets the animator beside it begin in a certain state, or stand still there as for a portrait.
class StartingPose : public Component {
public:
    AnimationState state;
    AnimationState hands;                  // the second layer's
    AnimationState instrument;             // the last layer's, for who plays one
    std::vector<AnimationParameter> holds; // that are true meanwhile
    float time = 0;                        // in lengths of its clip
    float movementSpeed = 0;
    bool isStill = false;

    void OnStart() override;
};
