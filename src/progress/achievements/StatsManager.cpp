/*
 * Turns events of the story into achievement values, with what has been met so far kept in the
 * save. Spots and characters go through Count, which keeps comma-separated lists without
 * duplicates; being caught is a lasting mark that SkarrowEnd later looks for.
 */
#include "progress/achievements/StatsManager.h"

#include "core/messages/CharacterIds.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"
#include "engine/text/Strings.h"
#include "progress/achievements/AchievementManager.h"

#include <algorithm>
#include <vector>

using Data = PersistentDataManager;

static constexpr const char* CAUGHT_BY_SKARROW_SAVE_ID = "CaughtBySkarrow";

/// Puts a name on a list that the save has as one text, unless it is there. Answers how many there are.
static int Count(const char* record, const char* field, const std::string& name)
{
    std::string list = Data::GetOtherData(record).GetString(field);
    // An empty text has no names in it, so the first one counts as 1.
    std::vector<std::string> names = list.empty() ? std::vector<std::string>() : Split(list, ',');
    if (std::find(names.begin(), names.end(), name) != names.end())
        return int(names.size());
    // A name with a comma in it would be read back as two. With "a,b" saved, "c" makes "a,b,c" and
    // the answer is 3.
    list += (list.empty() ? "" : ",") + name;
    Data::SetOtherData(record, "", [&](SaveData& data) { data.SetString(field, list); });
    return int(names.size()) + 1;
}

void StatsManager::FoundGazingSpot(const std::string& spot)
{
    // The total is set, not added, so a spot seen twice changes nothing.
    AchievementManager::SetValue(AchievementNames::FindAllGazingSpots,
                                 Count("GazingSpotsFound", "gazingSpots", spot));
}

/// By their numbers: how they are called is content.
static constexpr int acceptedCharIds[] = {70, 394, 255, 373, 270, 395, 372, 7,   392, 232,
                                          8,  252, 251, 370, 376, 11,  153, 253, 10,  12,
                                          51, 391, 375, 371, 170, 110, 310, 16,  19};

void StatsManager::TalkedToCharacter(CharacterIds character)
{
    // Others must stay off the list, as its length alone is compared with the 29 numbers above.
    if (std::find(std::begin(acceptedCharIds), std::end(acceptedCharIds), int(character)) ==
        std::end(acceptedCharIds))
        return;
    std::string name = Value::Kind<CharacterIds>::Write(character).AsText();
    if (Count("CharactersTalkedTo", "characters", name) >= int(std::size(acceptedCharIds)))
        AchievementManager::SetValue(AchievementNames::TalkToAllCharacters, 1);
}

void StatsManager::PlayerCaughtBySkarrow()
{
    SaveManager::SetLastingData(CAUGHT_BY_SKARROW_SAVE_ID,
                                [](SaveData& data) { data.SetBool("wasCaught", true); });
}

void StatsManager::SkarrowEnd()
{
    // The mark counts by being there; wasCaught itself isn't read.
    if (!Data::GetOtherData(CAUGHT_BY_SKARROW_SAVE_ID).hasAny())
        AchievementManager::SetValue(AchievementNames::NeverCaughtBySkarrow, 1);
}
