#pragma once

#include <type_traits>

/// What a routine takes when it needs a closure or a plain structure. g++ 12 destroys these twice when they are made
/// inside a `co_await` expression, so this takes only what has a name there already:
///
///     Routine Chime::RingThen(Kept<Delegate<>> then);
///
///     Delegate<> then(this, [song] { song->Play(); });
///     co_await RingThen(then);
template <class T>
class Kept {
public:
    Kept(const T& thing) : _thing(thing) {}
    Kept(const T&&) = delete;

    T& operator*() { return _thing; }
    T* operator->() { return &_thing; }

private:
    T _thing;
};

/// Whether a routine's parameter could be such a thing.
template <class Parameter, class T = std::remove_cvref_t<Parameter>>
constexpr bool MustBeKept()
{
    constexpr bool bindsToNamedOnly =
        std::is_lvalue_reference_v<Parameter> && !std::is_const_v<std::remove_reference_t<Parameter>>;
    if constexpr (bindsToNamedOnly ||
                  !requires { sizeof(T); }) // the latter is a closure that is a routine itself
        return false;
    else
        return !std::is_trivially_destructible_v<T> &&
               (std::is_aggregate_v<T> || requires { &T::operator(); });
}
