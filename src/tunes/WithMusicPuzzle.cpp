/*
 * Decides whether an effect's rhythm game is on offer and requests it by message, handing over the
 * source and effect that belong to it.
 */
#include "tunes/WithMusicPuzzle.h"

#include "core/messages/TuneMessages.h"
#include "text/settings/SettingsManager.h"
#include "tunes/TuneContracts.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

bool WithMusicPuzzle::hasUnsolvedPuzzle() const
{
    return _beatsAndDots && !_beatsAndDots->isPuzzleComplete();
}

bool WithMusicPuzzle::showMinigameIndicator() const
{
    // A game that may be won only once is withdrawn after the win; otherwise it stays on offer.
    return _beatsAndDots && (!_completeOnceOnly || hasUnsolvedPuzzle());
}

void WithMusicPuzzle::PlayPuzzle(ITuneEmitter* source, ITuneEffect* effect) const
{
    // The skip setting blocks the launch but not showMinigameIndicator, so whoever draws the mark
    // must test the setting too, as TuneTarget does.
    if (showMinigameIndicator() && !SettingsManager::skipMusicGame)
        Messenger::Dispatch(NTriggerMinigameUI{.minigameToPlay = MinigameToPlay::MusicMinigame,
                                               .beatsAndDots = _beatsAndDots,
                                               .canCompleteGameOnlyOnce = _completeOnceOnly,
                                               .tuneEmitterSource = source,
                                               .tuneEffect = effect});
}
