#pragma once

#include <utility>

class Object;

/// Tells whether an object still exists, and outlives it for those who ask.
struct Life {
    Object* object;
    int holders = 1; // the game plays on one thread
};

/// A share in a `Life`.
class LifeHandle {
public:
    LifeHandle() = default;
    explicit LifeHandle(Life* life) : _life(life)
    {
        if (_life)
            ++_life->holders;
    }
    LifeHandle(const LifeHandle& other) : LifeHandle(other._life) {}
    LifeHandle(LifeHandle&& other) noexcept : _life(std::exchange(other._life, nullptr)) {}
    LifeHandle& operator=(LifeHandle other) noexcept
    {
        std::swap(_life, other._life);
        return *this;
    }
    ~LifeHandle()
    {
        if (_life && --_life->holders == 0)
            delete _life;
    }

    Object* object() const { return _life ? _life->object : nullptr; }
    /// Whether there is an object that has gone.
    bool ended() const { return _life && !_life->object; }

private:
    Life* _life = nullptr;
};
