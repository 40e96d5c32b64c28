#include "dialogue/StageDirections.h"

#include <regex>
#include <string>
#include <vector>

// What writers can let happen with a line, in their words. {a name} is a field of the effect; {count#} is a number, and
// {item:items/} a file in that folder. The first that fits counts.
struct StageDirection {
    const char* words;
    const char* effect;
    std::vector<Json::Member> more = {};
};

static const StageDirection directions[] = {
    {"unlocks {questToUnlock}", "UnlockQuest"},
    {"completes {questTaskToComplete}", "CompleteQuestTask"},
    {"gives what {questTask} asks for", "GiveQuestTaskItems"},
    {"gives all {item:items/} to {receiver}", "GiveItem", {{"all", true}}},
    {"gives all {item:items/}", "GiveItem", {{"all", true}}},
    {"gives {count#} {item:items/} to {receiver}", "GiveItem"},
    {"gives {count#} {item:items/}", "GiveItem"},
    {"gives {item:items/} to {receiver}", "GiveItem"},
    {"gives {item:items/}", "GiveItem"},
    {"receives {count#} {item:items/}", "ReceiveItem"},
    {"receives {item:items/}", "ReceiveItem"},
    {"camera shows {cameraPanner:pans/}", "CameraPan"},
    {"camera goes to {cameraPanner:pans/}", "CameraPanBegin"},
    {"camera leaves {cameraPanner:pans/}", "CameraPanEnd"},
    {"instructions {instructionIndex#} after {dellay} seconds", "PopupInstruction"},
    {"instructions {instructionIndex#}", "PopupInstruction"},
    {"{dialogueAgentSpawnerId} appears", "TriggerAgentSpawn"},
    {"{character} looks {mood}", "SetCharacterMood"},
    {"{character} sounds {soundName}", "PlayCharacterSound"},
    {"{character} sets {parameter} to {value}", "CharacterAnimationBool"},
};

/// A direction's words as a pattern, and what its parts are.
struct Pattern {
    struct Part {
        std::string field;
        std::string folder;
    };

    explicit Pattern(const StageDirection& direction)
    {
        static const std::regex part("\\{(\\w+)(#?)(?::([^}]*))?\\}");
        std::string words = direction.words;
        std::string pattern;
        for (std::smatch found; std::regex_search(words, found, part); words = found.suffix()) {
            pattern += found.prefix().str() + (found[2].length() ? "([0-9]+)" : "(.+)");
            parts.push_back({found[1], found[3]});
        }
        expression = pattern + words;
    }

    std::regex expression;
    std::vector<Part> parts;
};

Json ReadStageDirection(std::string_view words)
{
    static const std::vector<Pattern> patterns(std::begin(directions), std::end(directions));

    for (size_t i = 0; i < patterns.size(); ++i) {
        std::cmatch found;
        if (!std::regex_match(words.begin(), words.end(), found, patterns[i].expression))
            continue;
        Json effect = Json::Object({{"type", directions[i].effect}});
        for (const auto& [field, value] : directions[i].more)
            effect.Set(field, value);
        for (size_t part = 0; part < patterns[i].parts.size(); ++part) {
            std::string value = patterns[i].parts[part].folder + found[part + 1].str();
            Json read = Json::Parse(value);
            effect.Set(patterns[i].parts[part].field, read.isAbsent() ? Json(value) : read);
        }
        return effect;
    }
    return {};
}
