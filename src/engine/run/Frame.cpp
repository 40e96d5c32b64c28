#include "engine/run/Frame.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Canvas.h"
#include "engine/input/Input.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/ComponentLists.h"
#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/render/Drawing.h"
#include "engine/run/PerRun.h"
#include "engine/run/Routine.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"

static PerRun<double> steppedUntil; // game time that physics has played

static void PlayPhysics()
{
    for (; *steppedUntil + Time::physicsStep <= Time::now(); *steppedUntil += Time::physicsStep) {
        ComponentLists::PhysicsStep();
        Physics::Step();
        Routines::RunPhysicsStep();
    }
}

void PlayFrame(float realDelta)
{
    Time::Advance(realDelta);

    Input::Step();
    Assets::StepLoads();
    Scenes::StepLoads();
    ComponentLists::Start();
    Routines::RunDue();
    Tweens::Step();
    ComponentLists::Update();
    Navigation::Step();
    PlayPhysics();
    ComponentLists::LateUpdate();
    Audio::Step(realDelta);
    Canvas::DrawAll();
    Drawing::DrawFrame();
    Routines::RunEndOfFrame();
    DestroyRequested();
}
