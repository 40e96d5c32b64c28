#pragma once

#include <string>

class Type;

namespace Value {

template <class T>
struct Kind; // how a value is read, written and copied, see Describe.h

/// How a value is written in content, told to designers.
struct Form {
    std::string text;
    const Type* record = nullptr; // whose fields it has
};

/// Every kind of value tells its form: in a constant text, or through a method.
template <class T>
Form FormOf()
{
    if constexpr (requires { Kind<T>::form; })
        return {Kind<T>::form};
    else
        return Kind<T>::Tell();
}

Form FormOfName(const char* what);

} // namespace Value
