#include "audio/MusicManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundBank.h"
#include "engine/journey/Journey.h"

/// `check music is event:/Music/Intro`: the piece that plays. `check music Area is 1`: what a parameter tells it.
static const Journey::Noun music("music", [](const Journey::Words& words) {
    if (!words.empty())
        return Json(Audio::Parameter(SoundParameter::IdOf(words.front())));
    const std::string& event = MusicManager::CurrentEvent();
    return event.empty() ? Json() : Json(event);
});
