#include "engine/run/Routine.h"

#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <vector>

using Wait = Routine::Wait;

// ---- The coroutine ----

Routine Routine::promise_type::get_return_object()
{
    own.innermost = Handle::from_promise(*this);
    return Routine(own.innermost);
}

void Routine::promise_type::Waiter::await_suspend(Handle handle)
{
    wait.since = Time::frame();
    handle.promise().flow->wait = wait;
}

Routine::Handle Routine::promise_type::Child::await_suspend(Handle parent)
{
    // The child may have been stepped before: go on where it stands.
    promise_type& child = routine._handle.promise();
    Flow* flow = parent.promise().flow;
    Handle innermost = child.own.innermost;
    for (Handle each = innermost; each; each = each.promise().parent)
        each.promise().flow = flow;
    child.parent = parent;
    flow->innermost = innermost;
    return innermost;
}

void Routine::promise_type::Child::await_resume() const
{
    if (routine._handle.promise().error)
        std::rethrow_exception(routine._handle.promise().error);
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle ended) noexcept
{
    Handle parent = ended.promise().parent;
    if (!parent)
        return std::noop_coroutine();
    ended.promise().flow->innermost = parent;
    return parent;
}

Routine::promise_type::Waiter Routine::promise_type::await_transform(Seconds wait)
{
    return {{Wait::For::GameTime, 0, Time::now() + wait.seconds}};
}

Routine::promise_type::Waiter Routine::promise_type::await_transform(RealSeconds wait)
{
    return {{Wait::For::RealTime, 0, Time::realNow() + wait.seconds}};
}

bool Routine::Step()
{
    if (done())
        return false;
    _handle.promise().own.innermost.resume();
    if (std::exception_ptr error = std::exchange(_handle.promise().error, nullptr))
        std::rethrow_exception(error);
    return !done();
}

bool Routine::done() const
{
    return !_handle || _handle.done();
}

const Wait& Routine::wait() const
{
    return _handle.promise().own.wait;
}

// ---- The started ones ----

struct RunningRoutine {
    LifeHandle owner;
    Routine routine;
    bool isStepping = false;
    bool stopped = false;

    bool ended() const { return stopped || owner.ended() || routine.done(); }

    void StepWhen(bool (*isDue)(const Wait&))
    {
        isStepping = true;
        try {
            if (isDue(routine.wait()))
                routine.Step();
        } catch (const std::exception& error) {
            Log::Error(std::string("a routine ended early: ") + error.what());
            stopped = true;
        }
        isStepping = false;
    }
};

static PerRun<std::vector<std::shared_ptr<RunningRoutine>>> running;

bool RoutineHandle::running() const
{
    std::shared_ptr<RunningRoutine> routine = _routine.lock();
    return routine && !routine->ended();
}

void RoutineHandle::Stop()
{
    if (std::shared_ptr<RunningRoutine> routine = _routine.lock())
        routine->stopped = true;
}

RoutineHandle Routines::Start(Object* owner, Routine routine)
{
    auto started =
        std::make_shared<RunningRoutine>(LifeHandle(owner ? owner->life() : nullptr), std::move(routine));
    RoutineHandle handle;
    handle._routine = started;
    running->push_back(started);
    started->StepWhen([](const Wait&) { return true; });
    return handle;
}

void Routines::StopAllOf(const Object* owner)
{
    for (const auto& each : *running)
        if (each->owner.object() == owner)
            each->stopped = true;
}

void Routines::RunAll(bool (*isDue)(const Wait&))
{
    size_t count = running->size(); // those started meanwhile have had their first stretch
    for (size_t i = 0; i < count; ++i) {
        RunningRoutine& each = *(*running)[i];
        if (!each.ended() && !each.isStepping)
            each.StepWhen(isDue);
    }

    // What an ended routine held may start others as it goes, so it goes last.
    auto ended = std::stable_partition(running->begin(), running->end(),
                                       [](const auto& each) { return each->isStepping || !each->ended(); });
    std::vector<std::shared_ptr<RunningRoutine>> gone(std::make_move_iterator(ended),
                                                      std::make_move_iterator(running->end()));
    running->erase(ended, running->end());
}

void Routines::RunDue()
{
    RunAll([](const Wait& wait) {
        if (wait.since >= Time::frame())
            return false;
        switch (wait.what) {
        case Wait::For::Frame:
            return true;
        case Wait::For::GameTime:
            return Time::now() >= wait.until;
        case Wait::For::RealTime:
            return Time::realNow() >= wait.until;
        case Wait::For::Condition:
            return wait.holds(wait.condition);
        default:
            return false;
        }
    });
}

void Routines::RunPhysicsStep()
{
    RunAll([](const Wait& wait) { return wait.what == Wait::For::PhysicsStep; });
}

void Routines::RunEndOfFrame()
{
    RunAll([](const Wait& wait) { return wait.what == Wait::For::EndOfFrame; });
}
