#include "audio/AllSounds.h"

#define SOUND_TEXT(key, path) #key,
#define SOUND_GROUP(Group)                                                                                   \
    const char* KeyOf(SoundNames##Group name)                                                                \
    {                                                                                                        \
        static constexpr const char* keys[] = {SOUNDS_##Group(SOUND_TEXT)};                                  \
        return keys[int(name)];                                                                              \
    }
SOUND_GROUPS(SOUND_GROUP)
#undef SOUND_GROUP

const std::unordered_map<std::string_view, std::string_view>& AllSounds::allSounds()
{
#define SOUND_ROW(key, path) {#key, path},
#define SOUND_GROUP(Group) SOUNDS_##Group(SOUND_ROW)
    static const std::unordered_map<std::string_view, std::string_view> all = {SOUND_GROUPS(SOUND_GROUP)};
    return all;
}
