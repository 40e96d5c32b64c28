#pragma once

#include "ai/minds/AIState.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/run/RoutineSlot.h"

/// The mind of a creature. Below it stand its states, one of which is the current one. In each frame that one does its
/// part and says whether another one follows, so at most one change happens in a frame. It begins as soon as it is
/// there. Designers write minds on a page of their own, see MindPage.h.
class AIController : public Component {
public:
    AIState* curentState() const { return _curentState; }
    virtual AIState* startState() const { return _startState ? _startState->state() : nullptr; }

    /// As authored: a state, or a choice of some.
    const IAIStateChooser* start() const { return _startState; }

    /// What it does in a frame.
    virtual void Think();
    /// Begins anew; an active creature does so a frame later.
    void ResetAI();

    void OnCreate() override { Initialize(); }
    void OnEnable() override;
    void OnUpdate() override { Think(); }

    /// Whether it is doing something of that kind.
    template <class T>
    bool IsInStateBehaviour() const
    {
        return _curentState && dynamic_cast<T*>(_curentState->behaviour());
    }

protected:
    friend struct Description<AIController>;

    /// Collects the states below and enters the first.
    void Initialize();
    void SetState(AIState* nextState, IAIEvent* triggeredEvent);

private:
    Routine WaitResetRoutine();

    Ref<IAIStateChooser> _startState;
    bool _logStateChanges = false;
    Ref<AIState> _curentState;
    RoutineSlot _reset;
    bool _isResetting = false;
};

/// Begins with its level, and thinks while the level plays.
class OrvanelAIController : public AIController, public IOrvanelBehaviour {
public:
    Routine ManualAwake() override;

    void OnCreate() override {}
    void OnUpdate() override;
};

/// Remembers its state in the save, by the names of the objects down to it.
class SavingOrvanelAIController : public OrvanelAIController, public ISaveable {
public:
    AIState* startState() const override;
    void Think() override;

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    std::string GetStatePath(const AIState* state) const;

    std::string _savedStatePath;
};
