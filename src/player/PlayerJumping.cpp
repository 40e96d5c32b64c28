#include "player/PlayerJumping.h"

#include "core/level/GameManager.h"
#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "player/mover/CharacterMoverNavmesh.h"

COMPONENT(PlayerJumping)
    .needs("mover", &PlayerJumping::_mover)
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
    if (_canJump && !_mover->hasPositionOverrider() && !_mover->hasTargetOverrider())
        _mover->DoJump(_mover->forward());
}

void PlayerJumping::OnJumpingChanged(bool isJumping)
{
    if (!isJumping)
        Messenger::Dispatch(NPlayerJumped{.movingPlatform = _mover->currentPlatform()});
}

void PlayerJumping::OnLateUpdate()
{
    if (GameManager::ShuldBePaused(true))
        return;
    if (ShowJumpMarker())
        Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = MobileInteractTypes::Jump});
    Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = MobileInteractTypes::None});
}

bool PlayerJumping::ShowJumpMarker()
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
