#pragma once

#include "engine/event/Delegate.h"

#include <optional>

/// An answer without a value.
struct Nothing {};

/// What somebody answers a routine later. It can be given wherever a callback is wanted:
///
///     Answer<SceneResult> loaded;
///     Scenes::Load("Hut", loaded);
///     if (!(co_await loaded).scene)
///         co_return;
///
/// The first answer counts. One that comes after the routine was stopped falls into nothing.
template <class T = Nothing>
class Answer {
public:
    template <class... Args>
    operator Delegate<Args...>() const
    {
        return {nullptr, [given = _given](Args... args) {
                    if (!*given)
                        given->emplace(static_cast<Args>(args)...);
                }};
    }

    /// For whoever keeps it until he knows.
    void Give(T value) const
    {
        if (!*_given)
            *_given = std::move(value);
    }

    bool isGiven() const { return _given->has_value(); }
    const T& value() const { return **_given; }

private:
    std::shared_ptr<std::optional<T>> _given = std::make_shared<std::optional<T>>();
};
