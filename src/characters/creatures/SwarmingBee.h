#pragma once

#include "ai/AgentTargets.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"

class CharacterMover;
class ITuneEffect;
class SoundEventEmitter;

/// A bee that swarms around the hero when its spot tells it to. A lullaby puts it to sleep for good; other music only
/// makes it faster.
class SwarmingBee : public Saver, public IMovementSpeedModifier, public IOrvanelBehaviour {
public:
    CharacterMover* mover() const { return _mover; }
    float circlingRadius() const { return _circlingRadius; }
    bool isComplete() const { return _isComplete; }

    float speedModifier() const override { return _lureSpeedModifier; }
    bool blockSprint() const override { return false; }

    /// It buzzes.
    void Activate();
    /// Whether a lullaby works.
    void SetSleepReacting(bool reacting);

    /// Up to a place, where it waits.
    void AscendTo(Vector3 place);
    /// Round what it circles, from wherever it is.
    void ResetRadiusAndOverrider(float radius);
    void SetSwarmingCenter(SceneObject* center, float heightOffset);
    /// It has had enough, and flies home.
    void StopFollowing();

    Event<bool> onSleepStarted; // a lullaby begins, or breaks off

    Routine ManualAwake() override;
    void Save(SaveData& data) override { data.SetBool("complete", _isComplete); }
    void Load(const SaveData& data) override;

private:
    friend struct Description<SwarmingBee>;

    /// Straight to a place, as often as it likes.
    struct Flight : Object, ITargetOverrider {
        Vector3 position() const override { return place; }
        bool IsWithinTriggerDistance(Vector3 target, Vector3 position) const override;
        void OnHitTarget(CharacterMover& mover) override;

        Vector3 place{0};
        std::function<void()> onArrival;
    };

    void FlyTo(Vector3 place, std::function<void()> onArrival);
    void StopFlying();
    void SetReacting(bool reacting);
    void SetHurried(bool isHurried);
    void FallAsleep();
    void Hide();
    void Show(bool isVisible);

    Ref<ITuneEffect> _lureReactor;
    Ref<ITuneEffect> _sleepReactor;
    Ref<IActiveStateProvider> _scareReactor;
    Ref<CharacterMover> _mover;
    Ref<SceneObject> _swarmCenter;
    Ref<SceneObject> _sleepPosition;
    float _circlingRadius = 1;
    CircleDirection _circleDirection = CircleDirection::Any;
    float _lureSpeedModifier = 2;
    Ref<SoundEventEmitter> _swarmingSound;
    Ref<SceneObject> _shadowObject; // while it is visible

    bool _isComplete = false;
    bool _canReact = true;
    Vector3 _oriPos{0};
    Flight _flight;
    std::unique_ptr<AgentCircleTarget> _targetOverrider;
};
