#pragma once

#include "tunes/EmitterReach.h"
#include "tunes/TuneContracts.h"

class SphereCollider;

/// Plays a held tune: it starts at every reactor that is in view, follows who comes and goes, and stops at all of
/// them. As a requirement it is satisfied while it is silent.
class TuneEmitter : public EmitterReach<ITuneReactor>, public virtual IInteractionRequirement {
public:
    /// `level` is the inspiration of who plays.
    void StartSong(int level);
    void StopSong();

    bool isPlayingTune() const override { return _isPlayingTune; }
    bool isSatisfied() const override { return !_isPlayingTune; }

    /// Whether a reactor in view asks for a loud ending. Ask before the song stops.
    bool HasLoudEndingReactors() const;

    void OnStart() override;

private:
    friend struct Description<TuneEmitter>;

    void OnVisible(ITuneReactor& reactor) override;
    void OnNotVisible(ITuneReactor& reactor) override;

    Ref<SphereCollider> _collider; // its volume, which takes the size of the playing area
    bool _isPlayingTune = false;
    int _playingLevel = 0;
};
