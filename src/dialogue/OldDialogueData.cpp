/*
 * Lists the stored fields of the older records and gives the line that carries its own text its
 * speaker, its names and its date. The first of its characters is the speaker; the others stay
 * when he is replaced.
 */
#include "dialogue/OldDialogueData.h"

#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"

#include <ctime>

RECORD(DialogueEntryData)
    .base<LocalisationData::EntryData>()
    .field("speechBubbleType", &DialogueEntryData::speechBubbleType)
    .field("character", &DialogueEntryData::character)
    .field("entrySide", &DialogueEntryData::entrySide)
    .field("entryEffects", &DialogueEntryData::entryEffects);

RECORD(DialogueOptionData)
    .base<LocalisationData::EntryData>()
    .field("sheetRowIndex", &DialogueOptionData::sheetRowIndex);

// _lastChange isn't among the fields, so a line that was just read has only the date from the
// sheet to show.
RECORD(LocalDialogueEntryData)
    .field("text", &LocalDialogueEntryData::_text)
    .field("characters", &LocalDialogueEntryData::characters)
    .field("speechBubbleType", &LocalDialogueEntryData::speechBubbleType)
    .field("localisationStringId", &LocalDialogueEntryData::_localisationStringId)
    .field("entrySide", &LocalDialogueEntryData::entrySide)
    .field("lastChangeDateInSheet", &LocalDialogueEntryData::_lastChangeDateInSheet);

LocalDialogueEntryData::LocalDialogueEntryData(std::string text, CharacterIds character,
                                               DialogueSpeechBubbleTypes speechBubbleType,
                                               std::string localisationStringId)
    : characters{character}, speechBubbleType(speechBubbleType), _text(std::move(text)),
      _localisationStringId(std::move(localisationStringId))
{
}

void LocalDialogueEntryData::SetCharacter(CharacterIds character)
{
    // An empty list gets one place first, because front() needs an element.
    characters.resize(std::max<size_t>(characters.size(), 1));
    characters.front() = character;
}

std::string LocalDialogueEntryData::description() const
{
    std::string names;
    // A value that has no name appears as its number.
    for (CharacterIds each : characters)
        names += (names.empty() ? "" : ",") + NameOf(each, std::to_string(int(each)));
    return names;
}

std::string LocalDialogueEntryData::lastChangeDate() const
{
    // EPOCH stands for no change made here; the sheet's date is then returned just as it was
    // written.
    if (_lastChange <= DateUtils::EPOCH)
        return _lastChangeDateInSheet;
    std::time_t time = std::chrono::system_clock::to_time_t(_lastChange);
    char text[32];
    // The time is in UTC. A date with a four-digit year takes 19 characters, so 32 are enough, and
    // strftime returns the length without the closing zero.
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", std::gmtime(&time))};
}
