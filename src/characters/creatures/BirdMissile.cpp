/*
 * Moves a bird between its perch, circling, a charge, an attack and the flight home. A tune source
 * starts LiftOff, its removal starts SendMissile, and contacts during the charge lead to Attack or
 * End; OnUpdate applies the time and distance limits. End does not land the bird but sets
 * _returning, after which OnUpdate steers it to the perch and ComeHome finishes the trip. One
 * target overrider serves both for circling and for attacks, so it has to be removed before a
 * plain target is to guide the mover.
 */
#include "characters/creatures/BirdMissile.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "characters/guards/ParkGuardBirdTarget.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "scripting/notifiers/ContactRelays.h"
#include "tunes/TuneEmitter.h"

COMPONENT(BirdMissile)
    .needs("mover", &BirdMissile::_mover)
    .needs("tuneRellay", &BirdMissile::_tuneRellay)
    .field("bodyCollisionRellay", &BirdMissile::_bodyCollisionRellay)
    .field("anim", &BirdMissile::_anim)
    .field("maxFlyTime", &BirdMissile::_maxFlyTime)
    .field("returnStopDistance", &BirdMissile::_returnStopDistance)
    .field("circlingRadius", &BirdMissile::_circlingRadius)
    .field("circlingSpeedModifier", &BirdMissile::_circlingSpeedModifier)
    .field("aimLine", &BirdMissile::_aimLine)
    .field("snapSendDirection", &BirdMissile::_snapSendDirection)
    .field("hitLayers", &BirdMissile::_hitLayers)
    .field("poofParticle", &BirdMissile::_poofParticle)
    .field("circlingCenter", &BirdMissile::_circlingCenter)
    .field("circleDirection", &BirdMissile::_circleDirection)
    .field("stopSpinDistance", &BirdMissile::_stopSpinDistance)
    .field("triggerHitWithoutRelease", &BirdMissile::_triggerHitWithoutRelease)
    .field("attackSound", &BirdMissile::_attackSound);

static constexpr float liftOffSpeed = 0.45f, chargeSpeed = 3; // shares of its usual speed

Routine BirdMissile::ManualAwake()
{
    _tuneRellay->OnAddedSource().Add(this, &BirdMissile::OnAddedSource);
    _tuneRellay->OnRemovedSource().Add(this, &BirdMissile::OnRemovedSource);
    if (_bodyCollisionRellay)
        _bodyCollisionRellay->onCollisionEnter.Add(this, &BirdMissile::OnBodyCollision);
    // Created without a centre; Circle supplies one before handing it to the mover. This object
    // owns it and the mover gets a raw pointer.
    _targetOverrider = std::make_unique<AgentCircleTarget>(
        nullptr, AgentCircleTarget::Way{.radius = _circlingRadius,
                                        .circlingSpeedModifier = _circlingSpeedModifier,
                                        .direction = _circleDirection});
    co_return;
}

Routine BirdMissile::ManualStart()
{
    _startPosition = transform().position();
    ShowAim(false);
    co_return;
}

void BirdMissile::SetState(const char* name, bool state)
{
    if (_anim)
        _anim->SetState(name, state);
}

void BirdMissile::ShowAim(bool isShown)
{
    if (_aimLine)
        _aimLine->SetEnabled(isShown);
}

// ---- The tune ----

void BirdMissile::OnAddedSource(TuneEmitter& emitter)
{
    // Remembered even while the bird is charging or returning, when it cannot lift off, so that
    // ComeHome can answer a tune that is still playing.
    _tmpTuneTarget = &emitter.flyingAttractionPoint()->object();
    _isTunePlaying = true;
    if (!_sendt && !_returning)
        LiftOff(_tmpTuneTarget);
}

void BirdMissile::OnRemovedSource(TuneEmitter& emitter)
{
    _isTunePlaying = false;
    // Only the source that has the bird in the air can send it. Once the bird has been sent or has
    // turned for home, _tuneTarget is null and no source matches.
    if (_tuneTarget == &emitter.flyingAttractionPoint()->object())
        SendMissile();
}

// ---- Circling ----

