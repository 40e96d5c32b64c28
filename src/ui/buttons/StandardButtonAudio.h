#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/Component.h"

enum class AudioButtonTypes { None, Click, Click_Denied, Highlighted, Select };

/// What buttons sound like. Those that share the file take turns with its sounds.
class ButtonAudioSettings : public Asset {
public:
    /// The sounds of one event, played in turn or by chance.
    struct Sounds {
        std::vector<std::string> paths;
        bool isRandomising = false;
        int index = -1; // the last one played in turn
    };

    void TriggerAudio(AudioButtonTypes type);

private:
    friend struct Description<ButtonAudioSettings>;

    Sounds _audioClick;
    Sounds _audioClickDenied;
    Sounds _audioHighlighted;
    Sounds _audioSelect;
};

/// Lets the button beside it be heard.
class StandardButtonAudio : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<StandardButtonAudio>;

    void Play(AudioButtonTypes type);

    Ref<ButtonAudioSettings> _audioSettings;
};
