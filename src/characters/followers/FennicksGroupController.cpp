#include "characters/followers/FennicksGroupController.h"

#include "audio/MusicManager.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterAnimation.h"
#include "player/PlayerCharacter.h"
#include "tunes/TuneRelay.h"

#include <limits>

COMPONENT(FennickCharacter)
    .needs("mover", &FennickCharacter::_mover)
    .needs("tuneRelay", &FennickCharacter::_tuneRelay);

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
    .field("followDistractionSpeed", &FennicksGroupController::_followDistractionSpeed);

void FennickCharacter::OnStart()
{
    _tuneRelay->OnTriggerTuneImpact.Add(this, [this](Tune, int, TuneImpactEmitter&) {
        if (_mover && _mover->anim())
            _mover->anim()->SetTrigger("jump");
    });
}

void FennicksGroupController::OnUpdate()
{
    if (GameManager::ShuldBePaused(true))
        return;
    if (_complete)
        return UpdateFennickTargetPositions();
    bool wasDistracted = !_distractions.empty();
    bool isDistracted = TryGetFirstDistraction();
    if (wasDistracted && !isDistracted)
        ReturnToPlayer(0); // what drew them off was destroyed
    if (!_curentPlayer && !isDistracted)
        return;
    _currentMoveSpeed = _returnSpeed;
    for (const Ref<IMovementSpeedModifier>& each : _movementSpeedModifiers)
        if (each && each->isActive())
            _currentMoveSpeed *= each->speedModifier();
    UpdateGroupPosition();
    UpdateFennickTargetPositions();
    if (!_movingToPlayer && !isDistracted)
        _circlingTime += Time::delta();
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
        if (isPathComplete) {
            _lastCompletePathCorners = _corners;
            _currentFollowPathIndex = 0;
        }
    }
    if (IFennickDistraction* distraction = TryGetFirstDistraction())
        return BeDistracted(*distraction);

    for (const FennickListElement& each : _fennicks)
        if (each.fennick)
            each.fennick->mover()->SetLookAtOverride(nullptr);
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
    for (const FennickListElement& each : _fennicks)
        if (each.fennick)
            each.fennick->mover()->SetLookAtOverride(&distraction);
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

void FennicksGroupController::MoveByFollowPlayer()
{
    _followTime += Time::delta();
    transform().SetPosition(_curentPlayer->mover()->position());
    _onModifierChanged();
}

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
        HandleFennickEnter(*fennick);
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

// ---- Its creatures ----

float FennicksGroupController::GetCurrentFennickMoveSpeedModifier() const
{
    if (_movingToPlayer)
        return _fennickReturnSpeedModifier;
    return _fennickFollowSpeedModifier.At(_minFollowTime > 0 ? Math::Clamp01(_followTime / _minFollowTime)
                                                             : 1);
}

void FennicksGroupController::HandleFennickEnter(FennickCharacter& fennick)
{
    auto isSame = [&](const FennickListElement& each) { return each.fennick == &fennick; };
    if (std::any_of(_fennicks.begin(), _fennicks.end(), isSame))
        return;
    fennick.mover()->AddSpeedModifier(this);
    int direction = int(_fennicks.size()) % 2 * 2 - 1;
    Vector2 place = GetNewGroupPosition();
    _fennicks.push_back({.fennick = &fennick, .groupPosition = place, .circleDirection = direction});
    fennick.mover()->SetTarget(GetFennickPosition(_fennicks.back()), 0);
}

void FennicksGroupController::UpdateFennickTargetPositions()
{
    for (const FennickListElement& each : _fennicks) {
        CharacterMoverNavmesh* mover = each.fennick ? each.fennick->mover() : nullptr;
        if (!mover || mover->hasTargetOverrider())
            continue;
        Vector3 place = GetFennickPosition(each);
        float length = 0;
        if (mover->HasPathTo(place, length))
            mover->SetTarget(place, 0);
        else if (Navigation::Nearest(place, 0.5f, _refollowPathLayers)) // not to where he is in the air
            mover->SetPosition(place, Math::identity, true);
    }
}

/// Of ten places the one with the most room.
Vector2 FennicksGroupController::GetNewGroupPosition() const
{
    auto pick = [] {
        float angle = Random::Range(0.f, 2 * glm::pi<float>()), far = std::sqrt(Random::Range(0.f, 1.f));
        return Vector2(std::cos(angle), std::sin(angle)) * far;
    };
    Vector2 best = pick();
    float room = 0;
    for (int i = 0; i < 10; ++i) {
        Vector2 place = pick();
        float distance = GetMinDistance(place);
        if (distance <= room)
            continue;
        room = distance;
        best = place;
    }
    return best;
}

float FennicksGroupController::GetMinDistance(Vector2 groupPosition) const
{
    float least = std::numeric_limits<float>::infinity();
    for (const FennickListElement& each : _fennicks)
        least = std::min(least, glm::distance(groupPosition, each.groupPosition) * _groupTargetRadius);
    return least;
}

Vector3 FennicksGroupController::GetFennickPosition(const FennickListElement& element) const
{
    float angle = glm::radians(_circlingTime * 180 * float(element.circleDirection));
    Vector3 offset =
        glm::angleAxis(angle, Math::up) * Vector3(element.groupPosition.x, 0, element.groupPosition.y);
    Vector3 place = transform().position(), wanted = place + offset * _groupTargetRadius;
    NavigationHit edge = Navigation::Raycast(place, wanted, _refollowPathLayers);
    return edge ? edge.position : wanted;
}

// ---- Through a passage ----

void FennicksGroupController::Transfer(SceneObject* enterPosition, SceneObject* exitPosition,
                                       SceneObject* exitTargetPosition)
{
    ClearAllDistractions();
    _corners.count = _lastCompletePathCorners.count = _currentFollowPathIndex = 0;
    if (SceneObject* there = exitTargetPosition ? exitTargetPosition : exitPosition)
        transform().SetPosition(there->transform().position());
    for (FennickListElement& each : _fennicks) {
        if (!each.fennick || !exitPosition)
            continue;
        CharacterMoverNavmesh& mover = *each.fennick->mover();
        if (!enterPosition) {
            mover.SetPosition(exitPosition->transform().position(), Math::identity, false);
            continue;
        }
        each.transfer = std::make_unique<TransferTargetOverrider>();
        each.transfer->Set(enterPosition, exitPosition);
        mover.SetTargetOverrider(each.transfer.get());
    }
}
