#pragma once

#include "engine/object/Name.h"

#include <string>
#include <unordered_map>

/// Names a sound by its key. Code may also use a value of the enumerations in SoundNames.h, which the compiler
/// checks: `SoundNamesPlayer::player_jump`.
class SoundKey {
public:
    SoundKey(std::string text) : _text(std::move(text)) {}
    SoundKey(const char* text) : _text(text) {}
    template <class Name>
    requires std::is_enum_v<Name> SoundKey(Name name) : _text(KeyOf(name)) {}

    const std::string& text() const { return _text; }

private:
    std::string _text;
};

/// The path of every sound by its key: those of content/sounds/Sounds.txt, and what sound banks add to them.
class AllSounds {
public:
    static const std::unordered_map<std::string, std::string>& allSounds();
    static bool Has(const std::string& key) { return allSounds().count(key); }

    /// "amb_beach2D" for "event:/Amb/Beach-2D": "/" and spaces become "_", "-" and "_" go and what follows them
    /// begins in upper case, and each part begins in lower case.
    static std::string KeyOf(const std::string& path);
};

/// A sound's key in content.
using SoundName = Name<"sound", AllSounds::Has>;

/// As for any name, but `check` also tells which sound is likely to be meant.
template <>
struct Value::Kind<SoundName> {
    static constexpr const char* form = "name of a sound";
    static void Read(const Json& json, SoundName& name, FieldReader& reader);
    static Json Write(const SoundName& name) { return std::string(name); }
    static void Copy(const SoundName& from, SoundName& to, const CopyMap&) { to = from; }
};
