#include "tunes/WithMusicPuzzle.h"

#include "core/messages/TuneMessages.h"
#include "text/settings/SettingsManager.h"
#include "tunes/TuneContracts.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

bool WithMusicPuzzle::hasUnsolvedPuzzle() const
{
    return _beatsAndDots && !_beatsAndDots->isPuzzleComplete();
}

void WithMusicPuzzle::PlayPuzzle(ITuneEmitter* source, ITuneEffect* effect) const
{
    if (SettingsManager::skipMusicGame)
        return;
    if (_beatsAndDots && (hasUnsolvedPuzzle() || !_completeOnceOnly))
        Messenger::Dispatch(NTriggerMinigameUI{.minigameToPlay = MinigameToPlay::MusicMinigame,
                                               .beatsAndDots = _beatsAndDots,
                                               .canCompleteGameOnlyOnce = _completeOnceOnly,
                                               .tuneEmitterSource = source,
                                               .tuneEffect = effect});
}
