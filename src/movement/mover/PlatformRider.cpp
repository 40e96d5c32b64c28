/*
 * Carries a walker along with the platform under it by listening to that platform's moves.
 * ReCheckMovingPlatform notices when the agent's surface changes and passes the platform found
 * there to SetPlatform, which swaps the listener and tells the old and the new detector. Each move
 * then shifts either the start of a running jump or the walker together with its agent.
 */
#include "movement/mover/PlatformRider.h"

#include "engine/navigation/NavigationSurface.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/mover/CharacterOnPlatformDettector.h"
#include "movement/navigation/MovingPlatform.h"

static CharacterOnPlatformDettector* DetectorOf(MovingPlatform* platform)
{
    return platform ? CharacterOnPlatformDettector::FetchComponent(&platform->object()) : nullptr;
}

bool PlatformRider::isHeld() const
{
    return _currentPlatform && _currentPlatform->blockPlayerMovementWhenMoving() &&
           _currentPlatform->isMoving();
}

void PlatformRider::ReCheckMovingPlatform()
{
    NavigationSurface* surface = _mover.agent() ? _mover.agent()->surface() : nullptr;
    if (surface == _curentSurface)
        return;
    _curentSurface = surface;
    // A null surface is remembered but leaves the platform as it is; a surface without a platform
    // clears it.
    if (surface)
        SetPlatform(MovingPlatform::FetchComponent(&surface->object()));
}

void PlatformRider::SetPlatform(MovingPlatform* platform)
{
    if (platform == _currentPlatform)
        return;
    _whileRiding.End();
    if (CharacterOnPlatformDettector* detector = DetectorOf(std::exchange(_currentPlatform, platform)))
        detector->CharacterLeftPlatform();
    if (!platform)
        return;
    _whileRiding.To(platform->OnMoved, this, &PlatformRider::OnMovingPlatformMoved);
    if (CharacterOnPlatformDettector* detector = DetectorOf(platform))
        detector->CharacterEnteredPlatform();
}

void PlatformRider::Forget()
{
    // With the surface cleared too, the next check on the same ground looks its platform up again
    // instead of returning early.
    _whileRiding.End();
    _currentPlatform = nullptr;
    _curentSurface = nullptr;
}

void PlatformRider::OnMovingPlatformMoved(const MoveFunc& move)
{
    if (_mover.isJumping())
        return _mover.jumps().jumper().MoveStart(move);
    NavigationAgent* agent = _mover.agent();
    // Measured before the walker is shifted, because its position changes below while the
    // destination doesn't.
    bool isStanding = agent && glm::distance(agent->destination(), _mover.position()) <= 0.01f;
    _mover.transform().SetPosition(move(_mover.position()));
    if (!agent)
        return;
    agent->Warp(_mover.position());
    if (isStanding)
        agent->SetDestination(_mover.position());
}

void PlatformRider::OnJumpingChanged(bool isJumping)
{
    if (CharacterOnPlatformDettector* detector = DetectorOf(_currentPlatform))
        isJumping ? detector->CharacterJumpedOffPlatform() : detector->CharacterLandedOnPlatform();
}
