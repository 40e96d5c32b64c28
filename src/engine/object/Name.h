#pragma once

#include "engine/json/Json.h"
#include "engine/object/Form.h"

#include <algorithm>
#include <string>

class CopyMap;
class FieldReader;

namespace Value {
/// A text in a template's arguments.
template <size_t size>
struct Words {
    constexpr Words(const char (&from)[size]) { std::copy_n(from, size, text); }
    char text[size];
};

void ReadName(const Json& json, std::string& name, const char* what, bool (*isThere)(const std::string&),
              FieldReader& reader);
} // namespace Value

/// A name that content gives to something of a table. `check` reports those that the table doesn't have. Each kind
/// is declared in a line:
///
///     using SoundName = Name<"sound", AllSounds::Has>;
template <Value::Words what, bool (*isThere)(const std::string&)>
class Name : public std::string {
public:
    using std::string::string;
    Name(std::string name) : std::string(std::move(name)) {}
};

/// Reports those of a list that stand for nothing.
template <class SomeName>
void CheckNames(const Json& list, FieldReader& reader)
{
    SomeName name;
    for (const Json& item : list.items())
        Value::Kind<SomeName>::Read(item, name, reader);
}

template <Value::Words what, bool (*isThere)(const std::string&)>
struct Value::Kind<Name<what, isThere>> {
    using Type = Name<what, isThere>;
    static void Read(const Json& json, Type& value, FieldReader& reader)
    {
        ReadName(json, value, what.text, isThere, reader);
    }
    static Json Write(const Type& value) { return std::string(value); }
    static void Copy(const Type& from, Type& to, const CopyMap&) { to = from; }
    static Form Tell() { return FormOfName(what.text); }
};
