/*
 * Describes how dialogues are read, gives their texts keys, and finds those texts again in the
 * game's table. OnLoaded does the first half: it settles the prefix, names each line and answer
 * after it, and turns replies written in the same file into dialogues of their own. Later,
 * entries() and options() search the loaded table for keys with that prefix and keep what they
 * find. Questions such as who speaks first or whether an effect is important are answered from
 * entries(), so they too depend on the table being loaded.
 */
#include "dialogue/DialogueSettings.h"

#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/localisation/LocalisationSettings.h"

#include <algorithm>
#include <charconv>

RECORD(DialogueEntryEffect);

ASSET(MigratedDialogueEntryData)
    .base<LocalisationEntry>()
    .field("speechBubbleType", &MigratedDialogueEntryData::speechBubbleType)
    .field("character", &MigratedDialogueEntryData::character)
    .field("entrySide", &MigratedDialogueEntryData::_entrySide)
    .field("entryEffects", &MigratedDialogueEntryData::_entryEffects);

ASSET(MigratedDialogueOptionData)
    .base<LocalisationEntry>()
    .field("sheetRowIndex", &MigratedDialogueOptionData::sheetRowIndex);

RECORD(DialogueQuestReference)
    .field("dialogueId", &DialogueQuestReference::dialogueId)
    .field("questReference", &DialogueQuestReference::questReference);

// A reply can hold replies in turn, so a whole branching talk fits into one file.
RECORD(DialogueReply)
    .field("dialogue", &DialogueReply::dialogue)
    .field("lines", &DialogueReply::lines)
    .field("answers", &DialogueReply::answers)
    .field("replies", &DialogueReply::replies);

ASSET(DialogueSettings)
    .field("dialogueName", &DialogueSettings::dialogueName)
    .field("chapter", &DialogueSettings::_chapter)
    .field("dontShowBackgroundTint", &DialogueSettings::_dontShowBackgroundTint)
    .field("importance", &DialogueSettings::importance)
    .field("maxOffScreenDistance", &DialogueSettings::maxOffScreenDistance)
    .field("description", &DialogueSettings::description)
    .field("localisationPrefixId", &DialogueSettings::localisationPrefixId)
    .field("questReferences", &DialogueSettings::questReferences)
    .field("guid", &DialogueSettings::_guid)
    .field("lines", &DialogueSettings::_lines)
    .field("answers", &DialogueSettings::_answers)
    .field("replies", &DialogueSettings::_replies)
    .check(&DialogueSettings::Check);

// ---- Lines and answers ----

static std::string TextOf(const std::string& key, bool includeStatusColor)
{
    std::string text;
    if (!key.empty())
        LocalisationSettings::TryGetTextValue(key, text, includeStatusColor);
    return text;
}

std::string MigratedDialogueEntryData::GetText(const DialogueSettings&, bool includeStatusColor) const
{
    return TextOf(key(), includeStatusColor);
}

// Includes the status colour; the overload for lines leaves that to its caller.
std::string IDialogueBaseData::GetText(const DialogueSettings&) const
{
    return TextOf(localisationStringId(), true);
}

void Trigger(const DialogueEntryEffects& effects, DialogueSettings& dialogue)
{
    for (const std::unique_ptr<DialogueEntryEffect>& effect : effects)
        if (effect)
            effect->Trigger(dialogue);
}

// ---- The dialogue ----

const std::string& DialogueSettings::guid() const
{
    // Settled at the first call and then kept, so the name has to be set before. A later SetName
    // doesn't change it.
    if (_guid.empty())
        _guid = name().empty() ? NewGuid() : name();
    return _guid;
}

/// The texts whose keys are `beginning` and a number, in the order of the numbers.
template <class T>
static std::vector<T*> Numbered(const std::string& beginning)
{
    std::vector<std::pair<int, T*>> found;
    for (const std::string& key : LocalisationSettings::GetKeysStartingWith(beginning)) {
        int number = 0;
        const char* end = key.data() + key.size();
        auto read = std::from_chars(key.data() + beginning.size(), end, number);
        auto* entry = dynamic_cast<T*>(LocalisationSettings::GetEntry(key));
        // The rest of the key has to be a number up to its very end. For "DIALOGUE_HELLO_", the
        // key DIALOGUE_HELLO_2 counts, while DIALOGUE_HELLO_OPTION_1 begins alike but fails at the
        // "O". This keeps answers out of the lines, as does the cast to T.
        if (entry && read.ec == std::errc() && read.ptr == end)
            found.emplace_back(number, entry);
    }
    // Sorted as numbers, 2 comes before 10; sorted as text, it would come after it.
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.first < b.first; });

    std::vector<T*> entries;
    for (const auto& [number, entry] : found)
        entries.push_back(entry);
    return entries;
}

const std::vector<MigratedDialogueEntryData*>& DialogueSettings::entries() const
{
    // Only a list with something in it is kept. A call before the table is loaded returns an empty
    // one, and the next call searches again.
    if (_cachedEntries.empty() && LocalisationSettings::hasLoaded())
        _cachedEntries = Numbered<MigratedDialogueEntryData>(localisationPrefixId + "_");
    return _cachedEntries;
}

