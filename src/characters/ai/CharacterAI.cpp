#include "characters/ai/CharacterAI.h"

#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(AIBehaviour)
    .field("moveSpeedModifier", &AIBehaviour::_moveSpeedModifier)
    .field("mover", &AIBehaviour::_mover);

COMPONENT(CharacterAI)
    .base<Saver>()
    .field("startState", &CharacterAI::_startState)
    .needs("stateHolder", &CharacterAI::_stateHolder);

void AIBehaviour::Begin(CharacterAI& ai)
{
    _ai = &ai;
    if (_mover)
        _mover->SetSpeedModifier(_moveSpeedModifier);
    OnBegin();
}

bool AIBehaviour::isCurrent() const
{
    return _ai && _ai->currentState() == this;
}

void AIBehaviour::SetNewState(AIBehaviour* state)
{
    if (_ai)
        _ai->SetState(state);
}

void AIBehaviour::SetNewStateType(const Type& stateType)
{
    if (_ai)
        _ai->SetStateType(stateType);
}

void CharacterAI::SetStateType(const Type& stateType)
{
    for (const SceneObject* each : _stateHolder->children())
        if (auto* state = each->Get<AIBehaviour>(); state && &state->type() == &stateType)
            return SetState(state);
}

void CharacterAI::SetState(AIBehaviour* state)
{
    if (state == _currentState || (state && !state->object().activeSelf()))
        return;
    if (AIBehaviour* last = std::exchange(_currentState, nullptr))
        last->OnEnd();
    _currentState = state;
    if (state)
        state->Begin(*this);
}

Routine CharacterAI::ManualAwake()
{
    Messenger::AddListener<QCharacterTuneIsAffecting, &CharacterAI::OnTuneIsAffecting>(this, this);
    co_return;
}

void CharacterAI::OnTuneIsAffecting(QCharacterTuneIsAffecting& query)
{
    query.isAffecting = _isAwake;
}

Routine CharacterAI::ManualStart()
{
    _hasLevelStarted = true;
    if (object().activeInHierarchy())
        Wake();
    co_return;
}

void CharacterAI::Wake()
{
    _isAwake = true;
    SetState(_startState);
}

void CharacterAI::OnEnable()
{
    if (_hasLevelStarted)
        Wake();
}

void CharacterAI::OnDisable()
{
    _startState = lastingState();
    _isAwake = false;
    SetState(nullptr);
}

AIBehaviour* CharacterAI::lastingState() const
{
    if (!_isAwake)
        return _startState;
    return _currentState ? _currentState->lastingState() : nullptr;
}

void CharacterAI::OnUpdate()
{
    if (_currentState)
        _currentState->OnFrame();
}

void CharacterAI::Save(SaveData& data)
{
    const AIBehaviour* lasting = lastingState();
    data.SetInt("StateIndex", lasting ? lasting->object().siblingIndex() : -1);
}

void CharacterAI::Load(const SaveData& data)
{
    int index = data.GetInt("StateIndex", -1);
    const std::vector<SceneObject*>& states = _stateHolder->children();
    if (index < 0)
        _startState = nullptr;
    else if (auto* state = index < int(states.size()) ? states[index]->Get<AIBehaviour>() : nullptr)
        _startState = state;
}
