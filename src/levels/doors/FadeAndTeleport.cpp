/*
 * Fades to black and lets the fade call Teleport, which sends the hero to the target and makes the
 * trigger ready again.
 */
#include "levels/doors/FadeAndTeleport.h"

#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "ui/effects/FadeController.h"

COMPONENT(FadeAndTeleport)
    .needs("teleportTarget", &FadeAndTeleport::_teleportTarget)
    .call("Trigger", &FadeAndTeleport::Trigger);

void FadeAndTeleport::Trigger()
{
    // Readiness is tested first: a call while the level isn't ready must not set the flag, as only
    // Teleport clears it.
    if (!LevelManager::isReady() || std::exchange(_isTriggered, true))
        return;
    FadeController::FadeToBlack(0.5f, {this, &FadeAndTeleport::Teleport}, 0, true);
}

void FadeAndTeleport::Teleport()
{
    if (_teleportTarget)
        Messenger::Dispatch(CTeleportPlayer{.position = _teleportTarget->transform().position()});
    _isTriggered = false;
}
