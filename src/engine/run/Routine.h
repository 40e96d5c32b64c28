#pragma once

#include "engine/object/Object.h"
#include "engine/run/Kept.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

// What a routine can wait for. Each of them yields at least once.
struct NextFrame {};
struct EndOfFrame {};  // after drawing
struct PhysicsStep {}; // after the next one
struct Seconds {       // of game time
    float seconds;
};
struct RealSeconds {
    float seconds;
};
template <class Condition>
struct Until { // looked at once a frame
    template <class Given>
    explicit Until(Given&& condition) : condition(std::forward<Given>(condition))
    {
        static_assert(std::is_lvalue_reference_v<Given> || std::is_trivially_destructible_v<Given>,
                      "g++ 12 destroys such captures twice: capture by reference, or name the closure first");
    }
    Condition condition;
};
template <class Given>
Until(Given&&) -> Until<std::decay_t<Given>>;
template <class T>
class Answer; // of somebody else, see Answer.h

/// What a started routine is known by. Harmless once the routine has ended.
class RoutineHandle {
public:
    bool running() const;
    /// Ends the routine; one that stops itself goes on to its next wait first.
    void Stop();

private:
    friend class Routines;
    std::weak_ptr<struct RunningRoutine> _routine;
};

/// A function that waits across frames:
///
///     Routine Chime::Ring(int times)
///     {
///         while (times-- > 0) {
///             onRing();
///             co_await Seconds{0.5f};
///         }
///     }
///
/// `component.Start(Ring(3))` runs it up to its first wait inside that call. Arguments go in by value. Another
/// routine can be awaited; it then runs as a stretch of this one.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine()
    {
        if (_handle)
            _handle.destroy();
    }

    /// Runs to the next wait, whatever it waited for. False when it has ended. Throws what it threw.
    bool Step();
    bool done() const;

    struct Wait {
        enum class For : uint8_t { Frame, EndOfFrame, PhysicsStep, GameTime, RealTime, Condition };
        For what = For::Frame;
        int64_t since = 0; // frame in which the wait began
        double until = 0;
        void* condition = nullptr; // of the coroutine's own
        bool (*holds)(void* condition) = nullptr;
    };

    /// What the routine, or the one that it awaits, is waiting for.
    const Wait& wait() const;

private:
    explicit Routine(Handle handle) : _handle(handle) {}

    Handle _handle;
};

struct Routine::promise_type {
    /// One for each started routine, shared by all that it awaits.
    struct Flow {
        Handle innermost;
        Wait wait;
    };
    struct Waiter {
        Wait wait;

        bool await_ready() const { return false; }
        void await_suspend(Handle handle);
        void await_resume() const {}
    };
    template <class Condition>
    struct ConditionWaiter : Waiter {
        explicit ConditionWaiter(Condition condition)
            : Waiter{{Wait::For::Condition}}, condition(std::move(condition))
        {
        }
        void await_suspend(Handle handle)
        {
            wait.condition = &condition;
            wait.holds = [](void* condition) -> bool { return (*static_cast<Condition*>(condition))(); };
            Waiter::await_suspend(handle);
        }
        Condition condition;
    };
    template <class T>
    struct AnswerWaiter : Waiter {
        Answer<T>& answer;

        void await_suspend(Handle handle)
        {
            wait.condition = &answer;
            wait.holds = [](void* answer) { return static_cast<Answer<T>*>(answer)->isGiven(); };
            Waiter::await_suspend(handle);
        }
        const T& await_resume() const { return answer.value(); }
    };
    struct Child {
        Routine routine;

        bool await_ready() const { return routine.done(); }
        Handle await_suspend(Handle parent);
        void await_resume() const;
    };
    struct Final {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) noexcept;
        void await_resume() const noexcept {}
    };

    Flow own;
    Flow* flow = &own;
    Handle parent;
    std::exception_ptr error;

    Routine get_return_object();
    std::suspend_always initial_suspend() { return {}; }
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    Waiter await_transform(NextFrame) { return {{Wait::For::Frame}}; }
    Waiter await_transform(EndOfFrame) { return {{Wait::For::EndOfFrame}}; }
    Waiter await_transform(PhysicsStep) { return {{Wait::For::PhysicsStep}}; }
    Waiter await_transform(Seconds wait);
    Waiter await_transform(RealSeconds wait);
    template <class Condition>
    ConditionWaiter<Condition> await_transform(Until<Condition> wait)
    {
        return ConditionWaiter<Condition>(std::move(wait.condition));
    }
    template <class T>
    AnswerWaiter<T> await_transform(Answer<T>& answer)
    {
        return {{{Wait::For::Condition}}, answer};
    }
    auto await_transform(RoutineHandle other)
    {
        return ConditionWaiter([other] { return !other.running(); });
    }
    Child await_transform(Routine routine) { return {std::move(routine)}; }
};

template <class... Parameters>
struct std::coroutine_traits<Routine, Parameters...> {
    static_assert((!MustBeKept<Parameters>() && ...), "g++ 12 may destroy it twice: take it as Kept<T>");
    using promise_type = Routine::promise_type;
};

/// Steps all started routines. A routine ends with its owner, or when it is stopped.
class Routines {
public:
    static RoutineHandle Start(Object* owner, Routine routine);
    static void StopAllOf(const Object* owner);

    // The frame's three moments for routines.
    static void RunDue();
    static void RunPhysicsStep();
    static void RunEndOfFrame();

private:
    static void RunAll(bool (*isDue)(const Routine::Wait&));
};
