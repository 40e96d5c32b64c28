/*
 * Goes through the dialogues and logs what would go wrong when they are played. For each dialogue
 * CheckDialogue collects the texts of its lines and answers, CheckText takes the tags out of them,
 * and ProblemOf tests the tags' values against a table of checks. One SpeakerCheck lives through
 * the whole run, so that a missing fact about a speaker is reported once. Files that nothing names
 * come last. A finding goes to Log::Content and doesn't stop the run.
 */
#include "dialogue/DialogueCheck.h"

#include "dialogue/DialogueInstance.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/Person.h"
#include "engine/assets/Assets.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/Strings.h"
#include "input/prompts/InstructionSet.h"
#include "progress/inventory/ItemId.h"
#include "progress/quests/QuestSettings.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/richer/RicherTags.h"

#include <set>

// What one file can tell by itself, such as a text that isn't translated or an item that doesn't exist, is reported as
// it is read.

// ---- What tags name ----

static bool IsQuest(const std::vector<std::string>& value)
{
    return !value.empty() && HasQuest(value[0]);
}

static bool IsTask(const std::vector<std::string>& value)
{
    QuestMasterSettings* all = QuestMasterSettings::instance();
    if (!all || value.size() < 2)
        return false;
    QuestSettings* quest = all->TryGetQuest(value[0]);
    // The id is tried before the name. The value needs two parts: "q1,t2" looks for t2 in q1,
    // while "q1" alone has already failed above.
    quest = quest ? quest : all->TryGetQuestByName(value[0]);
    return quest && quest->TryGetTask(value[1]);
}

static bool IsItem(const std::vector<std::string>& value)
{
    return !value.empty() && ItemIdTransitionHelper::GetItemId(value[0]);
}

static bool IsNumber(const std::vector<std::string>& value)
{
    return !value.empty() && ReadNumber(value[0]);
}

static bool IsInstruction(const std::vector<std::string>& value)
{
    // IsNumber comes first because ReadNumber gives an empty optional for other text, which must
    // not be dereferenced. The number is cut to an int, so 3.7 asks for 3.
    return IsNumber(value) && InstructionNumber::IsKnown(int(*ReadNumber(value[0])));
}

// A tag that isn't listed here has its value left unchecked. The last column completes the message
// "names no ...".
static const struct {
    const char* tag;
    bool (*isRight)(const std::vector<std::string>& value);
    const char* what;
} values[] = {
    {"quest-unlock", IsQuest, "quest"},
    {"quest-task-complete", IsTask, "task"},
    {"quest-task-give-items", IsTask, "task"},
    {"receive-item", IsItem, "item"},
    {"give-item", IsItem, "item"},
    {"open-end-panel", IsNumber, "number"},
    {"open-instructions-popup", IsInstruction, "instructions"},
};

/// A stage direction happens even when its line is never heard, a tag doesn't.
static bool CanBeMissed(const TagEventData& tag, const DialogueInstance& dialogue)
{
    static const std::set<std::string> needed = {
        "quest-unlock", "quest-task-complete", "quest-task-give-items", "receive-item",
        "give-item",    "trigger-spawn",       "camera-pan-end"};
    return dialogue.importance() != DialogueImportance::Critical && needed.contains(tag.eventName);
}

static std::string ProblemOf(const TagEventData& tag, const DialogueInstance& dialogue)
{
    std::string value = tag.value;
    // Resolved the way TriggerRicherEvent does it in play, so that a name from the dialogue's
    // quest references isn't reported. If "bakery" stands for quest q1 and task t2,
    // quest-task-complete is tested with "q1,t2", while the message still quotes "bakery".
    if (tag.eventName.starts_with("quest-"))
        dialogue.FindQuestReference(value, tag.eventName.starts_with("quest-task-"));
    for (const auto& each : values)
        if (tag.eventName == each.tag && !each.isRight(Split(value, ',')))
            return "<" + tag.eventName + "=" + tag.value + "> names no " + each.what;
    if (CanBeMissed(tag, dialogue))
        return "<" + tag.eventName + "> is missed by who interrupts this; make it a stage direction";
    return "";
}

// ---- Lines ----

