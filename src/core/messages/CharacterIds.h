#pragma once

#include "engine/object/EnumNames.h"
#include "engine/object/Name.h"

/// Everybody who speaks or is spoken of. Each has a file: people/Flannel.person.json. Its name is his in all content, and
/// its "number" the value, which others get anew in each run. Code names only those whom it treats in a way of their own.
enum class CharacterIds : int {
    None = 0,
    Orvanel = 1, // the hero
    Quellip = 394,
};

template <>
struct EnumNames<CharacterIds> {
    using Named = std::pair<CharacterIds, const char*>;

    static constexpr struct Everybody {
        const Named* begin() const;
        const Named* end() const;
    } all{};
};

template <>
struct Value::Kind<CharacterIds> {
    static constexpr const char* form = "name of a person";
    static void Read(const Json& json, CharacterIds& value, FieldReader& reader);
    static Json Write(CharacterIds value);
    static void Copy(CharacterIds from, CharacterIds& to, const CopyMap&) { to = from; }
};
