#include "tunes/minigame/MinigameBeatsAndDots.h"

#include "audio/SoundHandler.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

RECORD(MusicPart)
    .field("beatNumber", &MusicPart::beatNumber)
    .field("dotNumber", &MusicPart::dotNumber)
    .field("sound", &MusicPart::sound)
    .field("noteLength", &MusicPart::noteLength);

RECORD(MusicPartList).field("musicParts", &MusicPartList::musicParts);

ASSET(MinigameBeatsAndDots)
    .base<GuidAsset>()
    .field("beatsPerMin", &MinigameBeatsAndDots::_beatsPerMin)
    .field("beatsPerBar", &MinigameBeatsAndDots::_beatsPerBar)
    .field("musicPartList", &MinigameBeatsAndDots::_musicPartList)
    .field("hitBuffer", &MinigameBeatsAndDots::_hitBuffer)
    .field("firstBeatOffset", &MinigameBeatsAndDots::_firstBeatOffset)
    .field("sndBackgroundLoop", &MinigameBeatsAndDots::_sndBackgroundLoop)
    .call("OnPuzzleComplete", &MinigameBeatsAndDots::OnPuzzleComplete);

std::string MinigameBeatsAndDots::sndBackgroundLoop() const
{
    return SoundHandler::GetAudioPathFromName(_sndBackgroundLoop);
}

bool MinigameBeatsAndDots::isPuzzleComplete() const
{
    return PersistentDataManager::GetOtherData(guid()).GetBool("PuzzleCompleted");
}

void MinigameBeatsAndDots::SetPuzzleComplete(bool complete)
{
    PersistentDataManager::SetOtherData(
        guid(), "", [&](SaveData& data) { data.SetBool("PuzzleCompleted", complete); });
}
