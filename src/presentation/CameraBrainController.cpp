/*
 * Passes blend settings from static callers to the controllers that listen, through two events and
 * a brain reference shared between them.
 */
#include "presentation/CameraBrainController.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

COMPONENT(CameraBrainController).needs("brain", &CameraBrainController::_brain);

struct SharedBlend {
    Event<float> onSetBlendTime;
    Event<Ease> onSetBlendEase;
    Ref<CameraBrain> brain; // of the last controller that woke
};

static PerRun<SharedBlend> shared;

void CameraBrainController::SetBlendTime(float seconds)
{
    shared->onSetBlendTime(seconds);
}

void CameraBrainController::SetBlendEase(Ease style)
{
    shared->onSetBlendEase(style);
}

CameraBrain* CameraBrainController::brain()
{
    return shared->brain;
}

void CameraBrainController::OnCreate()
{
    // A later controller takes this one's place for brain(), but its listeners join the earlier
    // ones, so both brains get the blend settings.
    shared->brain = _brain;
    shared->onSetBlendTime.Add(this, &CameraBrainController::OnSetBlendTime);
    shared->onSetBlendEase.Add(this, &CameraBrainController::OnSetBlendEase);
}
