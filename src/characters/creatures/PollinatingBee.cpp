/*
 * Moves a lured bee through landing on a flower, resting there and flying home, and turns the
 * flower it visited into a fruit. The zone claims a bee by setting its isPollinating, and from
 * then on the bee's late update decides by the mover's target when to land and when it is home.
 * The zone in turn polls the bee's landed and returning flags to learn that the visit is over. It
 * then asks by message whether the whole tree is complete, and a complete tree sends further bees
 * home. The fruit stays put until the tree is shaken.
 */
#include "characters/creatures/PollinatingBee.h"

#include "ai/TuneFollower.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "player/interaction/Highlights.h"

COMPONENT(PollinatingBee)
    .needs("agent", &PollinatingBee::_agent)
    .needs("tuneFollower", &PollinatingBee::_tuneFollower)
    .needs("mover", &PollinatingBee::_mover)
    .field("returnDelay", &PollinatingBee::_returnDelay)
    .field("isSpawnable", &PollinatingBee::_isSpawnable);

COMPONENT(BeePollinatingZone)
    .base<AgentZone>()
    .field("flowerFruitAnimator", &BeePollinatingZone::_flowerFruitAnimator)
    .field("prompt", &BeePollinatingZone::_prompt)
    .field("rb", &BeePollinatingZone::_rb)
    .field("outerCollider", &BeePollinatingZone::_outerCollider);

// ---- The bee ----

Routine PollinatingBee::ManualAwake()
{
    if (auto* guid = Get<GuidComponent>()) // one that was placed in the level
        _agent->SetId(guid->guid(), false);
    co_return;
}

// Home is wherever the bee stands when this runs. OnLateUpdate later compares the mover's target
// with it to tell a flight home from a flight to a flower.
Routine PollinatingBee::ManualStart()
{
    _originPosition = transform().position();
    co_return;
}

// A target of exactly zero counts as no target, so a bee without one is near nothing.
bool PollinatingBee::IsNearTarget() const
{
    constexpr float nearby = 0.5f;
    Vector3 target = _mover->targetPos();
    return target != Math::zero && glm::distance(transform().position(), target) < nearby;
}

void PollinatingBee::OnLateUpdate()
{
    // The exchange uses the request up, so it acts once. isPollinating is set even if no flower
    // has claimed the bee, because the check below would otherwise keep it from reaching ComeHome.
    if (std::exchange(_forceReturn, false)) {
        StopBee();
        ReturnHome();
        isPollinating = true;
        return;
    }
    if (!isPollinating || !IsNearTarget())
        return;
    if (!_isReturning && !_hasLanded)
        Land();
    else if (_isReturning && Math::Same(_mover->targetPos(), _originPosition))
        ComeHome();
}

static void SetState(const Agent& bee, const char* name, bool state)
{
    if (bee.anim())
        bee.anim()->SetState(name, state);
}

// The target is read before StopBee, which clears it. _hasLanded then keeps the bee from landing
// twice, and the tween sends it home after _returnDelay, 2.5 seconds by default.
void PollinatingBee::Land()
{
    Vector3 flower = _mover->targetPos();
    StopBee();
    _mover->SetPosition(flower, Math::identity, true);
    SetState(*_agent, "isLanding", true);
    _hasLanded = true;
    _returnTween = Tween::Call(this, _returnDelay, &PollinatingBee::ReturnHome).SetRealTime();
}

// Takes away whatever could still steer the bee. Killing the tween matters for a forced return
// during the rest: ReturnHome would otherwise run a second time.
void PollinatingBee::StopBee()
{
    _returnTween.Kill();
    _tuneFollower->StopFollow();
    _tuneFollower->DisableReactor(); // or whoever plays on would keep it from going home
    _mover->RemoveAllPositionOverriders();
    _mover->ClearTargetOverriders();
    _mover->Stop();
    _mover->SetNullTarget();
}

void PollinatingBee::ReturnHome()
{
    SetState(*_agent, "isLanding", false);
    _mover->SetTarget(_originPosition, 0);
    _isReturning = true;
}

void PollinatingBee::ComeHome()
{
    _mover->Stop();
    _mover->SetNullTarget();
    _mover->SetPosition(_originPosition, Math::identity, true);
    CharacterAnimation* anim = _agent->anim();
    if (anim)
        anim->SetMoveSpeedAndDirection(0, _agent->transform().forward(), false);
    // All three flags go back together, so a bee that stays in the level can be claimed again. One
    // that is spawnable shrinks for 0.2 seconds and is then destroyed.
    _isReturning = _hasLanded = isPollinating = false;
    if (!_isSpawnable)
        return _tuneFollower->EnableReactor();
    if (anim)
        anim->SetTrigger("Reset");
    Tween::Scale(transform(), 0, 0.2f).OnComplete(this, [this] {
        _agent->IsDestroying();
        Destroy(&object());
    });
}

