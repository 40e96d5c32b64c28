#pragma once

#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"
#include "engine/object/SceneObject.h"

// For what stays level while its parent turns.

/// Keeps one rotation in the world.
class FixedWorldRotation : public Component {
public:
    enum class DirectionType { StartDirection, FixedAngles, FixedWorldAxis };

    void SetFixedAngle(Vector3 degrees)
    {
        _directionType = DirectionType::FixedAngles;
        _fixedAngle = degrees;
    }

    void OnStart() override;
    void OnLateUpdate() override;

private:
    friend struct Description<FixedWorldRotation>;

    DirectionType _directionType = DirectionType::StartDirection;
    Vector3 _fixedAngle{0};
    Vector3 _fixedWorldAxis{0}; // looked along
    Quaternion _rot = Math::identity;
};

ENUM_NAMES(FixedWorldRotation::DirectionType,
           {FixedWorldRotation::DirectionType::StartDirection, "StartDirection"},
           {FixedWorldRotation::DirectionType::FixedAngles, "FixedAngles"},
           {FixedWorldRotation::DirectionType::FixedWorldAxis, "FixedWorldAxis"})

/// Stays level and as high above its parent as it began.
class FixedRelativeRotAndPos : public Component {
public:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    float _dif = 0;
};
