/*
 * Gathers a guard's mover, eyes, animation and mind in one object through which his states and
 * events act. On waking he remembers his place, joins the park above him and listens for park
 * resets. A reset of that park puts his body back first and then restarts his mind. Targets given
 * through TryMoverSetTarget are checked against the park before the mover hears of them.
 */
#include "characters/guards/ParkGuardNewAI.h"

#include "ai/minds/AIController.h"
#include "characters/guards/ChaseBehaviour.h"
#include "core/messages/ParkMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "player/PlayerCharacter.h"

COMPONENT(ParkGuardNewAI)
    .field("ai", &ParkGuardNewAI::_ai)
    .needs("mover", &ParkGuardNewAI::_mover)
    .field("anim", &ParkGuardNewAI::_anim)
    .needs("fov", &ParkGuardNewAI::_fov)
    .field("stateBlob", &ParkGuardNewAI::_stateBlob)
    .field("blobPosition", &ParkGuardNewAI::_blobPosition)
    .field("blobSleepPosition", &ParkGuardNewAI::_blobSleepPosition)
    .field("stateIcon", &ParkGuardNewAI::_stateIcon);

Routine ParkGuardNewAI::ManualAwake()
{
    // Taken on waking, since ResetGuard returns him to exactly this position and rotation.
    _initialPosition = _mover->position();
    _initialRotation = _mover->rotation();
    _park = GetInParents<IPark>(true);
    if (_park)
        _park->RegisterGuard(*this);
    Messenger::AddPersistentListener<NParkReset, &ParkGuardNewAI::OnParkReset>(this);
    SetStateSprite(nullptr, false);
    co_return;
}

void ParkGuardNewAI::OnParkReset(NParkReset& message)
{
    // Resets of other parks are ignored, and a guard without a park isn't reset by any message.
    if (_park && message.park == _park)
        ResetGuard();
}

void ParkGuardNewAI::ResetGuard()
{
    // The old walk is stopped before he is moved. The eyes then search from the restored place, so
    // that the mind doesn't begin anew with what he saw before.
    _mover->Stop();
    _mover->SetPosition(_initialPosition, _initialRotation, true);
    _fov->SearchForTargets();
    if (_ai)
        _ai->ResetAI();
}

bool ParkGuardNewAI::isChasingPlayer() const
{
    // A missing mind is logged and counts as not chasing.
    if (!_ai)
        Log::Error("AI object is null");
    return _ai && _ai->IsInStateBehaviour<ChaseBehaviour>();
}

bool ParkGuardNewAI::CanSeePlayer(const PlayerCharacter& player) const
{
    return _fov->TryGetVisibleRegistry<PlayerCharacter>(
        [&](PlayerCharacter& each) { return &each == &player; });
}

void ParkGuardNewAI::SetStateSprite(Sprite* icon, bool sleepBlob)
{
    if (!_stateBlob)
        return;
    // A null icon hides the blob and leaves its place and sprite as they were.
    _stateBlob->SetActive(icon);
    // If the chosen place isn't set, the blob stays where it is, but the icon still changes.
    if (SceneObject* place = sleepBlob ? _blobSleepPosition : _blobPosition; icon && place)
        _stateBlob->transform().SetPosition(place->transform().position());
    if (icon && _stateIcon)
        _stateIcon->sprite = icon;
}

void ParkGuardNewAI::SetFovEnabled(bool enabled)
{
    _fov->object().SetActive(enabled);
}

bool ParkGuardNewAI::IsLegalTargetPosition(Vector3 position) const
{
    // Without a park there are no bounds, and every position is legal.
    return !_park || _park->IsLegalGuardPosition(position);
}

bool ParkGuardNewAI::TryMoverSetTarget(Vector3 position)
{
    if (!IsLegalTargetPosition(position))
        return false;
    _mover->SetTarget(position, 0.0f);
    return true;
}
