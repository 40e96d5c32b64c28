#pragma once

#include "engine/animation/Animator.h"
#include "engine/object/EnumNames.h"

#include <unordered_map>

class MeshRenderer;

/// Beside an animator: turns the marks in its clips into `NAnimationEvent` for an object. Clips call it by
/// the names of the marks, such as "AudioFootstep"; the .cpp lists them all.
class AnimationEventReceiver : public Component {
public:
    /// Any name, once in a frame: clips that blend into each other may both have the mark.
    virtual void StateEvent(std::string eventName);

private:
    friend struct Description<AnimationEventReceiver>;

    Ref<SceneObject> _messageTarget;
    Ref<SceneObject> _source;    // where it happens, for sounds and particles
    Ref<MeshRenderer> _renderer; // nothing is told while it is disabled

    std::unordered_map<std::string, int64_t> _animationEventPerFrameLookup; // the frame that told it last
};

/// Keeps all marks of its animator to itself.
class AnimationEventKiller : public AnimationEventReceiver {
public:
    void StateEvent(std::string) override {}
};

enum class TriggerType {
    Disabled = 0,
    StateEnter = 1,
    StateExit = 2,
    StateMove = 4,
    StateIK = 8,
    StateMachineEnter = 16,
    StateMachineExit = 32,
};

ENUM_NAMES(TriggerType, {TriggerType::Disabled, "Disabled"}, {TriggerType::StateEnter, "StateEnter"},
           {TriggerType::StateExit, "StateExit"}, {TriggerType::StateMove, "StateMove"},
           {TriggerType::StateIK, "StateIK"}, {TriggerType::StateMachineEnter, "StateMachineEnter"},
           {TriggerType::StateMachineExit, "StateMachineExit"})

/// At a state of an animator: tells the receiver beside the animator when the state, or its machine, is entered or left,
/// or in each step that it plays.
class StateBehaviourEvent : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator) override { Tell(TriggerType::StateEnter, animator); }
    void OnStateExit(Animator& animator) override { Tell(TriggerType::StateExit, animator); }
    void OnStateMove(Animator& animator) override { Tell(TriggerType::StateMove, animator); }
    void OnStateIK(Animator& animator) override { Tell(TriggerType::StateIK, animator); }
    void OnStateMachineEnter(Animator& animator) override { Tell(TriggerType::StateMachineEnter, animator); }
    void OnStateMachineExit(Animator& animator) override { Tell(TriggerType::StateMachineExit, animator); }

private:
    friend struct Description<StateBehaviourEvent>;

    void Tell(TriggerType moment, Animator& animator);

    TriggerType _triggerType = TriggerType::Disabled; // flags
    std::string _eventName;
    Ref<AnimationEventReceiver> _receiver;
};
