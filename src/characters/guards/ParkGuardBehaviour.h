#pragma once

#include "ai/minds/MindContracts.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/Component.h"
#include "engine/render/Sprite.h"

class CharacterMoverNavmesh;
class ParkGuardNewAI;

/// What one sees of a guard while he is in a state.
class ParkGuardLook {
public:
    void ShowLook(ParkGuardNewAI& guard) const;
    /// The icon and the eyes are left to his next state.
    void EndLook(ParkGuardNewAI& guard) const;

private:
    Ref<Sprite> _stateSprite;           // over his head
    AnimationParameter _animationState; // true meanwhile
    bool _enableFov = false;            // he looks for the hero

public:
    /// What designers set.
    static constexpr auto describe = [](auto& type) {
        type.field("stateSprite", &ParkGuardLook::_stateSprite)
            .field("animationState", &ParkGuardLook::_animationState)
            .field("enableFov", &ParkGuardLook::_enableFov);
    };
};

/// What a guard does in a state. Without a guard around it, it does nothing and never ends.
class ParkGuardBehaviour : public Component, public IAIBehaviour, public ParkGuardLook {
public:
    bool isComplete() const final { return _isComplete; }
    void Initialize(AIController&) final;
    void UpdateBehaviour(AIController&) final;
    void OnEnterState(AIController&, IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent) final;
    void OnExitState(AIController&) final;

protected:
    /// Once, while the guard stands where he was placed.
    virtual void InternalInitialize() {}
    virtual void InternalOnEnterState(IAIBehaviour* /*lastStateBehaviour*/, IAIEvent* /*triggeredEvent*/) {}
    virtual void InternalOnExitState() {}
    virtual void InternalUpdateBehaviour() {}

    void Complete() { _isComplete = true; }

    ParkGuardNewAI& guard() const { return *_g; }
    CharacterMoverNavmesh& mover() const;

private:
    Ref<ParkGuardNewAI> _g;
    bool _isComplete = false;
};
