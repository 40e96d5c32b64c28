#pragma once

#include "cutscenes/CutsceneStep.h"
#include "movement/mover/CharacterMover.h"

// What the steps that lead characters have in common.

/// Needs a character: one of the scene's, or whoever a provider stands for.
class CharacterStep : public WaitingCutsceneStep {
public:
    void OnStart() override;

protected:
    friend struct Description<CharacterStep>;

    /// The first one found, also for later runs.
    CharacterMover* activeMover();
    /// The same, out of hiding.
    CharacterMover* Appear();
    void Cleanup() override;

    Ref<SceneObject> _target;        // the mark
    bool _enableOnStart = false;     // of the step
    bool _disableOnLoadLevel = true; // when it is to be enabled at the start
    bool _disableOnEnd = false;

private:
    Ref<CharacterMover> _mover;
    Ref<ICharacterMoverProvider>
        _moverProvider; // in its place: such as what began the cutscene, for the hero
    Ref<CharacterMover> _activeMover;
};

/// Lets the character walk to the mark.
class WalkingStep : public CharacterStep, public ITargetOverrider, public IMovementSpeedModifier {
public:
    Vector3 position() const override { return _target ? _target->transform().position() : Math::zero; }
    float triggerDistance() const override { return 0.2f; }
    bool ignoreCameraPanner() const override { return true; }
    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return false; }
    void OnHitTarget(CharacterMover& mover) override;

protected:
    friend struct Description<WalkingStep>;

    /// Ends when it is there, can't get on, or has been taken over by something else, such as a jump.
    Routine Walk(bool endsWhenTakenOver);
    void Cleanup() override;

    bool _setTargetRotationOnEnd = false;

private:
    float _speedModifier = 1;
    bool _hasArrived = false;
};
