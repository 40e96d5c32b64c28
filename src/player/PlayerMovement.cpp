#include "player/PlayerMovement.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"

COMPONENT(PlayerMovement).needs("mover", &PlayerMovement::_mover);

void PlayerMovement::OnCreate()
{
    Messenger::AddPersistentListener<QPlayerIdleTime, &PlayerMovement::OnGetIdleTime>(this);
    Messenger::AddPersistentListener<QPlayerOnMovingObject, &PlayerMovement::OnGetMovingObject>(this);
    Messenger::AddPersistentListener<CPlayerSetMovementBlocker, &PlayerMovement::OnSetMovementBlocker>(this);
    Messenger::AddPersistentListener<CPlayerRemoveMovementBlocker, &PlayerMovement::OnRemoveMovementBlocker>(
        this);
    Messenger::AddPersistentListener<CPlayerToggleTargetOverrider, &PlayerMovement::OnToggleTargetOverrider>(
        this);
    Messenger::AddPersistentListener<NCameraPanner, &PlayerMovement::OnCameraPanner>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &PlayerMovement::OnLevelUnloading>(this);
}

void PlayerMovement::OnGetIdleTime(QPlayerIdleTime& query)
{
    query.idleTime = _mover->idleTime();
}

void PlayerMovement::OnGetMovingObject(QPlayerOnMovingObject& query)
{
    query.currentPlatform = _mover->currentPlatform();
}

void PlayerMovement::OnSetMovementBlocker(CPlayerSetMovementBlocker& command)
{
    _mover->SetMovementBlocker(command.movementBlocker);
}

void PlayerMovement::OnRemoveMovementBlocker(CPlayerRemoveMovementBlocker& command)
{
    _mover->RemoveMovementBlocker(command.movementBlocker);
}

void PlayerMovement::OnToggleTargetOverrider(CPlayerToggleTargetOverrider& command)
{
    if (command.isSetting)
        _mover->SetTargetOverrider(command.targetOverrider);
    else
        _mover->RemoveTargetOverrider(command.targetOverrider);
}

void PlayerMovement::OnCameraPanner(NCameraPanner& message)
{
    constexpr float turnTime = 0.3f;
    if (!message.isStarting) {
        _mover->RemoveMovementBlocker(message.blocker);
        // Back to whom he stood before.
        if (auto before = std::exchange(_rotationBeforePan, {}))
            _mover->TweenRotation(*before, turnTime, true);
        return;
    }
    if (!_rotationBeforePan)
        _rotationBeforePan = Math::ToEuler(Math::LookRotation(_mover->forward()));
    // Now: his mover rests while the camera is away.
    _mover->SetForward(message.blocker->GetForward(_mover->position(), _mover->forward(), {}));
    _mover->Stop();
    _mover->SetMovementBlocker(message.blocker);
}

void PlayerMovement::OnLevelUnloading()
{
    _mover->Stop();
}
