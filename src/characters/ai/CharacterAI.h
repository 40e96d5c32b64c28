#pragma once

#include "core/bus/Messenger.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"

class CharacterAI;
class CharacterMover;

/// Asks a character whether music can reach its mind now.
struct QCharacterTuneIsAffecting : IMessageTo<CharacterAI*> {
    bool isAffecting = false;
};

struct CCharacterNewState : IMessageTo<CharacterAI*> {
    Vector3 targetPosition{0};
};

struct QFindTargetLastKnownPosition : IMessageTo<CharacterAI*> {
    Vector3 targetPosition{0};
};

/// What a character with a simple mind can be about. It decides by itself when another state's turn has come.
class AIBehaviour : public Component {
public:
    void Begin(CharacterAI& ai);
    /// What makers see above the character.
    virtual std::string GetStateIconText() const { return {}; }
    virtual void OnBegin() = 0;
    virtual void OnFrame() {}
    virtual void OnEnd() {}
    /// In which one a loaded game goes on.
    virtual AIBehaviour* lastingState() { return this; }

protected:
    friend struct Description<AIBehaviour>;

    bool isCurrent() const;
    void SetNewState(AIBehaviour* state);
    void SetNewStateType(const Type& stateType);

    float _moveSpeedModifier = 1; // while it lasts
    Ref<CharacterMover> _mover;
    Ref<CharacterAI> _ai; // since it began
};

/// A simple mind: one state at a time, each on a child of the state holder, and no transitions but their own. It goes on
/// in the same state after a load. Minds that are told on a page are richer.
class CharacterAI : public Saver, public IOrvanelBehaviour {
public:
    /// Ignored for a state whose object is switched off, and for the present one. None is idle.
    void SetState(AIBehaviour* state);
    /// The first state of exactly that class; nothing changes when there is none.
    void SetStateType(const Type& stateType);
    AIBehaviour* currentState() const { return _currentState; }

    /// Where it may go; minds with limits of their own say more. With `isTriggeringError` a no is an author's mistake.
    virtual bool IsPositionLegal(Vector3 /*targetPos*/, bool /*isTriggeringError*/) const { return true; }
    /// Whether it has gone beyond them.
    virtual bool CheckForViolations() { return false; }
    virtual void OnTuneIsAffecting(QCharacterTuneIsAffecting& query);

    Routine ManualAwake() override;
    Routine ManualStart() override;
    void OnUpdate() override;
    void OnEnable() override;
    void OnDisable() override;

    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

private:
    friend struct Description<CharacterAI>;

    AIBehaviour* lastingState() const;
    void Wake();

    Ref<AIBehaviour> _startState; // where it begins, and goes on after it was switched off or loaded
    Ref<SceneObject> _stateHolder;
    Ref<AIBehaviour> _currentState;
    bool _hasLevelStarted = false;
    bool _isAwake = false;
};
