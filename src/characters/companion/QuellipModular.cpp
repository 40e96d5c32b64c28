/*
 * Gives the simpler companion its body and the three behaviours that its mind can choose from. The
 * behaviours find the body by looking for a QuellipModular among their parents, and have it moved,
 * shown or hidden. Following puts it on the hero's trail while it is off screen, hiding asks it
 * for a place through TryFindHideSpot, and staying hidden switches its visuals off until the state
 * ends. The table at the end ties the phrases of a mind's page to these classes.
 */
#include "characters/companion/QuellipModular.h"

#include "ai/behaviours/FollowPlayerBehaviour.h"
#include "ai/minds/MindPage.h"
#include "characters/companion/HidingSpot.h"
#include "core/messages/PlayerMessages.h"
#include "core/utils/CameraUtils.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/overriders/CharacterMovements.h"
#include "player/aids/FootStepTracker.h"

COMPONENT(QuellipSpotDettector).field("layerMask", &QuellipSpotDettector::layerMask);
COMPONENT(QuellipModular)
    .needs("mover", &QuellipModular::_mover)
    .field("anim", &QuellipModular::_anim)
    .needs("visuals", &QuellipModular::_visuals)
    .needs("spotDettector", &QuellipModular::_spotDettector);

bool QuellipModular::isOnScreen() const
{
    return CameraUtils::IsOnScreen(transform().position(), 0.07f);
}

void QuellipModular::SetVisible(bool isVisible)
{
    _visuals->SetActive(isVisible);
}

bool QuellipModular::TryFindHideSpot(Vector3& target) const
{
    Vector3 own = transform().position();
    // Set before the search, so `target` holds a usable place whatever the answer is.
    target = own;

    const Component* best = ChooseHidingSpot(_spotDettector->elements(), own, HeroPosition());
    // The thing itself may stand where nobody can walk, so walkable ground within 2 of it is taken
    // instead.
    NavigationPoint ground = best ? _mover->Sample(best->transform().position(), 2) : NavigationPoint();
    if (ground)
        target = ground.position;
    // Without such ground its own place will do, provided that it is off screen by more than 0.2,
    // a wider margin than in isOnScreen.
    return ground || !CameraUtils::IsOnScreen(own, 0.2f);
}

// ---- What it does ----

/// Walks with the hero, slower the nearer it is, and comes from behind when it was left out of sight.
class QuellipFollowPlayerBehaviour : public FollowPlayerBehaviour {
public:
    float followDistance() const override { return IsHeroRiding() ? 0.2f : _followDistance; }
    float GetSpeedEase(Vector3 position) const override
    {
        // `this->` is needed because the parameter hides the method of the same name.
        return CharacterMovements::EaseNear(position, this->position(), _followDistance, _easingDistance);
    }

    void OnEnterState(AIController& controller, IAIBehaviour* last, IAIEvent* triggeredEvent) override
    {
        FollowPlayerBehaviour::OnEnterState(controller, last, triggeredEvent);
        ComeFromBehind();
    }
    // The base class isn't called here; an update only looks for a new place on the trail.
    void UpdateBehaviour(AIController&) override { ComeFromBehind(); }
    void OnExitState(AIController& controller) override
    {
        FollowPlayerBehaviour::OnExitState(controller);
        if (!_mover)
            return;
        // Otherwise the mover would take its way to the hero along into the next state.
        _mover->Stop();
        _mover->SetNullTarget();
    }

private:
    friend struct Description<QuellipFollowPlayerBehaviour>;

    static bool IsHeroRiding() { return Messenger::Ask<QPlayerOnMovingObject>().currentPlatform; }

    // Moves the body only if it is off screen and the trail offers a spot other than the last one.
    // For spots A, A, B in three updates it is placed at A, left to walk, then placed at B.
    // Without `_cameFrom` it would be put back to A each time and get nowhere. The exchange stands
    // last, so a spot is remembered only when it is used, and `hidden` is read only after it was
    // filled.
    void ComeFromBehind()
    {
        auto* quellip = GetInParents<QuellipModular>(true);
        const FootStepTracker* trail = _target ? _target->Get<FootStepTracker>() : nullptr;
        Vector3 hidden;
        if (quellip && trail && !quellip->isOnScreen() && trail->TryGetPositionCloseOutsideScreen(hidden) &&
            std::exchange(_cameFrom, hidden) != hidden)
            quellip->mover().SetPosition(hidden, quellip->mover().rotation(), false);
    }

    float _easingDistance = 1;
    Vector3 _cameFrom{0}; // out of sight; from there it walks
};
COMPONENT(QuellipFollowPlayerBehaviour)
    .base<FollowPlayerBehaviour>()
    .field("easingDistance", &QuellipFollowPlayerBehaviour::_easingDistance);

/// Runs to a hiding place because of something; a mind that begins with it has nothing to run from.
class QuellipHideBehaviour : public WalkingBehaviour {
public:
    Vector3 position() const override { return _target; }

    bool isComplete() const override { return _isComplete; }
    void OnHitTarget(CharacterMover&) override { _isComplete = true; }

private:
    friend struct Description<QuellipHideBehaviour>;

    // A set target goes before any search: the body is then not even asked. Its position is read
    // once, so the run doesn't follow it if it moves.
    bool Aim(IAIEvent* triggeredEvent) override
    {
        auto* quellip = GetInParents<QuellipModular>(true);
        bool hasPlace =
            triggeredEvent && (_hardcodedRunToTarget || (quellip && quellip->TryFindHideSpot(_target)));
        if (hasPlace && _hardcodedRunToTarget)
            _target = _hardcodedRunToTarget->transform().position();
        // Without a place the behaviour is complete at once instead of waiting for an arrival that
        // can't come. With one, this clears what the last run left.
        _isComplete = !hasPlace;
        return hasPlace;
    }

    Ref<SceneObject> _hardcodedRunToTarget;
    Vector3 _target{0};
    bool _isComplete = false;
};
COMPONENT(QuellipHideBehaviour).field("hardcodedRunToTarget", &QuellipHideBehaviour::_hardcodedRunToTarget);

/// Isn't to be seen as long as the state lasts.
struct QuellipHiddenBehaviour : Component, IAIBehaviour {
    // Never done by itself, so whatever ends this state has to come from outside the behaviour.
    bool isComplete() const override { return false; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override { Show(false); }
    void OnExitState(AIController&) override { Show(true); }

    void Show(bool isVisible) const
    {
        auto* quellip = GetInParents<QuellipModular>(true);
        if (!quellip)
            return;
        // Stops the mover on entering and on leaving alike, so it neither wanders unseen nor
        // reappears on an old way.
        quellip->mover().Stop();
        quellip->SetVisible(isVisible);
    }
};
COMPONENT(QuellipHiddenBehaviour);

// The right column repeats the names of the classes above as plain strings, so the compiler won't
// notice if only one of the two is renamed.
static const MindWords words[] = {
    {"walks with the hero", "QuellipFollowPlayerBehaviour"},
    {"runs into hiding", "QuellipHideBehaviour"},
    {"stays hidden", "QuellipHiddenBehaviour"},
};
