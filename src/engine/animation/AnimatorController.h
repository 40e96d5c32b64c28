#pragma once

#include "engine/animation/AnimationClip.h"

#include <memory>

class Animator;

/// Something that hears when an animator enters and leaves a state. A record, authored at the state as
/// `"behaviours": [{ "type": "StateBehaviourEvent", "eventName": "IDLE_ENTER" }]`. Each animator has its own.
/// States that say the same "machine" belong together: those of climbing, say.
class StateBehaviour {
public:
    virtual ~StateBehaviour() = default;
    virtual void OnStateEnter(Animator&) {}
    virtual void OnStateExit(Animator&) {}
    virtual void OnStateMachineEnter(Animator&) {} // with a state, coming from outside its machine
    virtual void OnStateMachineExit(Animator&) {}

    // In each step that the state plays, before its pose is shown and after: what follows the pose, such as a hand
    // that holds on to something, is moved then.
    virtual void OnStateMove(Animator&) {}
    virtual void OnStateIK(Animator&) {}
};

/// The state machines of a kind of character or prop. An authored one:
///
///     {
///       "type": "AnimatorController",
///       "parameters": [{ "name": "movementSpeed", "kind": "Float" }, { "name": "wave", "kind": "Trigger" }],
///       "layers": [{
///         "states": [
///           { "name": "Idle", "clip": "animations/Idle", "transitions": [
///             { "to": "Walk", "when": ["movementSpeed > 0.1"], "blend": 0.2 } ] },
///           { "name": "Walk", "clip": "animations/Walk", "speedBy": "movementSpeed", "transitions": [
///             { "to": "Idle", "when": ["movementSpeed <= 0.1"] } ] },
///           { "name": "Wave", "clip": "animations/Wave", "transitions": [{ "to": "Idle" }] }
///         ],
///         "fromAny": [{ "to": "Wave", "when": ["wave"] }]
///       }]
///     }
///
/// Conditions are a bool or trigger ("isCarrying"), its opposite ("!isCarrying"), or a number compared by >
/// >= < <= = != and all must hold. The first layer's first state is the one that plays at the start. Later
/// layers play beside it and win where both move the same thing.
class AnimatorController : public Asset {
public:
    struct Parameter {
        enum class Kind { Bool, Trigger, Float, Int };

        std::string name;
        Kind kind = Kind::Bool;
        float value = 0; // at the start
    };

    struct Condition {
        enum class Test { Is, IsNot, Above, AtLeast, Below, AtMost, Equal, Unequal };

        std::string text; // as authored
        int parameter = -1;
        Test test = Test::Is;
        float number = 0;
    };

    struct Transition {
        std::string to;
        std::vector<Condition> when;
        float exitTime = -1; // share of the clip that must have played; its end when there is no condition
        float blend = 0;     // seconds

        int target = -1;
        bool hasTrigger = false;
    };

    struct State {
        std::string name;
        std::string machine;
        Ref<AnimationClip> clip;
        float speed = 1;
        std::string speedBy; // a number that the speed is multiplied with
        std::vector<Transition> transitions;
        std::vector<std::unique_ptr<StateBehaviour>> behaviours;

        int speedParameter = -1;
    };

    struct Layer {
        std::string name;
        float weight = 1;
        std::vector<State> states;
        std::vector<Transition> fromAny;

        int Find(std::string_view state) const; // -1 when there is none
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;

    int FindParameter(std::string_view name) const; // -1 when there is none

    void OnLoaded() override;

private:
    void Prepare(Condition& condition);
    void Prepare(Transition& transition, const Layer& layer);
    void Problem(const std::string& what) const;
};