void BirdMissile::Circle(SceneObject* center)
{
    _targetOverrider->SetTarget(center);
    _mover->SetTargetOverrider(_targetOverrider.get());
}

void BirdMissile::StopCircling()
{
    _mover->RemoveTargetOverrider(_targetOverrider.get());
    _hasReachedCirclingHeight = false;
}

void BirdMissile::LiftOff(SceneObject* target)
{
    SetState("isFlying", true);
    _mover->SetSpeedModifier(liftOffSpeed);
    _tuneTarget = target;
    // With a fixed centre the bird circles that, yet _tuneTarget still names the player, whose
    // distance and stopping decide what happens next.
    Circle(_circlingCenter ? _circlingCenter.get() : target);
    _sendt = _returning = false;
    _onActiveChanged();
}

void BirdMissile::CirclingBird()
{
    _hasReachedCirclingHeight = true;
    _mover->SetSpeedModifier(1);
    ShowAim(true);
}

static float Distance(const Component& bird, const SceneObject& other)
{
    return glm::distance(bird.transform().position(), other.transform().position());
}

void BirdMissile::UpdateCircling()
{
    if (_circlingCenter) {
        constexpr float atHeight = 0.1f;
        float height = _circlingCenter->transform().position().y;
        // The slack is 0.1 either way: with the centre at height 10, full speed and the aim line
        // start between 9.9 and 10.1. The flag makes this happen once for each flight.
        if (!_hasReachedCirclingHeight && _isTunePlaying &&
            std::abs(transform().position().y - height) <= atHeight)
            CirclingBird();
        if (Distance(*this, *_tuneTarget) > _stopSpinDistance) {
            // Cleared before End, or the player's stopping later would send a bird that is already
            // going home. End removes the overrider only after an attack, so it is removed here.
            _tuneTarget = nullptr;
            StopCircling();
            return End();
        }
    }
    Aim();
}

void BirdMissile::Aim()
{
    // The line needs a second point, because only point 1 is moved.
    if (!_aimLine || _aimLine->points.size() < 2)
        return;
    constexpr float farthest = 2.5f;
    auto hit = Physics::RayCast({transform().position(), _mover->forward()}, farthest, _hitLayers);
    // The end point lies along z by the free distance: a hit at 1.4 gives a line of 1.4, and no
    // hit gives the full 2.5.
    _aimLine->SetPoint(1, {0, 0, hit ? hit->distance : farthest});
}

// ---- The charge ----

/// One of six, so that players can aim.
Vector3 BirdMissile::SendDirection() const
{
    Vector3 ahead = Math::Normalize(Math::Flat(_mover->forward()));
    if (!_snapSendDirection)
        return ahead;
    constexpr float sector = 60, first = 30;
    float angle = glm::degrees(std::atan2(ahead.x, ahead.z));
    // The headings are 60 degrees apart and offset by 30: -150, -90, -30, 30, 90 and 150. A
    // heading of 50 gives 80 / 60 = 1.33, rounds to 1 and becomes 30; a heading of 70 gives 1.67,
    // rounds to 2 and becomes 90.
    return Math::AngleAxis(sector * std::nearbyint((angle + first) / sector) - first, Math::up) *
           Math::forward;
}

void BirdMissile::SendMissile()
{
    constexpr float farAhead = 100;
    _tuneTarget = _tmpTuneTarget = nullptr;
    // The overrider has to go before SetTarget below can guide the charge.
    StopCircling();
    // Read before SetForward turns the bird, since the direction is derived from where it faces
    // now.
    Vector3 direction = SendDirection();
    _mover->SetSpeedModifier(chargeSpeed);
    SetState("isCharging", true);
    if (_poofParticle)
        _poofParticle->Emit(1);
    _sendt = true;
    _sendTime = Time::now();
    if (_snapSendDirection)
        _mover->SetForward(direction);
    // Far enough ahead to serve as a direction; the charge is ended by a hit or by _maxFlyTime.
    _mover->SetTarget(_mover->position() + direction * farAhead);
    ShowAim(false);
    _onActiveChanged();
}

