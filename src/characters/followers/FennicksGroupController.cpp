/*
 * Moves the point a group stands around and sends its creatures to their spots on the disc there.
 * In an update a distraction goes before the cooldown, and the cooldown before running to the hero
 * or staying with him. `_curentPlayer` is kept through a distraction, so they know whom to run
 * back to, and `_movingToPlayer` tells running from staying. The hero is slowed and blocked on
 * arrival, and let go when something draws them off or they leave him.
 */
#include "characters/followers/FennicksGroupController.h"

#include "audio/MusicManager.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "player/PlayerCharacter.h"

COMPONENT(FennicksGroupController)
    .base<Saver>()
    .field("playerSpeedModifier", &FennicksGroupController::_playerSpeedModifier)
    .field("blockedInteractions", &FennicksGroupController::_blockedInteractions)
    .field("groupTargetRadius", &FennicksGroupController::_groupTargetRadius)
    .field("fennickFollowSpeedModifier", &FennicksGroupController::_fennickFollowSpeedModifier)
    .field("fennickReturnSpeedModifier", &FennicksGroupController::_fennickReturnSpeedModifier)
    .field("refollowPathLayers", &FennicksGroupController::_refollowPathLayers)
    .field("minFollowTime", &FennicksGroupController::_minFollowTime)
    .field("returnSpeed", &FennicksGroupController::_returnSpeed)
    .field("followDistractionSpeed", &FennicksGroupController::_followDistractionSpeed)
    .saved("complete", &FennicksGroupController::_complete);

void FennicksGroupController::OnUpdate()
{
    if (GameManager::ShuldBePaused(true))
        return;
    if (_complete)
        return _fennicks.Gather(disc());
    // Read before TryGetFirstDistraction(), which drops destroyed entries: it takes both answers
    // to see that the last one vanished without RemoveDistraction().
    bool wasDistracted = !_distractions.empty();
    bool isDistracted = TryGetFirstDistraction();
    if (wasDistracted && !isDistracted)
        ReturnToPlayer(0); // what drew them off was destroyed
    // Past this line there is a hero whenever nothing distracts them, which MoveToPlayer() and
    // MoveByFollowPlayer() rely on.
    if (!_curentPlayer && !isDistracted)
        return;
    // Worked out anew each frame, so modifiers do not pile up: 10 with active ones of 0.5 and 0.8
    // gives 4.
    _currentMoveSpeed = _returnSpeed;
    for (const Ref<IMovementSpeedModifier>& each : _movementSpeedModifiers)
        if (each && each->isActive())
            _currentMoveSpeed *= each->speedModifier();
    UpdateGroupPosition();
    _fennicks.Gather(disc());
    if (!_movingToPlayer && !isDistracted)
        _fennicks.Turn(Time::delta());
}

// ---- The group's own place ----

void FennicksGroupController::UpdateGroupPosition()
{
    bool isPathComplete = false;
    _corners.count = 0;
    if (_curentPlayer) {
        Navigation::FindPath(transform().position(), _curentPlayer->mover()->position(), _refollowPathLayers,
                             _path);
        _corners.Read(_path);
        isPathComplete = _path.status == PathStatus::Complete;
        // A fresh way starts at the group's present place, so the index starts over. When none
        // gets through, the last complete way and the index on it stay as they are, for
        // MoveToPlayer() to go on along.
        if (isPathComplete) {
            _lastCompletePathCorners = _corners;
            _currentFollowPathIndex = 0;
        }
    }
    if (IFennickDistraction* distraction = TryGetFirstDistraction())
        return BeDistracted(*distraction);

    _fennicks.LookAt(nullptr);
    if (CoolDown())
        return;
    if (isPathComplete)
        SetMusic(true);
    if (_movingToPlayer)
        MoveToPlayer();
    else
        MoveByFollowPlayer();
}

void FennicksGroupController::BeDistracted(IFennickDistraction& distraction)
{
    _fennicks.LookAt(&distraction);
    if (distraction.moveToTarget()) {
        Navigation::FindPath(transform().position(), distraction.target(), _refollowPathLayers, _path);
        _corners.Read(_path);
        _currentFollowPathIndex = 0;
        MoveFollowPath(_corners, _followDistractionSpeed);
    }
    SetMusic(false);
}

