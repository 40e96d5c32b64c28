#include "engine/run/Frame.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/object/ComponentLists.h"
#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"
#include "engine/run/Routine.h"
#include "engine/run/Time.h"

static PerRun<double> steppedUntil; // game time that physics has played

static void PlayPhysics()
{
    for (; *steppedUntil + Time::physicsStep <= Time::now(); *steppedUntil += Time::physicsStep) {
        ComponentLists::PhysicsStep();
        Routines::RunPhysicsStep();
    }
}

void PlayFrame(float realDelta)
{
    Time::Advance(realDelta);

    Assets::StepLoads();
    Scenes::StepLoads();
    ComponentLists::Start();
    Routines::RunDue();
    ComponentLists::Update();
    PlayPhysics();
    ComponentLists::LateUpdate();
    Audio::Step(realDelta);
    Routines::RunEndOfFrame();
    DestroyRequested();
}
