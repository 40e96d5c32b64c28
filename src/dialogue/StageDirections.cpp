/*
 * Holds the one table of wordings for what can happen with a line. Reading a direction and
 * suggesting a similar one both go through it, so a wording added there serves both. ReadPlay asks
 * for a suggestion only after reading has found nothing.
 */
#include "dialogue/StageDirections.h"

#include "engine/text/Phrases.h"

/// What writers can let happen with a line, in their words.
static const Phrases& Directions()
{
    // Each row pairs a wording with the effect it stands for; some add a fixed value, as "gives
    // all" does with all. Several rows can look alike: "gives all Pear" also resembles "gives
    // {item:items/}". The narrower wording stands above the wider one, an order to keep when
    // adding rows.
    static const Phrases directions = {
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
    return directions;
}

Json ReadStageDirection(std::string_view words)
{
    return Directions().Read(words);
}

std::string SuggestStageDirection(std::string_view words)
{
    return Directions().Suggest(words);
}