/// Whether that takes this frame.
bool FennicksGroupController::CoolDown()
{
    if (_cooldownTimer <= 0)
        return false;
    _cooldownTimer = std::max(0.f, _cooldownTimer - Time::delta());
    if (_cooldownTimer == 0)
        ReturnToPlayer(0);
    return true;
}

// Takes the fresh way if it ends at the hero. If it stops short, they run out the last complete
// one, and give him up at its end unless he is in the volume.
void FennicksGroupController::MoveToPlayer()
{
    SnapToNavmesh();
    if (_corners.EndsAt(_curentPlayer->mover()->position())) {
        if (MoveFollowPath(_corners, _currentMoveSpeed))
            Arrive();
    } else if (MoveFollowPath(_lastCompletePathCorners, _currentMoveSpeed) && !isHeroHere()) {
        LeavePlayer();
    }
}

// They have caught up, so the place is simply his, without a path. Listeners are told each frame
// because the speed goes by `_followTime`, which has just grown.
void FennicksGroupController::MoveByFollowPlayer()
{
    _followTime += Time::delta();
    transform().SetPosition(_curentPlayer->mover()->position());
    _onModifierChanged();
}

// Goes from corner to corner until this frame's distance is used up. Speed 10 at 0.02 seconds
// gives 0.2: a corner 0.15 away is reached, and 0.05 is left for the next. The index keeps the
// corner it was heading for, so a way used over several frames does not turn back.
bool FennicksGroupController::MoveFollowPath(const Corners& corners, float speed)
{
    if (corners.count <= 0)
        return false;
    Vector3 place = transform().position();
    float budget = speed * Time::delta();
    for (int i = _currentFollowPathIndex; i < corners.count; ++i) {
        Vector3 corner = corners.points[i];
        float distance = glm::distance(place, corner);
        Vector3 next = Math::MoveTowards(place, corner, budget);
        NavigationHit edge = BetterNavmeshRaycast(place, next);
        place = edge ? edge.position : next;
        if (edge || budget <= distance) {
            _currentFollowPathIndex = i;
            break;
        }
        budget -= distance;
    }
    transform().SetPosition(place);
    return corners.EndsAt(place);
}

/// Also from places that lie just on an edge.
NavigationHit FennicksGroupController::BetterNavmeshRaycast(Vector3 start, Vector3 end) const
{
    constexpr float onEdge = 0.001f, inside = 0.01f;
    NavigationHit hit = Navigation::Raycast(start, end, _refollowPathLayers);
    if (!hit)
        return hit;
    // When it starts on an edge and does not head off it, the ray is cast again from 0.01 along
    // the normal. Otherwise the hit is ignored if there is ground within 0.001 of the end. What
    // comes back is the first hit, not that of the second ray.
    bool isBlocked =
        hit.distance < onEdge && glm::dot(end - start, hit.normal) <= 0
            ? Navigation::Raycast(start + inside * hit.normal, end, _refollowPathLayers).isBlocked
            : !Navigation::Nearest(end, onEdge, _refollowPathLayers);
    return isBlocked ? hit : NavigationHit{};
}

void FennicksGroupController::SnapToNavmesh()
{
    NavigationPoint ground = Navigation::Nearest(transform().position(), 2, _refollowPathLayers);
    if (ground && ground.distance > 0)
        transform().SetPosition(ground.position);
}

// ---- With the hero ----

void FennicksGroupController::OnTriggerEnter(Collider& other)
{
    HeroVolume::OnTriggerEnter(other);
    auto* fennick = FennickCharacter::FetchComponent(&other.object());
    if (fennick && !_complete)
        _fennicks.Join(*fennick, *this, disc());
}

void FennicksGroupController::OnHeroEnter()
{
    if (_complete || _curentPlayer)
        return;
    _curentPlayer = FindHero();
    _movingToPlayer = true;
    _onModifierChanged();
}

