/*
 * Saves and restores places and walking goals. Two savers work through a CharacterMover and need
 * one; PositionSaver works on its own transform and tells a platform or mover if it has one.
 */
#include "movement/mover/MoverSavers.h"

#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"
#include "movement/navigation/MovingPlatform.h"

COMPONENT(CharacterMoverPositionAndRotationSaver)
    .base<Saver>()
    .needs("mover", &CharacterMoverPositionAndRotationSaver::_mover);
COMPONENT(CharacterMoverTargetSaver).base<Saver>().needs("mover", &CharacterMoverTargetSaver::_mover);
COMPONENT(PositionSaver)
    .base<Saver>()
    .field("movingPlatform", &PositionSaver::_movingPlatform)
    .field("mover", &PositionSaver::_mover);

void CharacterMoverPositionAndRotationSaver::Save(SaveData& data)
{
    if (!_mover)
        return;
    data.SetVector3("position", _mover->position());
    data.SetQuaternion("rotation", _mover->rotation());
}

void CharacterMoverPositionAndRotationSaver::Load(const SaveData& data)
{
    // The mover is asked to drop its target, so that it doesn't walk on to a goal from before
    // loading.
    _mover->SetPosition(data.GetVector3("position"), data.GetQuaternion("rotation"), true);
}

void CharacterMoverTargetSaver::Save(SaveData& data)
{
    if (!_mover)
        return;
    data.SetBool("hasTarget", _mover->hasTarget());
    // Written even without a target; Load reads it only when hasTarget is true.
    data.SetVector3("target", _mover->targetPos());
}

void CharacterMoverTargetSaver::Load(const SaveData& data)
{
    if (data.GetBool("hasTarget"))
        _mover->SetTarget(data.GetVector3("target"));
}

void PositionSaver::Save(SaveData& data)
{
    data.SetVector3("position", transform().position());
}

void PositionSaver::Load(const SaveData& data)
{
    transform().SetPosition(data.GetVector3("position"));
    // Comes after the transform has been set, so the platform is already at its loaded place.
    if (_movingPlatform)
        _movingPlatform->ResetVelocity();
    // No rotation is saved here, so the mover is given the identity.
    if (_mover)
        _mover->SetPosition(transform().position(), Math::identity, true);
}
