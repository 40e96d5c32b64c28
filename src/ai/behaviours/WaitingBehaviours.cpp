/*
 * Holds a state for a time or until a signal, or takes the character away. WaitBehaviour completes
 * by its timer, WaitForSignalBehaviour by a call from outside, and DisableCharacterBehaviour
 * never, as its work is done on entering. The two that wait start afresh on each entry, because
 * OnEnterState() resets what isComplete() reads.
 */
#include "ai/minds/AIController.h"
#include "ai/minds/MindPage.h"
#include "core/contracts/Contracts.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMover.h"
#include "movement/navigation/PathNodeData.h"

/// Stands for as long as the waypoint says that it has just reached. Any other way into the state counts as no wait,
/// or as the usual one.
class WaitBehaviour : public Component, public IAIBehaviour {
public:
    // With a wait of 0 this holds before any update, since 0 >= 0; that is how a state without a
    // valid waypoint can be passed over.
    bool isComplete() const override { return _timer >= _curentWaitTime; }
    void Initialize(AIController&) override { _mover = GetInParents<CharacterMover>(true); }
    void UpdateBehaviour(AIController&) override { _timer += Time::delta(); }
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        auto* provider = dynamic_cast<IPathNodeDataProvider*>(triggeredEvent);
        // The event must hand out node data, and that data must know a wait time. If either is
        // missing the pointer is null, and the time is 0 or the default: 1 second unless set
        // otherwise.
        auto* waypoint = dynamic_cast<IWaitTimeProvider*>(provider ? provider->pathNodeData() : nullptr);
        float otherwise = _skipIfInvalidNodeData ? 0 : _defaultWaitTime;
        _curentWaitTime = waypoint ? waypoint->waitTime() : otherwise;
        _timer = 0;
        // Stopped here because nothing in this behaviour steers the mover while the timer runs.
        if (_mover)
            _mover->Stop();
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<WaitBehaviour>;

    bool _skipIfInvalidNodeData = true;
    float _defaultWaitTime = 1;

    Ref<CharacterMover> _mover;
    float _timer = 0;
    float _curentWaitTime = 0;
};
COMPONENT(WaitBehaviour)
    .field("skipIfInvalidNodeData", &WaitBehaviour::_skipIfInvalidNodeData)
    .field("defaultWaitTime", &WaitBehaviour::_defaultWaitTime);

/// Until something in the level triggers it. What came before the state doesn't count.
class WaitForSignalBehaviour : public Component, public IAIBehaviour, public IResettableTriggerEffect {
public:
    bool isComplete() const override { return _complete; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override { _complete = false; }
    void OnExitState(AIController&) override {}

    void Trigger() override { _complete = true; }
    // Can also withdraw a signal: with false the state waits on for another Trigger().
    void ResetToState(bool complete) override { _complete = complete; }

private:
    bool _complete = false;
};
COMPONENT(WaitForSignalBehaviour).call("Trigger", &WaitForSignalBehaviour::Trigger);

/// Takes a character away, as a rule the one who thinks so.
class DisableCharacterBehaviour : public Component, public IAIBehaviour {
public:
    bool isComplete() const override { return false; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController& controller, IAIBehaviour*, IAIEvent*) override
    {
        auto* character = controller.GetInParents<CharacterMover>(true);
        SceneObject* root = _root || !character ? _root.get() : &character->object();
        // With neither a set root nor a character above the controller there is nothing to switch
        // off.
        if (root)
            root->SetActive(false);
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<DisableCharacterBehaviour>;
    Ref<SceneObject> _root; // the character above it unless set
};
COMPONENT(DisableCharacterBehaviour).field("root", &DisableCharacterBehaviour::_root);

static const MindWords words[] = {
    {"waits {defaultWaitTime#} seconds", "WaitBehaviour", {{"skipIfInvalidNodeData", false}}},
    {"waits there", "WaitBehaviour"},
    {"waits for a signal", "WaitForSignalBehaviour"},
    {"is gone", "DisableCharacterBehaviour"},
};
