#include "ai/minds/MindPage.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"

// Guards who are drawn from what they were about.

/// Runs to a place, else to where it happened that brought him here: to the drummer, after a beat of the drum.
class RunToTargetBehaviour : public ParkGuardBehaviour,
                             public ITargetOverrider,
                             public IMovementSpeedModifier {
public:
    Vector3 position() const override
    {
        return _runToTarget ? _runToTarget->transform().position() : _triggerRunToPosition;
    }
    float triggerDistance() const override { return _triggerDistance; }
    void OnHitTarget(CharacterMover&) override { Complete(); }
    void OnStuckOnPosition(CharacterMover&, int stuckFramesCount) override
    {
        constexpr int patience = 10;
        if (_completeOnStuck && stuckFramesCount >= patience)
            Complete();
    }

    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return false; }

protected:
    void InternalOnEnterState(IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        if (auto* place = dynamic_cast<IPositionProvider*>(triggeredEvent))
            _triggerRunToPosition = place->position();
        AudioUtils::SetPlayingState(_scaredSound, true);
        mover().SetTargetOverrider(this);
        mover().AddSpeedModifier(this);
    }
    void InternalOnExitState() override
    {
        AudioUtils::SetPlayingState(_scaredSound, false);
        mover().RemoveTargetOverrider(this);
        mover().RemoveSpeedModifier(this);
    }

private:
    friend struct Description<RunToTargetBehaviour>;

    Ref<SceneObject> _runToTarget;
    Ref<SoundEventEmitter> _scaredSound;
    float _triggerDistance = 0.5f;
    bool _completeOnStuck = false;
    float _speedModifier = 1;

    Vector3 _triggerRunToPosition{0};
};
COMPONENT(RunToTargetBehaviour)
    .base<ParkGuardBehaviour>()
    .field("runToTarget", &RunToTargetBehaviour::_runToTarget)
    .field("scaredSound", &RunToTargetBehaviour::_scaredSound)
    .field("triggerDistance", &RunToTargetBehaviour::_triggerDistance)
    .field("completeOnStuck", &RunToTargetBehaviour::_completeOnStuck)
    .field("speedModifier", &RunToTargetBehaviour::_speedModifier);

/// Fights off a bird.
class DistractedBehaviour : public ParkGuardBehaviour {
protected:
    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        AudioUtils::SetPlayingState(_birdDistractingSound, true);
    }
    void InternalOnExitState() override { AudioUtils::SetPlayingState(_birdDistractingSound, false); }

private:
    friend struct Description<DistractedBehaviour>;
    Ref<SoundEventEmitter> _birdDistractingSound;
};
COMPONENT(DistractedBehaviour)
    .base<ParkGuardBehaviour>()
    .field("birdDistractingSound", &DistractedBehaviour::_birdDistractingSound);

static const MindWords words[] = {
    {"runs to {runToTarget}", "RunToTargetBehaviour", {{"enableFov", true}}},
    {"goes to see what it was", "RunToTargetBehaviour", {{"enableFov", true}, {"completeOnStuck", true}}},
    {"fights off a bird", "DistractedBehaviour"},
};
