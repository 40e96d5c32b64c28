/*
 * Runs the spots that the hero walks to and uses, and the toggle that makes a character follow
 * him. A standing spot takes over the mover's target in OnInteract; the mover then reports through
 * OnHitTarget, which calls the subclass's Arrive, while the Visit routine waits alongside and
 * gives the mover back. SavingInteractSpot adds a saved flag and can also be set off through
 * Trigger, without any walk.
 */
#include "interactables/spots/InteractSpots.h"

#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/mover/Standstill.h"

COMPONENT(StandingSpotBase)
    .base<SimpleInteractableBase>()
    .field("standingPosition", &StandingSpotBase::_standingPosition)
    .field("playerAnimTrigger", &StandingSpotBase::_playerAnimTrigger)
    .field("animationTime", &StandingSpotBase::_animationTime)
    .field("anim", &StandingSpotBase::_anim)
    .field("animTrigger", &StandingSpotBase::_animTrigger);
COMPONENT(InteractSpot)
    .base<StandingSpotBase>()
    .field("effects", &InteractSpot::_effects)
    .field("onTrigger", &InteractSpot::onTrigger);
COMPONENT(SavingInteractSpot)
    .base<StandingSpotBase>()
    .field("effects", &SavingInteractSpot::_effects)
    .field("requirePathToInteract", &SavingInteractSpot::_requirePathToInteract)
    .field("oneshot", &SavingInteractSpot::_oneshot);
COMPONENT(InteractToggleFollow)
    .base<SimpleInteractableBase>()
    .needs("mover", &InteractToggleFollow::_mover)
    .field("followDistance", &InteractToggleFollow::_followDistance);

// ---- Going there ----

void StandingSpotBase::OnInteract(IInteractor& interactor)
{
    // The mover may be null. Without a standing place that is fine and the spot is used at once;
    // with one, there is nobody to send and nothing happens.
    CharacterMover* mover = interactor.mover();
    if (!_standingPosition)
        return Arrive(mover);
    if (!mover)
        return;
    // Lets go of an earlier visitor before _visitor is overwritten, or he would stay bound to this
    // spot.
    Release();
    _hasArrived = false;
    _visitor = mover;
    mover->SetTargetOverrider(this);
    _visit.Start(this, Visit(mover));
}

Vector3 StandingSpotBase::position() const
{
    return _standingPosition ? _standingPosition->transform().position() : transform().position();
}

void StandingSpotBase::OnHitTarget(CharacterMover& mover)
{
    if (std::exchange(_hasArrived, true)) // it tells so in every frame
        return;
    Arrive(&mover);
}

Routine StandingSpotBase::Visit(Ref<CharacterMover> mover)
{
    constexpr float patience = 0.5f;
    Standstill standing;
    // Ends on arrival, or when he has stood still for more than half a second, as when something
    // blocks him. In that case he is released without Arrive.
    while (!_hasArrived && standing.SecondsAt(mover->position()) <= patience) {
        co_await NextFrame{};
        // He may have vanished during the wait, and the loop is about to ask for his position.
        if (!mover)
            co_return;
    }
    if (_hasArrived)
        co_await Seconds{_animationTime};
    Release();
}

void StandingSpotBase::Release()
{
    if (_visitor)
        _visitor->RemoveTargetOverrider(this);
    // Forgetting him makes a second call do nothing, so Visit and OnDisable may both release.
    _visitor = nullptr;
}

void StandingSpotBase::OnDisable()
{
    Release();
}

// ---- Being there ----

void StandingSpotBase::Show(CharacterMover* mover) const
{
    if (!mover)
        return;
    if (_standingPosition)
        mover->SetForward(_standingPosition->transform().forward());
    if (!_playerAnimTrigger.empty() && mover->anim())
        mover->anim()->SetTrigger(_playerAnimTrigger);
}

void StandingSpotBase::Animate() const
{
    if (_anim && !_animTrigger.empty())
        _anim->SetTrigger(_animTrigger);
}

void InteractSpot::Arrive(CharacterMover* mover)
{
    Show(mover);
    Animate();
    TriggerAll(_effects);
    onTrigger();
}

// ---- Once ----

std::string SavingInteractSpot::identifier() const
{
    return GuidOf(object());
}

bool SavingInteractSpot::CanInteract(IInteractor& interactor)
{
    // The path search comes last, so it is skipped when a cheaper test already says no.
    return !_triggered && StandingSpotBase::CanInteract(interactor) && HasPath(interactor);
}

bool SavingInteractSpot::HasPath(IInteractor& interactor) const
{
    constexpr float longest = 2, // times the straight way
        sameSpot = 0.1f;         // he may stand there already
    auto* walker = dynamic_cast<CharacterMoverNavmesh*>(interactor.mover());
    if (!_standingPosition || !_requirePathToInteract || !walker)
        return true;
    // At a distance of 3 the path must be shorter than 2 * 3 + 0.1 = 6.1. At distance 0 the extra
    // 0.1 lets a path of length 0 pass.
    float length = 0;
    return walker->HasPathTo(position(), length) &&
           length < longest * glm::distance(walker->position(), position()) + sameSpot;
}

void SavingInteractSpot::Arrive(CharacterMover* mover)
{
    if (_triggered) // something else was faster
        return;
    Trigger();
    Show(mover);
}

void SavingInteractSpot::Trigger()
{
    if (_triggered)
        return;
    // Set before the effects run, so that one which leads back here finds a oneshot spot already
    // used. Without _oneshot the flag stays false: the spot can be used again and isSatisfied
    // doesn't turn true.
    _triggered = _oneshot;
    TriggerAll(_effects);
    Animate();
}

void SavingInteractSpot::Load(const SaveData& data)
{
    _triggered = data.GetBool("triggered");
    // Applied for false as well, so that loading an earlier state takes the effects back.
    ResetAllTo(_effects, _triggered);
}

/// Since the state was loaded, some effects have put their things back to the beginning.
Routine SavingInteractSpot::ManualAwake()
{
    if (_triggered)
        ResetAllTo(_effects, true);
    co_return;
}

// ---- Follow me ----

void InteractToggleFollow::OnInteract(IInteractor& interactor)
{
    // Any overrider counts, not just this one: a character led by something else isn't made to
    // follow by this use.
    if (_mover->hasTargetOverrider()) {
        _mover->RemoveTargetOverrider(this);
        if (!_mover->hasTargetOverrider()) // nobody else leads it
            _mover->SetNullTarget();
        return;
    }
    _target = interactor.mover();
    if (_target)
        _mover->SetTargetOverrider(this);
}

Vector3 InteractToggleFollow::position() const
{
    // With no target left, its own position makes it stay where it is.
    return (_target ? _target : _mover)->position();
}
