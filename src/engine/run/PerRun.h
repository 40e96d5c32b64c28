#pragma once

#include <memory>

/// Base of everything static that must not outlive a run of the program or a test.
class PerRunBase {
public:
    /// Destroys every static state, the newest first; each is made anew at its next use.
    static void ResetAll();

protected:
    constexpr PerRunBase() = default;
    ~PerRunBase() = default;

    void Join();
    virtual void Reset() = 0;
};

/// Static state that one call resets between tests: `static PerRun<State> state;`, then `state->field`.
template <class T>
class PerRun final : PerRunBase {
public:
    constexpr PerRun() = default;
    ~PerRun() = default;

    T* operator->() { return &**this; }
    T& operator*()
    {
        if (!_value) [[unlikely]] {
            _value = std::make_unique<T>();
            Join();
        }
        return *_value;
    }

private:
    void Reset() override { _value.reset(); }

    std::unique_ptr<T> _value;
};