static void CheckText(const std::string& where, const std::string& text, const DialogueInstance& dialogue)
{
    const RicherTagsSettings* tags = RicherTagsSettings::instance();
    if (!tags)
        return;
    TaggedText read = tags->SearchForTags(text);
    for (const std::string& name : read.unknown)
        Log::Content(where, "nobody knows the tag <" + name + ">");
    for (const auto& [place, events] : read.events)
        for (const TagEventData& tag : events)
            if (std::string problem = ProblemOf(tag, dialogue); !problem.empty())
                Log::Content(where, problem);
    // Portrait targets match in any case, the others by exact spelling, as in the two handlers in
    // DialogueInstance.cpp. For a character Miller, "miller" passes in a portrait tag and is
    // reported in the other kind.
    for (bool isPortrait : {false, true})
        for (const auto& [place, list] : isPortrait ? read.portraitAnimations : read.characterAnimations)
            for (const TagCharacterAnimationData& tag : list)
                if (!FindCharacter(tag.target, isPortrait))
                    Log::Content(where, "<" + tag.animation + "=" + tag.target + "> names no character");
}

static void CheckDialogue(DialogueSettings& dialogue)
{
    std::string where = dialogue.address();
    // Made to be asked for its quest references and importance; it is never started.
    DialogueInstance instance(dialogue);
    auto checkTexts = [&](const auto& entries) {
        for (const auto* entry : entries) {
            std::string place = where + ", \"" + entry->text() + "\"";
            if (LocalisationHelper::CheckForRicherTagMismatches(entry->key()))
                Log::Content(place, "has other tags in one language than in another");
            for (const std::string& text : entry->GetAllTexts())
                CheckText(place, text, instance);
        }
    };
    checkTexts(dialogue.entries());
    checkTexts(dialogue.options());

    // An empty reply is an answer that leads to no other dialogue, which is allowed.
    for (int i = 0; i < int(dialogue.options().size()); ++i)
        if (std::string reply = dialogue.ReplyTo(i); !reply.empty() && !HasDialogue(reply))
            Log::Content(where, "there is no dialogue \"" + reply + "\", to which an answer leads");
    if (dialogue.importance != DialogueImportance::Critical && !dialogue.options().empty())
        Log::Content(where, "only critical dialogues can be answered: it needs \"importance: Critical\"");
}

// ---- Speakers ----

/// Tells what is still to be known of somebody, each thing once.
class SpeakerCheck {
public:
    void Look(const DialogueSettings& dialogue)
    {
        for (CharacterIds who : dialogue.involvedCharacters()) {
            const Person& person = Person::Of(who);
            Expect(person.hasName(), person, "name", dialogue);
            // A missing height counts only outside critical dialogues. Somebody can pass in a
            // critical one and still be reported at a later one, since Expect remembers just what
            // it has reported.
            Expect(person.height > 0 || dialogue.importance == DialogueImportance::Critical, person, "height",
                   dialogue);
        }
    }

private:
    void Expect(bool isKnown, const Person& person, const std::string& what, const DialogueSettings& dialogue)
    {
        // The insert stands last, so a key is taken only when something is missing; its second is
        // false for a repeat. Persons without an address are passed over.
        if (!isKnown && !person.address().empty() && _told.insert(person.address() + what).second)
            Log::Content(person.address(), "needs a " + what + ": he speaks in " + dialogue.address());
    }

    std::set<std::string> _told;
};

void CheckDialogues()
{
    DialogueMasterSettings* all = DialogueMasterSettings::instance();
    if (!all)
        return;
    // Done before the first dialogue is read, as IsItem asks this helper for ids.
    ItemIdTransitionHelper::Initialize();
    std::set<std::string> prefixes;
    SpeakerCheck speakers;
    for (const Ref<DialogueSettings>& dialogue : all->dialogues()) {
        if (!dialogue)
            continue;
        CheckDialogue(*dialogue);
        speakers.Look(*dialogue);
        // The first dialogue with a prefix goes unreported and each later one is: three that share
        // a prefix give two reports.
        if (!prefixes.insert(dialogue->localisationPrefixId).second)
            Log::Content(dialogue->address(),
                         "its texts are mixed with those of another dialogue with a like name");
    }
    for (const std::string& file : Assets::WithEnding(".dialogue"))
        if (!IsNamed(std::filesystem::path(file).stem().string()))
            Log::Content(file, "is never said: nothing names it");
    // Talk files are looked up by their address, dialogue files above by the bare file name.
    for (const std::string& file : Assets::WithEnding(".talk"))
        if (!IsNamed(Assets::AddressOf(file)))
            Log::Content(file, "is never said: nobody names it as his entries");
}
