#include "ai/minds/AIController.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"

COMPONENT(AIController)
    .field("startState", &AIController::_startState)
    .field("logStateChanges", &AIController::_logStateChanges);
COMPONENT(OrvanelAIController).base<AIController>();
COMPONENT(SavingOrvanelAIController).base<OrvanelAIController>();

void AIController::Initialize()
{
    for (AIState* state : object().GetAllInChildren<AIState>(true))
        state->InitializeBehaviour(*this);
    SetState(startState(), nullptr);
}

void AIController::Think()
{
    if (!_curentState)
        return;
    _curentState->UpdateBehaviour();
    if (!_curentState) // it was reset meanwhile
        return;
    AIState::Next next = _curentState->CheckForTransition();
    SetState(next.state, next.event);
}

void AIController::SetState(AIState* nextState, IAIEvent* triggeredEvent)
{
    if (!nextState)
        return;
    if (_logStateChanges) {
        std::string why = triggeredEvent ? triggeredEvent->name() : "it came to its end";
        Log::Info(object().path() + ": " + (_curentState ? _curentState->object().name() : "(nothing)") +
                  " -> " + nextState->object().name() + ", " + why);
    }
    IAIBehaviour* last = _curentState ? _curentState->behaviour() : nullptr;
    if (_curentState)
        _curentState->OnExitState();
    _curentState = nextState;
    nextState->OnEnterState(last, triggeredEvent);
}

void AIController::ResetAI()
{
    if (_curentState)
        _curentState->OnExitState();
    _curentState = nullptr;
    _reset.Stop();
    _isResetting = false;
    if (object().activeInHierarchy())
        _reset.Start(this, WaitResetRoutine());
    else
        SetState(startState(), nullptr);
}

/// It may have been switched off in the frame in which it was reset.
void AIController::OnEnable()
{
    if (_isResetting)
        _reset.Start(this, WaitResetRoutine());
}

Routine AIController::WaitResetRoutine()
{
    _isResetting = true;
    co_await NextFrame{};
    _isResetting = false;
    SetState(startState(), nullptr);
}

// ---- With the level ----

Routine OrvanelAIController::ManualAwake()
{
    Initialize();
    co_return;
}

void OrvanelAIController::OnUpdate()
{
    if (LevelManager::isReady())
        Think();
}

// ---- In the save ----

std::string SavingOrvanelAIController::GetStatePath(const AIState* state) const
{
    if (!state || &state->object() == &object() || !state->object().IsBelow(object()))
        return "";
    std::string path = state->object().name();
    for (const SceneObject* each = state->object().parent(); each != &object(); each = each->parent())
        path = each->name() + "/" + path;
    return path;
}

void SavingOrvanelAIController::Save(SaveData& data)
{
    data.SetString("state", GetStatePath(curentState()));
}

void SavingOrvanelAIController::Load(const SaveData& data)
{
    _savedStatePath = data.GetString("state");
}

AIState* SavingOrvanelAIController::startState() const
{
    SceneObject* saved = _savedStatePath.empty() ? nullptr : object().Find(_savedStatePath);
    AIState* state = saved ? saved->Get<AIState>() : nullptr;
    return state ? state : AIController::startState();
}

/// Once it lives on from there, a reset begins anew: a guard saved while scolding would else scold for ever.
void SavingOrvanelAIController::Think()
{
    if (curentState())
        _savedStatePath.clear();
    AIController::Think();
}
