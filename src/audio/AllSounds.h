#pragma once

#include "audio/SoundNames.h"
#include "engine/object/Name.h"

#include <string>
#include <string_view>
#include <unordered_map>

/// The text of a key: `KeyOf(SoundNamesPlayer::player_jump)` is "player_jump".
#define SOUND_GROUP(Group) const char* KeyOf(SoundNames##Group name);
SOUND_GROUPS(SOUND_GROUP)
#undef SOUND_GROUP

/// Names a sound, by its key or by a value of the enumerations.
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

/// The path of every sound by its key.
class AllSounds {
public:
    static const std::unordered_map<std::string_view, std::string_view>& allSounds();
    static bool Has(const std::string& key) { return allSounds().count(key); }
};

/// A sound's key in content.
using SoundName = Name<"sound", AllSounds::Has>;
