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
#include "engine/run/Stopwatch.h"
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

static void (*hearPhase)(const char* phase, float seconds);

void MeasurePhases(void (*hear)(const char* phase, float seconds))
{
    hearPhase = hear;
}

static void Play(const char* phase, void (*play)())
{
    if (!hearPhase)
        return play();
    Stopwatch watch;
    play();
    hearPhase(phase, watch.seconds());
}

void PlayFrame(float realDelta)
{
    Time::Advance(realDelta);

    Play("input", Input::Step);
    Play("loading", [] {
        Assets::StepLoads();
        Scenes::StepLoads();
    });
    Play("start", [] { ComponentLists::Start(); });
    Play("routines", Routines::RunDue);
    Play("tweens", Tweens::Step);
    Play("update", ComponentLists::Update);
    Play("navigation", Navigation::Step);
    Play("physics", PlayPhysics);
    Play("late update", ComponentLists::LateUpdate);
    Audio::Step(realDelta);
    Play("canvases", Canvas::DrawAll);
    Play("drawing", Drawing::DrawFrame);
    Play("end", [] {
        Routines::RunEndOfFrame();
        DestroyRequested();
    });
}
