#pragma once

#include "engine/object/Ref.h"

class ITuneEffect;
class ITuneEmitter;
class MinigameBeatsAndDots;

/// For effects whose completion may come with a rhythm game.
class WithMusicPuzzle {
public:
    /// Whether an indicator says that there is one: it is still to be won, or can be played again and again.
    bool showMinigameIndicator() const;

protected:
    /// There is one, and the player hasn't won it yet.
    bool hasUnsolvedPuzzle() const;
    /// Lets the player play it, unless he has won it and once is enough. When it ends, `effect` is completed by
    /// `source`; both may be none.
    void PlayPuzzle(ITuneEmitter* source, ITuneEffect* effect) const;

private:
    Ref<MinigameBeatsAndDots> _beatsAndDots;
    bool _completeOnceOnly = true;

protected:
    /// What designers set in an effect that has one.
    static constexpr auto describePuzzle = [](auto& type) {
        type.field("beatsAndDots", &WithMusicPuzzle::_beatsAndDots)
            .field("completeOnceOnly", &WithMusicPuzzle::_completeOnceOnly);
    };
};
