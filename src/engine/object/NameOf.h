#pragma once

#include "engine/object/EnumNames.h"

#include <string>

/// What a value of an enumeration is called in authored files; `otherwise` for one that has no name there.
template <class T>
std::string NameOf(T value, const std::string& otherwise = {})
{
    for (const auto& [each, name] : EnumNames<T>::all)
        if (each == value)
            return name;
    return otherwise;
}
