/*
 * Joins the calls that a mind makes on a state to the guard above it. Initialize finds the guard,
 * and the later calls reach the Internal hooks only if one was found. Entering shows the look
 * before the hook runs, and leaving runs the hook before the look ends. The same look can also be
 * put beside a state of another kind, through the additional behaviour at the end.
 */
#include "characters/guards/ParkGuardBehaviour.h"

#include "ai/minds/MindPage.h"
#include "ai/minds/OwnPart.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"

COMPONENT(ParkGuardBehaviour).with(ParkGuardLook::describe);

void ParkGuardLook::ShowLook(ParkGuardNewAI& guard) const
{
    guard.SetStateSprite(_stateSprite, false);
    // Set both ways: a state without enableFov shuts the eyes that the last one had open.
    guard.SetFovEnabled(_enableFov);
    // The parameter name may be left empty and the guard may have no animation; then only icon and
    // eyes change.
    if (!_animationState.empty() && guard.anim())
        guard.anim()->SetState(_animationState, true);
}

void ParkGuardLook::EndLook(ParkGuardNewAI& guard) const
{
    if (!_animationState.empty() && guard.anim())
        guard.anim()->SetState(_animationState, false);
}

// ---- In a state ----

CharacterMoverNavmesh& ParkGuardBehaviour::mover() const
{
    return *_g->mover();
}

void ParkGuardBehaviour::Initialize(AIController&)
{
    _g = GetInParents<ParkGuardNewAI>(true);
    if (_g)
        InternalInitialize();
}

void ParkGuardBehaviour::OnEnterState(AIController&, IAIBehaviour* lastStateBehaviour,
                                      IAIEvent* triggeredEvent)
{
    // Cleared before the hook, because a behaviour may complete while it is being entered, and
    // clearing it afterwards would lose that.
    _isComplete = false;
    if (!_g)
        return;
    ShowLook(*_g);
    InternalOnEnterState(lastStateBehaviour, triggeredEvent);
}

void ParkGuardBehaviour::UpdateBehaviour(AIController&)
{
    if (_g)
        InternalUpdateBehaviour();
}

void ParkGuardBehaviour::OnExitState(AIController&)
{
    if (!_g)
        return;
    // The hook comes first, so a behaviour cleans up while its animation state is still set.
    InternalOnExitState();
    EndLook(*_g);
}

// ---- The plainest one ----

/// Only looks like it.
class EmptyBehaviour : public ParkGuardBehaviour {};
COMPONENT(EmptyBehaviour).base<ParkGuardBehaviour>();

static const MindWords words[] = {{"stands there", "EmptyBehaviour", {{"enableFov", true}}},
                                  {"notices nothing", "EmptyBehaviour"}};

/// Gives the look of a guard's state to one that isn't made for guards.
class ParkGuardAdditionalStateBehaviour : public Component,
                                          public IAIStateCallbackReceiver,
                                          public ParkGuardLook {
public:
    void OnEnterState() override
    {
        if (ParkGuardNewAI* guard = OwnPart(*this, _guard))
            ShowLook(*guard);
    }
    void OnExitState() override
    {
        // Uses the guard that is held already and looks for none here; without one there is no
        // look to end.
        if (_guard)
            EndLook(*_guard);
    }

private:
    Ref<ParkGuardNewAI> _guard;
};
COMPONENT(ParkGuardAdditionalStateBehaviour).with(ParkGuardLook::describe);
