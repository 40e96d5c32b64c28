#pragma once

#include "engine/object/Life.h"

#include <cstdint>
#include <type_traits>

class Type;

/// The root of whatever can be referred to: scene objects, components, assets, and the game's own long-lived
/// things. Whoever owns it may destroy it at any time; references then read as none.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// Never given twice in a run.
    int64_t instanceId() const { return _instanceId; }

    /// Whether it is to go at the end of the frame, by its own or with an object above it.
    virtual bool destroyRequested() const { return _destroyRequested; }

    Life* life() const { return _life; }

protected:
    /// From here on every reference reads as none.
    void EndLife() { _life->object = nullptr; }

    bool _destroyRequested = false;

private:
    Life* _life;
    int64_t _instanceId;
};

/// The object behind a pointer to it or to a contract that it implements.
template <class T>
Object* ObjectOf(T* thing)
{
    if constexpr (std::is_convertible_v<T*, const Object*>)
        return const_cast<Object*>(static_cast<const Object*>(thing));
    else
        return const_cast<Object*>(dynamic_cast<const Object*>(thing));
}
