#pragma once

#include "ai/minds/MindContracts.h"
#include "engine/object/SceneObject.h"

#include <vector>

/// Where an event leads.
class Transition {
public:
    AIState* nextState() const;
    IAIEvent* event() const { return _event; }
    bool triggered() const;
    bool HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event, bool recurse) const;

private:
    friend struct Description<Transition>;

    Ref<IAIEvent> _event;
    Ref<IAIStateChooser> _nextStateChooser;
};

/// Transitions that several states share, such as those of a guard who isn't alarmed yet.
class TransitionCollection : public Component {
public:
    const std::vector<Transition>& transitions() const { return _transitions; }

    /// By which event it leads to the state now.
    bool HasTransitionToState(const AIState& state, IAIEvent*& event) const;
    bool HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event, bool recurse) const;

private:
    friend struct Description<TransitionCollection>;

    std::vector<Transition> _transitions;
};

/// One thing that a creature can be about, and what makes it turn to another.
class AIState : public Component, public IAIStateChooser {
public:
    AIState* state() override { return this; }
    bool HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                     bool includeStateTransitions, bool recurse) const override;
    IAIBehaviour* behaviour() const { return _behaviour; }

    void InitializeBehaviour(AIController& controller);
    void UpdateBehaviour();
    void OnEnterState(IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent);
    void OnExitState();

    struct Next {
        AIState* state = nullptr; // none when there is nowhere to go
        IAIEvent* event = nullptr;
    };
    /// Its own transitions count before the shared ones, and those before the end of what it does.
    Next CheckForTransition() const;

    /// Without regard to whether the creature itself is there.
    bool activeRelativeToController() const;

private:
    friend struct Description<AIState>;

    template <class Act>
    void ForEachReceiver(Act act);
    bool Leads(const Transition& transition) const;

    Ref<IAIBehaviour> _behaviour;
    bool _allowTransitionToSelf = false;
    std::vector<Transition> _transitions;
    std::vector<Ref<TransitionCollection>> _sharedTransitions;
    Ref<IAIStateChooser> _nextStateChooser;

    Ref<AIController> _controller;
    std::vector<Ref<IAIStateCallbackReceiver>> _additionalStateCallbackReceivers; // on the same object
};

/// The first of several states that is active.
class AIStateChooser : public Component, public IAIStateChooser {
public:
    AIState* state() override;
    bool HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                     bool includeStateTransitions, bool recurse) const override;

private:
    friend struct Description<AIStateChooser>;

    std::vector<Ref<AIState>> _states;
    std::vector<Ref<IAIStateChooser>> _stateChoosers; // asked when none of the states is
};
