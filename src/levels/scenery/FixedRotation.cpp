/*
 * Holds objects steady against a turning parent: the target is worked out once in OnStart and
 * applied again in every OnLateUpdate.
 */
#include "levels/scenery/FixedRotation.h"

#include "engine/object/Describe.h"

COMPONENT(FixedWorldRotation)
    .field("directionType", &FixedWorldRotation::_directionType)
    .field("fixedAngle", &FixedWorldRotation::_fixedAngle)
    .field("fixedWorldAxis", &FixedWorldRotation::_fixedWorldAxis);
COMPONENT(FixedRelativeRotAndPos);

void FixedWorldRotation::OnStart()
{
    // The rotation is worked out only here, so SetFixedAngle has to be called before the start to
    // count.
    if (_directionType == DirectionType::StartDirection)
        _rot = transform().rotation();
    else if (_directionType == DirectionType::FixedAngles)
        _rot = Math::Euler(_fixedAngle);
    else if (_directionType == DirectionType::FixedWorldAxis)
        _rot = Math::LookRotation(_fixedWorldAxis);
}

void FixedWorldRotation::OnLateUpdate()
{
    transform().SetRotation(_rot);
}

void FixedRelativeRotAndPos::OnStart()
{
    // Just the height is remembered: at 5 over a parent at 2 it is 3. Sideways the object later
    // sits exactly on its parent.
    if (SceneObject* parent = object().parent())
        _dif = transform().position().y - parent->transform().position().y;
}

void FixedRelativeRotAndPos::OnLateUpdate()
{
    SceneObject* parent = object().parent();
    if (!parent)
        return;
    transform().SetEuler({0, 0, -transform().rotation().z});
    transform().SetPosition(parent->transform().position() + Math::up * _dif);
}
