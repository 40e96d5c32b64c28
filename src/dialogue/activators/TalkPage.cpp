#include "dialogue/activators/TalkPage.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/text/Phrases.h"
#include "engine/text/Strings.h"

#include <set>

static Assets::TextForm talks(".talk", ReadTalk);

ASSET(Talk).field("entries", &Talk::_entries);

/// What can be asked before somebody speaks.
static const Phrases& Conditions()
{
    static const Phrases conditions = {
        {"{quest} is to be done", "QuestStatus", {{"status", "Unlocked"}}},
        {"{quest} is not done", "QuestStatus", {{"status", "Completed"}, {"invert", true}}},
        {"{quest} is done", "QuestStatus", {{"status", "Completed"}}},
        {"{quest} has not begun", "QuestStatus", {{"status", "Locked"}}},
        {"the hero has {minCount#} {itemId:items/}", "InventoryCount"},
        {"the hero has {itemId:items/}", "InventoryCount", {{"minCount", 1}}},
        {"{park:parks/} is everybody's", "ParkStatus", {{"status", "Complete"}}},
        {"{dialogueCompleteTracker:facts/} is not true",
         "DialogueTrackerRequirement",
         {{"status", "NotCompleted"}}},
        {"{dialogueCompleteTracker:facts/} is true", "DialogueTrackerRequirement", {{"status", "Completed"}}},
        {"{interactionRequirement} holds", "InteractionRequirement"},
    };
    return conditions;
}

/// What can be said about a dialogue, behind its name.
static const Phrases& Remarks()
{
    static const Phrases remarks = {
        {"once", "", {{"oneshot", true}}},
        {"then the next", "", {{"triggerNext", true}}},
        {"not on arrival", "", {{"noTriggerOnEnter", true}}},
        {"then {dialogueCompleteTracker:facts/} is true", ""},
    };
    return remarks;
}

/// Names can have an "and" in them, too: "Bread and Butter/Churn is done". How long the rests are that can't be
/// understood is kept in `hopeless`, so that none is tried for each way to read what stands before it.
static bool ReadConditions(std::string_view words, Json conditions, std::set<size_t>& hopeless)
{
    static constexpr std::string_view link = " and ";
    if (hopeless.contains(words.size()))
        return false;
    for (size_t end = words.find(link); end != words.npos; end = words.find(link, end + 1))
        if (Json first = Conditions().Read(words.substr(0, end))) {
            Json all = Json::Array({first});
            if (!ReadConditions(words.substr(end + link.size()), all, hopeless))
                continue;
            for (const Json& each : all.items())
                conditions.Add(each);
            return true;
        }
    Json only = Conditions().Read(words);
    if (only)
        conditions.Add(only);
    else
        hopeless.insert(words.size());
    return bool(only);
}

/// The reason when it can't be understood.
static std::string ReadEntry(std::string_view line, Json entry)
{
    if (line.starts_with("when ")) {
        size_t colon = line.find(": ");
        if (colon == line.npos)
            return "needs a colon, and then what is said";
        std::string_view words = Trimmed(line.substr(5, colon - 5));
        Json conditions = Json::Array();
        std::set<size_t> hopeless;
        if (!ReadConditions(words, conditions, hopeless)) {
            std::string meant = Conditions().Suggest(words);
            return "nobody knows when \"" + std::string(words) + "\" is" +
                   (meant.empty() ? "" : "; do you mean \"" + meant + "\"?");
        }
        entry.Set("requirements", conditions);
        line = Trimmed(line.substr(colon + 1));
    }
    std::vector<std::string> parts = Split(line, ',');
    entry.Set("dialogueReference", Trimmed(parts.front()));
    for (size_t i = 1; i < parts.size(); ++i) {
        Json remark = Remarks().Read(Trimmed(parts[i]));
        if (!remark)
            return "\"" + std::string(Trimmed(parts[i])) + "\" can't be understood";
        for (const auto& [field, value] : remark.members())
            if (field != "type")
                entry.Set(field, value);
    }
    return "";
}

Json ReadTalk(const std::string& text, std::string& problem)
{
    Json entries = Json::Array();
    int number = 0;
    for (const std::string& written : Split(text, '\n')) {
        std::string place = "line " + std::to_string(++number);
        std::string_view line = Trimmed(written);
        if (line.empty() || line.front() == '#')
            continue;
        Json entry = Json::Object({{"note", place}});
        if (std::string reason = ReadEntry(line, entry); !reason.empty()) {
            problem = place + ": " + reason;
            return {};
        }
        entries.Add(entry);
    }
    return Json::Object({{"type", "Talk"}, {"entries", entries}});
}