const std::vector<MigratedDialogueOptionData*>& DialogueSettings::options() const
{
    if (_cachedOptions.empty() && LocalisationSettings::hasLoaded())
        _cachedOptions = Numbered<MigratedDialogueOptionData>(localisationPrefixId + "_OPTION_");
    return _cachedOptions;
}

std::vector<CharacterIds> DialogueSettings::involvedCharacters() const
{
    std::vector<CharacterIds> characters;
    for (const MigratedDialogueEntryData* entry : entries())
        if (std::find(characters.begin(), characters.end(), entry->character) == characters.end())
            characters.push_back(entry->character);
    return characters;
}

CharacterIds DialogueSettings::instigator() const
{
    return entries().empty() ? CharacterIds::None : entries().front()->character;
}

bool DialogueSettings::HasAnyImportantEffects() const
{
    for (const MigratedDialogueEntryData* entry : entries())
        for (const std::unique_ptr<DialogueEntryEffect>& effect : entry->entryEffects())
            if (effect && effect->isImportant())
                return true;
    return false;
}

// ---- What answers lead to ----

std::string DialogueSettings::ReplyTo(int answer) const
{
    // An index outside of the list, such as -1, is answered like one that leads nowhere.
    return answer >= 0 && answer < int(_replies.size()) ? _replies[size_t(answer)].dialogue : "";
}

std::vector<DialogueSettings*> DialogueSettings::ownReplies() const
{
    std::vector<DialogueSettings*> all;
    for (const std::unique_ptr<DialogueSettings>& each : _ownReplies) {
        all.push_back(each.get());
        // Each reply is followed by its own replies before the next one comes: reply 1, the
        // replies to it, then reply 2.
        std::vector<DialogueSettings*> further = each->ownReplies();
        all.insert(all.end(), further.begin(), further.end());
    }
    return all;
}

void DialogueSettings::MakeReply(DialogueReply& reply, size_t number)
{
    auto made = std::make_unique<DialogueSettings>();
    made->SetName(name() + " reply " + std::to_string(number));
    // address() follows this pointer up to the dialogue that has the file.
    made->_asked = this;
    made->importance = importance;
    made->_dontShowBackgroundTint = _dontShowBackgroundTint;
    made->questReferences = questReferences;
    made->_lines = std::move(reply.lines);
    made->_answers = std::move(reply.answers);
    made->_replies = std::move(reply.replies);
    // Needs the name and the moved lines, from which it makes the prefix and the keys. It also
    // makes the replies to this reply, and so on down to the last.
    made->OnLoaded();
    // From here on ReplyTo treats it like a dialogue with a file of its own. The guid is the name
    // given above, for example "Hello reply 1".
    reply.dialogue = made->guid();
    // The reply has already gathered the texts of its own replies, so the topmost dialogue ends up
    // with those of the whole file.
    _texts.list.insert(_texts.list.end(), made->_texts.list.begin(), made->_texts.list.end());
    _ownReplies.push_back(std::move(made));
}

// ---- Its texts ----

void DialogueSettings::OnLoaded()
{
    if (dialogueName.empty())
        dialogueName = name();
    // Has to be settled before NamedTexts, which begins each key with it.
    if (localisationPrefixId.empty())
        localisationPrefixId = "DIALOGUE_" + LocalisationHelper::GenerateLocalisationPrefixId(name());
    // Only its own texts at first; MakeReply below appends those of the replies, so the order
    // matters.
    _texts = NamedTexts();
    for (size_t i = 0; i < _replies.size(); ++i)
        if (!_replies[i].lines.list.empty())
            MakeReply(_replies[i], i + 1);
}

LocalisationEntries DialogueSettings::NamedTexts() const
{
    LocalisationEntries texts;
    auto number = [&](const LocalisationEntries& entries, const std::string& beginning) {
        for (size_t i = 0; i < entries.list.size(); ++i) {
            // Keys count from 1, the list from 0: the first answer becomes
            // DIALOGUE_HELLO_OPTION_1.
            entries.list[i]->SetName(beginning + std::to_string(i + 1));
            texts.list.push_back(entries.list[i]);
        }
    };
    number(_lines, localisationPrefixId + "_");
    number(_answers, localisationPrefixId + "_OPTION_");
    return texts;
}

static void CheckTexts(const LocalisationEntries& lines, const LocalisationEntries& answers,
                       const std::vector<DialogueReply>& replies, FieldReader& reader)
{
    for (const auto& [part, texts] : {std::pair("lines", &lines), std::pair("answers", &answers)})
        for (size_t i = 0; i < texts->list.size(); ++i) {
            FieldReader::Part list(reader, part);
            FieldReader::Part text(reader, i);
            texts->list[i]->CheckLanguages(reader);
        }
    for (size_t i = 0; i < replies.size(); ++i) {
        FieldReader::Part list(reader, "replies");
        FieldReader::Part reply(reader, i);
        CheckTexts(replies[i].lines, replies[i].answers, replies[i].replies, reader);
    }
}

void DialogueSettings::Check(FieldReader& reader) const
{
    if (_lines.list.empty())
        reader.Problem("nobody says anything");
    // Replies are checked through `_replies`, with their lines still in them, before MakeReply
    // moves those into dialogues of their own.
    CheckTexts(_lines, _answers, _replies, reader);
}