void BirdMissile::OnBodyCollision(const Collision& collision)
{
    if (!_sendt || _distracting || _returning)
        return;
    // The thing hit is told first, whatever its layer. The bird turns back only if that layer is
    // in _hitLayers, so it can hit something and fly on.
    if (auto* hittable = collision.collider.Get<IBirdHittable>())
        hittable->HitByBird(*this);
    if (_hitLayers.Has(collision.collider.object().layer()))
        End();
}

void BirdMissile::OnTriggerEnter(Collider& other)
{
    if (_distracting || _returning)
        return;
    auto* distractable = other.Get<IBirdDistractable>();
    // Before the charge a distractable is only noted, and the first one noted is kept. With
    // _triggerHitWithoutRelease this step is skipped and the contact acts at once.
    if (!_sendt && !_triggerHitWithoutRelease) {
        if (distractable && !_distractableWithinReach)
            _distractableWithinReach = distractable;
        return;
    }
    // Steers at the nearest point of the thing, so that the bodies meet; OnBodyCollision does the
    // hitting. This goes before any distractable.
    if (other.Get<IBirdHittable>())
        _mover->SetTarget(other.ClosestPoint(transform().position()));
    else if (_distractableWithinReach)
        Attack(*_distractableWithinReach);
    else if (distractable)
        Attack(*distractable);
}

void BirdMissile::OnTriggerExit(Collider& other)
{
    // Once the bird is sent, the noted distractable is kept even if it drops out of the trigger.
    if (!_sendt && !_distracting && other.Get<IBirdDistractable>() == _distractableWithinReach.get())
        _distractableWithinReach = nullptr;
}

void BirdMissile::Attack(IBirdDistractable& distractable)
{
    // SendMissile has to come before Circle, because it removes the overrider that Circle sets
    // again.
    if (_triggerHitWithoutRelease && _tuneTarget)
        SendMissile();
    SetState("isAttacking", true);
    // _sendt stays true during an attack. OnUpdate tests _distracting first, so the attack is
    // timed by distractTime() and not by _maxFlyTime.
    _distracting = true;
    _currentDistractable = &distractable;
    _distractableWithinReach = nullptr;
    distractable.SetDistracted(true);
    Circle(distractable.birdTarget());
    AudioUtils::StartSound(_attackSound);
    _distractBeginTime = Time::now();
}

// ---- The way home ----

void BirdMissile::End()
{
    _mover->Stop();
    _mover->SetSpeedModifier(1);
    SetState("isCharging", false);
    _sendt = _hasReachedCirclingHeight = false;
    ShowAim(false);
    // The exchange limits this to an attack in progress, so SetDistracted(false) and the sound's
    // stop are not repeated by a later End.
    if (std::exchange(_distracting, false)) {
        SetState("isAttacking", false);
        // The reference may have emptied during the attack, which is also one of the reasons
        // OnUpdate ends it.
        if (_currentDistractable)
            _currentDistractable->SetDistracted(false);
        _currentDistractable = nullptr;
        StopCircling();
        AudioUtils::StopSound(_attackSound);
    }
    _returning = true;
}

void BirdMissile::ComeHome()
{
    SetState("isFlying", false);
    ShowAim(false);
    _returning = false;
    _mover->SetNullTarget();
    _mover->Stop();
    // Arrival is accepted within _returnStopDistance, so the bird is put exactly on its perch.
    _mover->SetPosition(_startPosition, _mover->rotation(), true);
    _onActiveChanged();
    // OnAddedSource did not lift the bird while it was returning. If the tune still plays and the
    // player is nearer than _stopSpinDistance, it takes off again at once.
    if (_isTunePlaying && _tmpTuneTarget && Distance(*this, *_tmpTuneTarget) < _stopSpinDistance)
        LiftOff(_tmpTuneTarget);
}

void BirdMissile::OnUpdate()
{
    if (_returning) {
        _mover->SetTarget(_startPosition, _returnStopDistance);
        if (_mover->isAtTarget())
            ComeHome();
    }
    if (_distracting) {
        if (!_currentDistractable || Time::now() - _distractBeginTime > _currentDistractable->distractTime())
            End();
    } else if (!_sendt && _tuneTarget) {
        UpdateCircling();
    } else if (_sendt && Time::now() - _sendTime > _maxFlyTime) {
        End();
    }
}
