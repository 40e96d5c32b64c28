#include "player/PlayerCharacter.h"

#include "ai/navigation/MovingPlatform.h"
#include "core/level/GameManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveData.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "player/PlayerInput.h"
#include "player/mover/CharacterMoverNavmesh.h"
#include "presentation/MainVirtualCamera.h"

COMPONENT(PlayerCharacter)
    .field("mover", &PlayerCharacter::_mover)
    .field("inputController", &PlayerCharacter::_inputController)
    .field("interactionBlocker", &PlayerCharacter::_interactionBlocker)
    .field("jumpMarker", &PlayerCharacter::_jumpMarker)
    .field("jumpMarkerSprite", &PlayerCharacter::_jumpMarkerSprite);

template <class Message, auto handler>
static void Hear(PlayerCharacter* hero)
{
    Messenger::AddPersistentListener<Message, handler>(hero);
}

void PlayerCharacter::OnCreate()
{
    Hear<QGetPlayer, &PlayerCharacter::OnGetPlayer>(this);
    Hear<QPlayerPosition, &PlayerCharacter::OnGetPosition>(this);
    Hear<QPlayerIdleTime, &PlayerCharacter::OnGetIdleTime>(this);
    Hear<QPlayerOnMovingObject, &PlayerCharacter::OnGetMovingObject>(this);
    Hear<CPlayerLoadPosition, &PlayerCharacter::OnLoadPosition>(this);
    Hear<CTeleportPlayer, &PlayerCharacter::OnTeleport>(this);
    Hear<CPlayerSetMovementBlocker, &PlayerCharacter::OnSetMovementBlocker>(this);
    Hear<CPlayerRemoveMovementBlocker, &PlayerCharacter::OnRemoveMovementBlocker>(this);
    Hear<CPlayerToggleTargetOverrider, &PlayerCharacter::OnToggleTargetOverrider>(this);
    Hear<CPlayerAllowJump, &PlayerCharacter::OnAllowJump>(this);
    Hear<NCameraPanner, &PlayerCharacter::OnCameraPanner>(this);
    Hear<NDialoguePanelOpened, &PlayerCharacter::OnDialoguePanelOpened>(this);
    Hear<NDialoguePanelClosed, &PlayerCharacter::OnDialoguePanelClosed>(this);
    Hear<NPopupChangedShowing, &PlayerCharacter::OnPopupChangedShowing>(this);
    Hear<NLevelUnloading, &PlayerCharacter::OnLevelUnloading>(this);
    Hear<CLevelSave, &PlayerCharacter::Save>(this);
    _mover->onIsJumpingChanged().Add(this, &PlayerCharacter::OnJumpingChanged);
}

void PlayerCharacter::OnEnable()
{
    RegistryComponent::OnEnable();
    CharacterMover::Register(&object(), _mover);
    if (_inputController)
        _inputController->EnableInput();
}

void PlayerCharacter::OnDisable()
{
    RegistryComponent::OnDisable();
    CharacterMover::Unregister(&object());
    if (_inputController)
        _inputController->DisableInput();
}

// ---- What it does ----

bool PlayerCharacter::isOnPlatform() const
{
    return _mover->currentPlatform();
}

void PlayerCharacter::SetSprinting(bool sprinting)
{
    _mover->SetSprinting(sprinting);
}

void PlayerCharacter::OnJumpInput()
{
    if (_canJump && !_mover->hasPositionOverrider() && !_mover->hasTargetOverrider())
        _mover->DoJump(_mover->forward());
}

void PlayerCharacter::Teleport(Vector3 position, std::optional<Quaternion> rotation)
{
    _mover->RemoveAllPositionOverriders();
    _mover->SetPosition(position, rotation.value_or(_mover->rotation()), true);
    TellPosition();
    if (VirtualCamera* camera = MainVirtualCamera::camera())
        camera->Step(10); // long enough to settle
}

void PlayerCharacter::TellPosition()
{
    _playerPosPrev = _mover->position();
    Messenger::Dispatch(NPlayerPositionChange{.position = _playerPosPrev});
}