void PollinatingBee::OnDestroy()
{
    _returnTween.Kill();
    if (_agent && _agent->anim())
        _agent->anim()->SetTrigger("Reset");
}

// ---- The flower ----

Routine BeePollinatingZone::ManualAwake()
{
    if (_prompt)
        _prompt->object().SetActive(false);
    if (_outerCollider)
        _outerCollider->SetEnabled(false);
    return AgentZone::ManualAwake();
}

void BeePollinatingZone::OnAgentEnter(Agent& agent)
{
    PollinatingBee* bee = PollinatingBee::FetchComponent(&agent.object());
    // This comes before the check for a taken flower, so a complete tree also turns away a bee
    // that finds the spot occupied.
    if (fruitTreeComplete() && bee)
        bee->SetForceReturn();
    if (IsTaken(agent))
        return;
    if (_hasChangeTriggered)
        return CheckFlowerFruitComplete();
    if (agent.agentType() != AgentType::Bee || !bee || bee->hasLanded() || bee->isReturning())
        return;
    // Listening begins before the base class handles the entry, so a change raised during that
    // call is heard as well.
    _arrival.End();
    _arrival.To(onChanged(), this, &BeePollinatingZone::OnBeeArrived);
    AgentZone::OnAgentEnter(agent);
}

void BeePollinatingZone::OnBeeArrived()
{
    for (Agent* each : elements()) {
        PollinatingBee* bee = PollinatingBee::FetchComponent(&each->object());
        if (!bee)
            return;
        // Passes over a bee that some flower already has, and one that doesn't hold this spot.
        if (bee->isPollinating || bee->agent() != _occupyingAgent || _hasChangeTriggered)
            continue;
        _arrival.End();
        bee->isPollinating = true;
        _hasChangeTriggered = true;
        _waitRoutine.Start(this, TurnIntoFruit(bee));
        return;
    }
}

Routine BeePollinatingZone::TurnIntoFruit(Ref<PollinatingBee> bee)
{
    // Landing alone isn't enough. Both flags are true from the end of the rest until ComeHome
    // clears them, so the fruit comes when the bee leaves the flower.
    auto isDone = [&] { return !bee || (bee->hasLanded() && bee->isReturning()); };
    co_await Until{isDone};
    if (!bee) { // it never finished: another may
        _hasChangeTriggered = false;
        co_return;
    }
    // Set before the question goes out, so that whoever answers it by asking isComplete() counts
    // this flower too.
    _isComplete = true;
    CheckFlowerFruitComplete();
    if (_flowerFruitAnimator)
        _flowerFruitAnimator->SetTrigger("ChangeToFruit");
}

void BeePollinatingZone::CheckFlowerFruitComplete()
{
    // The question carries the last known answer, so it stays as it was if nobody changes it. The
    // result is read right after the dispatch, so an answer must be given during it.
    NFlowerFruitCompleted question{.beePollinatingZone = this,
                                   .isCollectionComplete = _isFlowerFruitCollectionCompleted};
    Messenger::Dispatch(question);
    _isFlowerFruitCollectionCompleted = question.isCollectionComplete;
}

void BeePollinatingZone::OnAgentExit(Agent& agent)
{
    if (IsHolder(agent))
        FreeSpot();
}

// With no occupant this merely ends the listening, so both leaving and disabling may call it.
void BeePollinatingZone::FreeSpot()
{
    if (_occupyingAgent)
        AgentZone::OnAgentExit(*_occupyingAgent);
    _occupyingAgent = nullptr;
    _arrival.End();
}

void BeePollinatingZone::OnDisable()
{
    AgentZone::OnDisable();
    FreeSpot();
    _waitRoutine.Stop();
}

void BeePollinatingZone::OnTreeShakeComplete()
{
    if (!_isComplete)
        return;
    // A kinematic body ignores gravity, so both settings have to change before the fruit can fall.
    if (_rb) {
        _rb->SetKinematic(false);
        _rb->SetGravity(true);
    }
    if (_prompt)
        _prompt->object().SetActive(true);
    if (_outerCollider)
        _outerCollider->SetEnabled(true);
}
