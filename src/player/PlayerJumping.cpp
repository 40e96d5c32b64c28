#include "player/PlayerJumping.h"

#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/interaction/OrvanelInteractor3D.h"

COMPONENT(PlayerJumping)
    .needs("mover", &PlayerJumping::_mover)
    .needs("interactor", &PlayerJumping::_interactor)
    .field("jumpMarker", &PlayerJumping::_jumpMarker)
    .field("jumpMarkerSprite", &PlayerJumping::_jumpMarkerSprite);

void PlayerJumping::OnCreate()
{
    Messenger::AddPersistentListener<CPlayerAllowJump, &PlayerJumping::OnAllowJump>(this);
    _mover->onIsJumpingChanged().Add(this, &PlayerJumping::OnJumpingChanged);
}

void PlayerJumping::OnAllowJump(CPlayerAllowJump& command)
{
    _canJump = command.canJump;
}

void PlayerJumping::OnJumpInput()
{
    if (_mover->hasPositionOverrider() || _mover->hasTargetOverrider() || _interactor->isInPickupAnimation())
        return;
    if (_interactor->TriggerClimb(_mover->forward()))
        return;
    if (_canJump)
        _mover->DoJump(_mover->forward());
    if (_mover->isJumping())
        _mover->SetNullTarget(); // else he might walk back from where he lands
}

void PlayerJumping::OnJumpingChanged(bool isJumping)
{
    if (isJumping)
        Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::Jump);
    else
        Messenger::Dispatch(NPlayerJumped{.movingPlatform = _mover->currentPlatform()});
}

void PlayerJumping::OnLateUpdate()
{
    if (!GameManager::ShuldBePaused(true))
        ShowJumpMarker();
}

void PlayerJumping::ShowJumpMarker()
{
    Vector3 target;
    _isJumpShown = _mover->TryGetJumpTarget(target) && !_interactor->currentGrabable();
    if (!_jumpMarker)
        return;
    if (_isJumpShown)
        _jumpMarker->transform().SetPosition(target);
    if (_isJumpShown && _jumpMarkerSprite)
        _jumpMarkerSprite->flipX = _mover->forward().x < 0;
    _jumpMarker->SetActive(_isJumpShown);
}
