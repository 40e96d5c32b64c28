/*
 * Holds the notes, timing and sounds of one rhythm game and remembers whether it has been won.
 * Loading forces the tempo and bar length into a usable range and drops empty phrases, while Check
 * reports to designers what would make a phrase unplayable. The win lives in the persistent data
 * under the asset's guid, not in the asset, so everything that uses the same asset shares it.
 */
#include "tunes/minigame/MinigameBeatsAndDots.h"

#include "audio/SoundHandler.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

#include <algorithm>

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
    .field("sndFail", &MinigameBeatsAndDots::_sndFail)
    .field("sndComplete", &MinigameBeatsAndDots::_sndComplete)
    .field("sndPop", &MinigameBeatsAndDots::_sndPop)
    .call("OnPuzzleComplete", &MinigameBeatsAndDots::OnPuzzleComplete)
    .check(&MinigameBeatsAndDots::Check);

void MinigameBeatsAndDots::OnLoaded()
{
    // At least 1 each, so that divisions by them, such as the degrees of a beat in Check, never
    // meet zero.
    _beatsPerMin = std::max(_beatsPerMin, 1.0f);
    _beatsPerBar = std::max(_beatsPerBar, 1);
    std::erase_if(_musicPartList, [](const MusicPartList& phrase) { return phrase.musicParts.empty(); });
}

/// A phrase must be one that can be played to its end.
void MinigameBeatsAndDots::Check(FieldReader& reader) const
{
    if (guid().empty())
        reader.Problem("needs a guid, or nobody remembers who has won it");
    if (_musicPartList.empty())
        reader.Problem("has no notes");
    // A bar is a full circle: with 4 beats each has 90 degrees, so 2 to 89 pass and 90 is
    // reported.
    if (_hitBuffer < 2 || float(_hitBuffer) >= 360 / beatsPerBar()) {
        FieldReader::Part buffer(reader, "hitBuffer");
        reader.Problem("must be from 2 to less than the degrees of a beat, or nobody can win");
    }
    FieldReader::Part list(reader, "musicPartList");
    for (size_t i = 0; i < _musicPartList.size(); ++i) {
        FieldReader::Part phrase(reader, i);
        float free = 0; // from this beat on there may be a note
        for (const MusicPart& note : _musicPartList[i].musicParts) {
            std::string where = "the note on beat " + std::to_string(note.beatNumber);
            if (float(note.beatNumber) < free)
                reader.Problem(where + " begins before the one above it has ended");
            if (note.dotNumber < 1 || note.dotNumber > 3)
                reader.Problem(where + " has no button: there are 1 to 3");
            if (note.noteLength < 0 || note.noteLength >= beatsPerBar())
                reader.Problem(where + " must be shorter than a bar");
            // A note takes up at least one beat. On beat 2 with length 1.5 it sets this to 3.5, so
            // a note on beat 3 is reported and one on beat 4 passes; with length 0 beat 3 is free.
            free = float(note.beatNumber) + std::max(1.0f, note.noteLength);
        }
    }
}

std::string MinigameBeatsAndDots::sndBackgroundLoop() const
{
    // The field holds a sound's name; the path is looked up at each call.
    return SoundHandler::GetAudioPathFromName(_sndBackgroundLoop);
}

bool MinigameBeatsAndDots::isPuzzleComplete() const
{
    return PersistentDataManager::GetOtherData(guid()).GetBool("PuzzleCompleted");
}

void MinigameBeatsAndDots::SetPuzzleComplete(bool complete)
{
    // Must write the same key that isPuzzleComplete reads. Passing false takes the win back.
    PersistentDataManager::SetOtherData(guid(), "",
                                        [&](SaveData& data) { data.SetBool("PuzzleCompleted", complete); });
}
