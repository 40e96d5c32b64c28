#include "player/PlayerCharacter.h"

#include "core/contracts/ComponentSetTrigger.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveData.h"
#include "engine/object/Describe.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerInput.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "player/music/PlayerTuneController.h"
#include "presentation/MainVirtualCamera.h"

COMPONENT(PlayerCharacter)
    .needs("mover", &PlayerCharacter::_mover)
    .needs("interactor", &PlayerCharacter::_interactor)
    .needs("inputController", &PlayerCharacter::_inputController)
    .needs("interactionBlocker", &PlayerCharacter::_interactionBlocker)
    .field("lightDettector", &PlayerCharacter::_lightDettector);

template <class Message, auto handler>
static void Hear(PlayerCharacter* hero)
{
    Messenger::AddPersistentListener<Message, handler>(hero);
}

void PlayerCharacter::OnCreate()
{
    Hear<QGetPlayer, &PlayerCharacter::OnGetPlayer>(this);
    Hear<QPlayerPosition, &PlayerCharacter::OnGetPosition>(this);
    Hear<CPlayerLoadPosition, &PlayerCharacter::OnLoadPosition>(this);
    Hear<CTeleportPlayer, &PlayerCharacter::OnTeleport>(this);
    Hear<CLevelSave, &PlayerCharacter::Save>(this);
}

void PlayerCharacter::OnEnable()
{
    RegistryComponent::OnEnable();
    CharacterMover::Register(&object(), _mover);
    Register(&_interactor->object(), this); // who meets his hands has met him
    CharacterMover::Register(&_interactor->object(), _mover);
    _inputController->EnableInput();
}

void PlayerCharacter::OnDisable()
{
    UnregisterAll(this);
    CharacterMover::UnregisterAll(_mover);
    _inputController->DisableInput();
}

// ---- What it does ----

bool PlayerCharacter::isOnPlatform() const
{
    return _mover->currentPlatform();
}

bool PlayerCharacter::isInLight() const
{
    return _lightDettector && _lightDettector->count() > 0;
}

void PlayerCharacter::Teleport(Vector3 position, std::optional<Quaternion> rotation)
{
    _interactor->Release(true);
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
    if (_mover->position() != _playerPosPrev)
        TellPosition();
}

// ---- Saving ----

void PlayerCharacter::SetTune(Tune tune)
{
    if (auto* tunes = GetInChildren<PlayerTuneController>(true))
        tunes->SetSelectedTune(tune);
}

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
    query.safeSavePosition =
        _inputController->isOnThreshold() ? _inputController->arrivedAt() : _mover->safeSavePosition();
}

void PlayerCharacter::OnTeleport(CTeleportPlayer& command)
{
    Teleport(command.position, command.rotation);
}
