#pragma once

#include "engine/object/Object.h"

#include <cstddef>
#include <cstring>
#include <memory>
#include <type_traits>

/// Something to call: a method of an object, a function, or a closure bound to an owner. It knows its object, so
/// the same object and method are recognised again, and it is silent once the object has gone.
template <class... Args>
class Delegate {
public:
    Delegate() = default;

    /// A method of `target`. `target` may be a contract.
    template <class T, class Signature, class Class>
    requires std::is_function_v<Signature> Delegate(T* target, Signature Class::*method)
        : _owner(ObjectOf(target)->life()), _target(static_cast<Class*>(target)) // alike from all subclasses
    {
        static_assert(sizeof method <= sizeof _method);
        std::memcpy(_method, &method, sizeof method);
        _call = [](const Delegate& self, Args... args) {
            Signature Class::*stored;
            std::memcpy(&stored, self._method, sizeof stored);
            (static_cast<Class*>(self._target)->*stored)(static_cast<Args>(args)...);
        };
    }

    /// A closure that must not run after `owner` has gone; none for one that may always run.
    template <class F>
    requires(!std::is_member_function_pointer_v<F> && std::is_invocable_v<F&, Args...>)
        Delegate(Object* owner, F closure)
        : _owner(owner ? owner->life() : nullptr), _closure(std::make_shared<F>(std::move(closure)))
    {
        _target = _closure.get();
        _call = [](const Delegate& self, Args... args) {
            std::shared_ptr<void> kept = self._closure; // it may replace the delegate that it is called by
            (*static_cast<F*>(kept.get()))(static_cast<Args>(args)...);
        };
    }

    /// A plain function.
    Delegate(void (*function)(Args...)) : _target(reinterpret_cast<void*>(function))
    {
        _call = [](const Delegate& self, Args... args) {
            reinterpret_cast<void (*)(Args...)>(self._target)(static_cast<Args>(args)...);
        };
    }

    /// Does nothing when unset or when the owner has gone.
    void operator()(Args... args) const
    {
        if (_call && !_owner.ended())
            _call(*this, static_cast<Args>(args)...);
    }

    /// The same, recognised as the same, but silent also once `span` has gone.
    Delegate During(const Object& span) const
    {
        Delegate bounded;
        bounded._owner = LifeHandle(span.life());
        bounded._target = _target;
        std::memcpy(bounded._method, _method, sizeof _method);
        bounded._closure = std::make_shared<Delegate>(*this);
        bounded._call = [](const Delegate& self, Args... args) {
            std::shared_ptr<void> kept = self._closure;
            (*static_cast<const Delegate*>(kept.get()))(static_cast<Args>(args)...);
        };
        return bounded;
    }

    explicit operator bool() const { return _call && !_owner.ended(); }

    bool operator==(const Delegate& other) const
    {
        return _target == other._target && std::memcmp(_method, other._method, sizeof _method) == 0;
    }

private:
    LifeHandle _owner;
    void* _target = nullptr;
    alignas(void*) std::byte _method[2 * sizeof(void*)] = {};
    void (*_call)(const Delegate&, Args...) = nullptr;
    std::shared_ptr<void> _closure;
};
