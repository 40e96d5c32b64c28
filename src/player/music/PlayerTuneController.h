#pragma once

#include "core/contracts/Contracts.h"
#include "engine/object/Component.h"
#include "tunes/Tune.h"
#include "tunes/TunePositionOverrider.h"

#include <vector>

class BaseCharacterAnimation;
class CharacterMover;
class InstrumentData;
class PlayerInput;
class PlayerInteractionBlockingController;
class TuneEmitter;
class TuneImpactEmitter;
struct CForceStopTune;

/// Plays the hero's instruments: the selected tune sounds while the player holds Play, or the drum beats once. Only
/// tunes whose instrument is in the bag can be chosen. As a requirement it is satisfied while he doesn't play.
class PlayerTuneController : public Component, public IInteractionRequirement {
public:
    Tune selectedTune() const { return _selectedTune; }
    void SetSelectedTune(Tune tune);
    /// Whether the tune's instrument is in the bag.
    bool CanPlayTune(Tune tune) const;
    /// The next one that can be played; the same when there is no other.
    Tune GetNextTune(Tune old) const;

    /// A held song has been started and not stopped.
    bool isPlayingTune() const { return _isPlayingTune; }
    bool isSatisfied() const override { return !IsEmitterPlaying(); }

    void StartSong();
    /// One beat of the drum.
    void TriggerPulse();
    /// When forced, his side ends: the emitter plays on until Play is let go.
    void StopSong(bool forceStop);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    friend struct Description<PlayerTuneController>;

    /// The selected tune's, if it is one for held songs.
    TuneEmitter* songEmitter() const;
    const InstrumentData* instrument() const;
    bool IsEmitterPlaying() const;
    bool MayPlay() const;
    void SetPlayPressed(bool pressed);
    void ChooseTune();
    void TellSelection();
    void ShowInstrument(InstrumentType instrument);

    void Save();
    void Load();
    void SetNextTune();
    void OnForceStop(CForceStopTune& command);
    void OnAllowedChanged();

    Ref<TuneEmitter> _lureTuneEmitter;
    Ref<TuneEmitter> _sleepTuneEmitter;
    Ref<TuneImpactEmitter> _scareTuneEmitter;
    Ref<BaseCharacterAnimation> _anim;
    Ref<CharacterMover> _mover;
    Ref<PlayerInput> _input;                                   // he plays only while he can be moved
    std::vector<Ref<IInteractionRequirement>> _actionStoppers; // none plays unless all are satisfied
    Ref<PlayerInteractionBlockingController> _interactionBlocker;
    Ref<SceneObject> _wornDrum; // on his back, once he has found it

    Tune _selectedTune = Tune::Lure;
    bool _isPlayingTune = false;
    bool _isPlayingPressed = false;
    TunePositionOverrider _tunePositionOverrider; // for instruments that are played standing still
};