void PlayerCharacter::OnLateUpdate()
{
    if (GameManager::ShuldBePaused(true))
        return;
    bool canJumpAhead = ShowJumpMarker();
    if (_mover->position() != _playerPosPrev)
        TellPosition();
    if (canJumpAhead)
        Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = MobileInteractTypes::Jump});
    Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = MobileInteractTypes::None});
}

bool PlayerCharacter::ShowJumpMarker()
{
    Vector3 target;
    bool isShown = _mover->TryGetJumpTarget(target);
    if (!_jumpMarker)
        return isShown;
    if (isShown)
        _jumpMarker->transform().SetPosition(target);
    if (isShown && _jumpMarkerSprite)
        _jumpMarkerSprite->flipX = _mover->forward().x < 0;
    _jumpMarker->SetActive(isShown);
    return isShown;
}

void PlayerCharacter::OnJumpingChanged(bool isJumping)
{
    if (!isJumping)
        Messenger::Dispatch(NPlayerJumped{.movingPlatform = _mover->currentPlatform()});
}

// ---- Saving ----

void PlayerCharacter::Save()
{
    JSONSaveData record(PersistentDataManager::playerData());
    record.SetVector3("Position", _mover->position());
    record.SetQuaternion("Rotation", _mover->rotation());
}

void PlayerCharacter::Load()
{
    ImmutableJSONSaveData record(PersistentDataManager::playerData());
    _mover->SetPosition(record.GetVector3("Position"), record.GetQuaternion("Rotation"), true);
    _playerPosPrev = _mover->position();
}

void PlayerCharacter::OnLoadPosition(CPlayerLoadPosition& command)
{
    Load();
    Teleport(command.position, command.rotation);
}

// ---- What others ask and command ----

void PlayerCharacter::OnGetPlayer(QGetPlayer& query)
{
    query.player = this;
}

void PlayerCharacter::OnGetPosition(QPlayerPosition& query)
{
    query.position = transform().position();
    query.safeSavePosition = _mover->safeSavePosition();
}

void PlayerCharacter::OnGetIdleTime(QPlayerIdleTime& query)
{
    query.idleTime = _mover->idleTime();
}

void PlayerCharacter::OnGetMovingObject(QPlayerOnMovingObject& query)
{
    query.currentPlatform = _mover->currentPlatform();
}

void PlayerCharacter::OnTeleport(CTeleportPlayer& command)
{
    Teleport(command.position, command.rotation);
}

void PlayerCharacter::OnSetMovementBlocker(CPlayerSetMovementBlocker& command)
{
    _mover->SetMovementBlocker(command.movementBlocker);
}

void PlayerCharacter::OnRemoveMovementBlocker(CPlayerRemoveMovementBlocker& command)
{
    _mover->RemoveMovementBlocker(command.movementBlocker);
}

void PlayerCharacter::OnToggleTargetOverrider(CPlayerToggleTargetOverrider& command)
{
    if (command.isSetting)
        _mover->SetTargetOverrider(command.targetOverrider);
    else
        _mover->RemoveTargetOverrider(command.targetOverrider);
}

void PlayerCharacter::OnAllowJump(CPlayerAllowJump& command)
{
    _canJump = command.canJump;
}

void PlayerCharacter::OnCameraPanner(NCameraPanner& message)
{
    if (!message.isStarting)
        return _mover->RemoveMovementBlocker(message.blocker);
    _mover->Stop();
    _mover->SetMovementBlocker(message.blocker);
}

void PlayerCharacter::OnDialoguePanelOpened()
{
    if (!std::exchange(_isInCriticalDialogue, true))
        _interactionBlocker->AddInteractionBlocker(&_allInteractionBlocker);
}

void PlayerCharacter::OnDialoguePanelClosed()
{
    if (std::exchange(_isInCriticalDialogue, false))
        _interactionBlocker->RemoveInteractionBlocker(&_allInteractionBlocker);
}

void PlayerCharacter::OnPopupChangedShowing(NPopupChangedShowing& message)
{
    if (!message.stopPlayerInput)
        return;
    if (message.isShowing)
        _interactionBlocker->AddInteractionBlocker(&_allInteractionBlocker);
    else
        _interactionBlocker->RemoveInteractionBlocker(&_allInteractionBlocker);
}

void PlayerCharacter::OnLevelUnloading()
{
    _mover->Stop();
}
