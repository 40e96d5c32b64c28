#pragma once

#include "engine/object/Object.h"

/// How one thing remembers another: reads as none as soon as that is destroyed. `T` may be a contract.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : _thing(thing)
    {
        if (Object* object = thing ? ObjectOf(thing) : nullptr)
            _life = LifeHandle(object->life());
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

    T* get() const { return _life.object() ? _thing : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return _life.object(); }
    operator T*() const { return get(); }

    /// Whether it was given something that has since been destroyed.
    bool lost() const { return _life.ended(); }

private:
    T* _thing = nullptr;
    LifeHandle _life;
};
