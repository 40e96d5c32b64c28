#pragma once

#include <utility>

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

/// Static state that one call resets between tests: `static PerRun<State> state;`, then `state->field`. When the program
/// ends without that call, perhaps in the middle of a frame as the display has gone, it is left as it is.
template <class T>
class PerRun final : PerRunBase {
public:
    T* operator->() { return &**this; }
    T& operator*()
    {
        if (!_value) [[unlikely]] {
            _value = new T();
            Join();
        }
        return *_value;
    }

private:
    void Reset() override { delete std::exchange(_value, nullptr); }

    T* _value = nullptr;
};
