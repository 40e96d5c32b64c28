#pragma once

#include <utility>

/// The names of an enumeration's values in authored files. ENUM_NAMES stands beside the enumeration:
///
///     enum class Tune { Lure, Sleep };
///     ENUM_NAMES(Tune, {Tune::Lure, "Lure"}, {Tune::Sleep, "Sleep"})
template <class T>
struct EnumNames;

#define ENUM_NAMES(T, ...)                                                                                   \
    template <>                                                                                              \
    struct EnumNames<T> {                                                                                    \
        static constexpr std::pair<T, const char*> all[] = {__VA_ARGS__};                                    \
    };
