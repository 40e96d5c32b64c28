/*
 * Turns the events of a button into sound messages. StandardButtonAudio listens to the button on
 * its own object and passes the kind of sound to a settings asset, which picks a path and
 * dispatches it; playing it is left to whoever receives the message.
 */
#include "ui/buttons/StandardButtonAudio.h"

#include "core/messages/UIRootMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "ui/buttons/StandardButton.h"

RECORD(ButtonAudioSettings::Sounds)
    .field("paths", &ButtonAudioSettings::Sounds::paths)
    .field("isRandomising", &ButtonAudioSettings::Sounds::isRandomising);

ASSET(ButtonAudioSettings)
    .field("audioClick", &ButtonAudioSettings::_audioClick)
    .field("audioClickDenied", &ButtonAudioSettings::_audioClickDenied)
    .field("audioHighlighted", &ButtonAudioSettings::_audioHighlighted)
    .field("audioSelect", &ButtonAudioSettings::_audioSelect);

COMPONENT(StandardButtonAudio).needs("audioSettings", &StandardButtonAudio::_audioSettings);

void ButtonAudioSettings::TriggerAudio(AudioButtonTypes type)
{
    // Indexed by the enum's value, so the order here must match AudioButtonTypes. None has no
    // sounds.
    Sounds* const byType[] = {nullptr, &_audioClick, &_audioClickDenied, &_audioHighlighted, &_audioSelect};
    Sounds* sounds = byType[int(type)];
    if (!sounds || sounds->paths.empty())
        return;
    int count = int(sounds->paths.size());
    // In turn, index goes from -1 to 0 first; three paths give 0, 1, 2, 0. The check for an empty
    // list above keeps count from being 0 in the modulo.
    int chosen =
        sounds->isRandomising ? Random::Range(0, count) : sounds->index = (sounds->index + 1) % count;
    Messenger::Dispatch(NButtonAudio{.audioEvent = sounds->paths[size_t(chosen)]});
}

void StandardButtonAudio::OnCreate()
{
    auto* button = Get<StandardButton>();
    if (!button)
        return;
    button->onSetHighlighted.Add(this, [this](StandardButton&, bool isHighlighted) {
        if (isHighlighted)
            Play(AudioButtonTypes::Highlighted);
    });
    button->onClickDirect.Add(this, [this](StandardButton&) { Play(AudioButtonTypes::Click); });
    button->onClickDenied.Add(this, [this](StandardButton&) { Play(AudioButtonTypes::Click_Denied); });
}

void StandardButtonAudio::Play(AudioButtonTypes type)
{
    _audioSettings->TriggerAudio(type);
}
