#pragma once

#include "ai/AgentTargets.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Layers.h"
#include "engine/physics/Collision.h"

class CollisionRelay;
class BaseCharacterAnimation;
class CharacterMover;
class IBirdDistractable;
class ITuneEffect;
class LineRenderer;
class ParticleSystem;
class SoundEventEmitter;
class TuneEmitter;

class BirdMissile;

/// What does something when a bird flies into it.
class IBirdHittable {
public:
    virtual ~IBirdHittable() = default;
    virtual void HitByBird(BirdMissile& bird) = 0;
};

/// Sits on its perch until the hero plays to it, and circles then. When he stops it charges straight ahead, hits what is
/// there or harasses whom it meets, and flies home.
class BirdMissile : public Component, public IActiveStateProvider, public IOrvanelBehaviour {
public:
    /// It charges.
    bool isActive() const override { return _sendt; }
    Event<>& OnActiveChanged() override { return _onActiveChanged; }

    Routine ManualAwake() override;
    Routine ManualStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    friend struct Description<BirdMissile>;

    void OnAddedSource(TuneEmitter& emitter);
    void OnRemovedSource(TuneEmitter& emitter);
    void OnBodyCollision(const Collision& collision);

    void LiftOff(SceneObject* target);
    void CirclingBird();
    void UpdateCircling();
    void Aim();
    void SendMissile();
    Vector3 SendDirection() const;
    void Attack(IBirdDistractable& distractable);
    void End();
    void ComeHome();

    void Circle(SceneObject* center);
    void StopCircling();
    void SetState(const char* name, bool state);
    void ShowAim(bool isShown);

    Ref<CharacterMover> _mover;
    Ref<ITuneEffect> _tuneRellay;
    Ref<CollisionRelay> _bodyCollisionRellay;
    Ref<BaseCharacterAnimation> _anim;
    float _maxFlyTime = 0; // seconds of a charge
    float _returnStopDistance = 0.5f;
    float _circlingRadius = 1;
    float _circlingSpeedModifier = 0.5f;
    Ref<LineRenderer> _aimLine; // where it will charge
    bool _snapSendDirection = true;
    LayerMask _hitLayers;
    Ref<ParticleSystem> _poofParticle;
    Ref<SceneObject> _circlingCenter; // else it circles the hero
    CircleDirection _circleDirection = CircleDirection::Any;
    float _stopSpinDistance = 8; // from the hero
    bool _triggerHitWithoutRelease = false;
    Ref<SoundEventEmitter> _attackSound;

    Vector3 _startPosition{0};
    Ref<SceneObject> _tuneTarget;    // who has it in the air
    Ref<SceneObject> _tmpTuneTarget; // who played last
    bool _isTunePlaying = false;
    bool _hasReachedCirclingHeight = false;
    bool _sendt = false;
    double _sendTime = 0;
    bool _returning = false;
    Ref<IBirdDistractable> _currentDistractable; // under attack
    bool _distracting = false;
    double _distractBeginTime = 0;
    Ref<IBirdDistractable> _distractableWithinReach; // before it charges
    std::unique_ptr<AgentCircleTarget> _targetOverrider;
    Event<> _onActiveChanged;
};
