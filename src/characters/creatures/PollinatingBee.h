#pragma once

#include "ai/AgentZones.h"
#include "core/messages/FlowerMessages.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/TweenSlot.h"

class Animator;
class CharacterMover;
class InteractionPromptPosition;
class RigidBody;
class SphereCollider;
class TuneFollower;

/// A bee that lives at a hive. It follows a tune to a flower, rests there and flies home.
class PollinatingBee : public RegistryComponent<PollinatingBee>, public IOrvanelBehaviour {
public:
    bool hasLanded() const { return _hasLanded; }
    bool isReturning() const { return _isReturning; }
    Agent* agent() const { return _agent; }

    /// Home, from wherever it is.
    void SetForceReturn() { _forceReturn = !_isReturning; }

    bool isPollinating = false; // a flower has it

    Routine ManualAwake() override;
    Routine ManualStart() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    friend struct Description<PollinatingBee>;

    bool IsNearTarget() const;
    void Land();
    void ReturnHome();
    void ComeHome();
    void StopBee();

    Ref<Agent> _agent;
    Ref<TuneFollower> _tuneFollower;
    Ref<CharacterMover> _mover;
    float _returnDelay = 2.5f; // seconds on the flower
    bool _isSpawnable = false; // vanishes at home, and is complete

    Vector3 _originPosition{0};
    bool _isReturning = false;
    bool _hasLanded = false;
    bool _forceReturn = false;
    TweenSlot _returnTween;
};

/// A flower for one bee. It turns into a fruit, which falls when its tree is shaken.
class BeePollinatingZone : public AgentZone, public IPollinatedFlower {
public:
    std::string identifier() const override { return GuidOf(object()); }
    bool isComplete() const override { return _isComplete; }
    /// No bee is wanted any more.
    bool fruitTreeComplete() const { return _isFlowerFruitCollectionCompleted; }
    void OnTreeShakeComplete() override;

    Routine ManualAwake() override;
    void OnDisable() override;

protected:
    void OnAgentEnter(Agent& agent) override;
    void OnAgentExit(Agent& agent) override;

private:
    friend struct Description<BeePollinatingZone>;

    void OnBeeArrived();
    Routine TurnIntoFruit(Ref<PollinatingBee> bee);
    void CheckFlowerFruitComplete();
    void FreeSpot();

    Ref<Animator> _flowerFruitAnimator;
    Ref<InteractionPromptPosition> _prompt; // shown when the fruit has dropped
    Ref<RigidBody> _rb;                     // the fruit
    Ref<SphereCollider> _outerCollider;     // by which the hero finds it then

    bool _isComplete = false;
    bool _isFlowerFruitCollectionCompleted = false;
    bool _hasChangeTriggered = false; // a bee is at it
    RoutineSlot _waitRoutine;
    Listening _arrival;
};
