/*
 * Starts delayed calls as routines on one helper object that outlives the scenes. Calls on the
 * main thread start their routine directly; those from other threads go through a locked queue,
 * which OnUpdate empties by one entry a frame. The main thread is known only after OnStart, so
 * earlier calls are queued too.
 */
#include "core/lifetime/RoutineHelper.h"

#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"

#include <deque>
#include <mutex>
#include <thread>

struct WaitForObject {
    float time;
    std::function<void()> callback;
    bool isTimeScaleIndependent;
};

struct HelperState {
    Ref<RoutineHelper> instance;
    std::thread::id mainThread; // unset before the helper's first frame
    std::mutex lock;            // guards waiting
    std::deque<WaitForObject> waiting;
};

static PerRun<HelperState> state;

RoutineHelper& RoutineHelper::instance()
{
    if (!state->instance) {
        SceneObject& host = SceneObject::Create("Routine Helper");
        Scenes::Keep(host);
        state->instance = &host.Add<RoutineHelper>();
    }
    return *state->instance;
}

static Routine WaitForSecondsRoutine(Kept<WaitForObject> wait)
{
    if (wait->isTimeScaleIndependent)
        co_await RealSeconds{wait->time};
    else
        co_await Seconds{wait->time};
    wait->callback();
}

void RoutineHelper::WaitForSeconds(float seconds, std::function<void()> callback, bool isTimeScaleIndependent)
{
    WaitForObject wait{seconds, std::move(callback), isTimeScaleIndependent};
    if (std::this_thread::get_id() == state->mainThread) {
        RoutineHelper& helper = instance();
        helper.Start(WaitForSecondsRoutine(wait));
        return;
    }
    if (state->mainThread == std::thread::id())
        instance(); // early in the run: this is still the main thread
    std::lock_guard guard(state->lock);
    state->waiting.push_back(std::move(wait));
}

static Routine InFourFrames(Kept<std::function<void()>> action)
{
    // An action handed over in frame 10 runs in frame 14, despite the name of the public method.
    for (int i = 0; i < 4; ++i)
        co_await NextFrame{};
    (*action)();
}

void RoutineHelper::CallNextFrame(std::function<void()> action)
{
    Start(InFourFrames(action));
}

void RoutineHelper::OnStart()
{
    state->mainThread = std::this_thread::get_id();
}

void RoutineHelper::OnUpdate()
{
    std::unique_lock guard(state->lock);
    if (state->waiting.empty())
        return;
    // One entry a frame: of three queued together, the third begins to count its seconds two
    // frames after the first.
    WaitForObject next = std::move(state->waiting.front());
    state->waiting.pop_front();
    // Released before the start, so that other threads can queue again meanwhile.
    guard.unlock();
    Start(WaitForSecondsRoutine(next));
}