void FennicksGroupController::Arrive()
{
    CharacterMoverNavmesh& player = *_curentPlayer->mover();
    // While something overrides the hero's position they do not settle. `_movingToPlayer` stays
    // true, so MoveToPlayer() tries again.
    if (player.hasPositionOverrider())
        return;
    _movingToPlayer = false;
    _followTime = 0;
    _onModifierChanged();
    player.AddSpeedModifier(&_playerSpeedModifier);
    if (auto* blocking = _curentPlayer->interactionBlocker())
        blocking->AddInteractionBlocker(this);
}

void FennicksGroupController::LetPlayerGo()
{
    if (!_curentPlayer)
        return;
    _curentPlayer->mover()->RemoveSpeedModifier(&_playerSpeedModifier);
    if (auto* blocking = _curentPlayer->interactionBlocker())
        blocking->RemoveInteractionBlocker(this);
}

void FennicksGroupController::LeavePlayer()
{
    // Must come before the hero is forgotten, as LetPlayerGo() needs him to take the modifier and
    // the blocker off.
    LetPlayerGo();
    SetMusic(false);
    _curentPlayer = nullptr;
}

void FennicksGroupController::ReturnToPlayer(float cooldown)
{
    _cooldownTimer = cooldown;
    _movingToPlayer = true;
    _currentFollowPathIndex = 0;
    _onModifierChanged();
}

void FennicksGroupController::SetMusic(bool isFollowing)
{
    // Asked each frame, but passed on only when it changes, or the event would be played again and
    // again.
    if (std::exchange(_audioParameterFollowPlayer, isFollowing) == isFollowing)
        return;
    if (isFollowing)
        MusicManager::PlayAndSetParameter("event:/Music/Talloweedale/Fennicks", "FennicksOn", 1);
    else
        MusicManager::SetParameter("FennicksOn", 0);
}

// ---- What draws them off ----

void FennicksGroupController::AddDistraction(IFennickDistraction* distraction)
{
    if (std::find(_distractions.begin(), _distractions.end(), distraction) == _distractions.end())
        _distractions.emplace_back(distraction);
    _cooldownTimer = _followTime = 0;
    _movingToPlayer = false;
    _onModifierChanged();
    LetPlayerGo();
}

void FennicksGroupController::RemoveDistraction(IFennickDistraction* distraction, float cooldown)
{
    // The wait starts only if this one was listed and no other is left; otherwise the next in line
    // takes over.
    if (std::erase(_distractions, distraction) && !TryGetFirstDistraction())
        ReturnToPlayer(cooldown);
}

void FennicksGroupController::ClearAllDistractions()
{
    if (_distractions.empty())
        return;
    _distractions.clear();
    ReturnToPlayer(0);
}

IFennickDistraction* FennicksGroupController::TryGetFirstDistraction()
{
    std::erase_if(_distractions, [](const Ref<IFennickDistraction>& each) { return !each; });
    return _distractions.empty() ? nullptr : _distractions.front().get();
}

void FennicksGroupController::Complete(Vector3 position)
{
    if (std::exchange(_complete, true))
        return;
    LeavePlayer();
    transform().SetPosition(position);
}

// Running back has a fixed factor. Following reads the curve: 0.5 seconds out of a
// `_minFollowTime` of 2 give 0.25, and from 2 seconds on it is 1. A time of zero reads the end at
// once, which avoids dividing by it.
float FennicksGroupController::GetCurrentFennickMoveSpeedModifier() const
{
    if (_movingToPlayer)
        return _fennickReturnSpeedModifier;
    return _fennickFollowSpeedModifier.At(_minFollowTime > 0 ? Math::Clamp01(_followTime / _minFollowTime)
                                                             : 1);
}

// ---- Through a passage ----

void FennicksGroupController::Transfer(SceneObject* enterPosition, SceneObject* exitPosition,
                                       SceneObject* exitTargetPosition)
{
    ClearAllDistractions();
    // Ways found before the passage are of no use behind it. With no corners MoveFollowPath()
    // returns false, so MoveToPlayer() does not take this for the end of a way and leave the hero.
    _corners.count = _lastCompletePathCorners.count = _currentFollowPathIndex = 0;
    if (SceneObject* there = exitTargetPosition ? exitTargetPosition : exitPosition)
        transform().SetPosition(there->transform().position());
    if (exitPosition)
        _fennicks.Transfer(enterPosition, *exitPosition);
}
