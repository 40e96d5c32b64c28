#pragma once

#include "core/bus/Messenger.h"

class Component;
class ITuneEffect;
class ITuneEmitter;
class MinigameBeatsAndDots;
enum class MinigameToPlay : int;
enum class Tune : int;

struct CPlayerSetNextTune : IMessage {};

struct CForceStopTune : IMessage {
    Tune tune{};
};

/// Also sent when the hero's record is loaded.
struct NPlayerChangedSelectedTune : IMessage {
    Tune tune{};
};

struct NPlayerStartPlaying : IMessage {
    Tune tune{};
};

/// One beat of the drum.
struct NPlayerPlayPulse : IMessage {
    Tune tune{};
};

struct NPlayerStopPlaying : IMessage {
    Tune tune{};
    bool loudEnding = false;
};

struct NPlayingWrongTune : IMessage {
    Tune wrongTune{};
    Tune correctTune{};
};

/// The inspiration level is too low for what was played at.
struct NPlayingInsufficientLevel : IMessage {};

struct NPlayingTuneLevelUp : IMessage {
    int level = 0;
};

struct NTriggerMinigameUI : IMessage {
    MinigameToPlay minigameToPlay{};
    MinigameBeatsAndDots* beatsAndDots = nullptr;
    bool canCompleteGameOnlyOnce = false;
    ITuneEmitter* tuneEmitterSource = nullptr;
    ITuneEffect* tuneEffect = nullptr;
};

struct NEndMinigame : IMessage {
    Component* gameClass = nullptr; // the minigame that ended
};

struct CStopMinigame : IMessage {};

struct NInstrumentTabClicked : IMessage {
    Tune tune{};
};

/// Stops one of two music emitters and starts the other.
struct CSwapEndMusic : IMessage {
    bool startEndMusic = false;
};
