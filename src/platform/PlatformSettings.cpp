#include "platform/PlatformSettings.h"

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/text/Strings.h"
#include "platform/Platform.h"

#include <cmath>

ENUM_NAMES(SteamAchievementInfo::StatType, {SteamAchievementInfo::StatType::Int, "Int"},
           {SteamAchievementInfo::StatType::Float, "Float"})

RECORD(SteamAchievementInfo)
    .field("statName", &SteamAchievementInfo::statName)
    .field("statType", &SteamAchievementInfo::statType)
    .field("minValue", &SteamAchievementInfo::minValue)
    .field("maxValue", &SteamAchievementInfo::maxValue);

RECORD(Ps5TrophyInfo).field("minValue", &Ps5TrophyInfo::minValue).field("maxValue", &Ps5TrophyInfo::maxValue);

RECORD(AchievementInfo)
    .field("key", &AchievementInfo::key)
    .field("steamAPI", &AchievementInfo::steamAPI)
    .field("steamExtras", &AchievementInfo::steamExtras)
    .field("gogAPI", &AchievementInfo::gogAPI)
    .field("epicAPI", &AchievementInfo::epicAPI)
    .field("playstation4", &AchievementInfo::playstation4)
    .field("playstation5", &AchievementInfo::playstation5)
    .field("ps5Extras", &AchievementInfo::ps5Extras)
    .field("gamecoreAPI", &AchievementInfo::gamecoreAPI)
    .field("iosAPI", &AchievementInfo::iosAPI)
    .field("googlePlayGamesAPI", &AchievementInfo::googlePlayGamesAPI);

RECORD(LeaderboardInfo)
    .field("key", &LeaderboardInfo::key)
    .field("ps4API", &LeaderboardInfo::ps4API)
    .field("gdkAPI", &LeaderboardInfo::gdkAPI)
    .field("iosAPI", &LeaderboardInfo::iosAPI)
    .field("googlePlayGamesAPI", &LeaderboardInfo::googlePlayGamesAPI)
    .field("epicAPI", &LeaderboardInfo::epicAPI)
    .field("epicStatAPI", &LeaderboardInfo::epicStatAPI);

RECORD(RichPresenceInfo)
    .field("key", &RichPresenceInfo::key)
    .field("steamAPI", &RichPresenceInfo::steamAPI)
    .field("gdkAPI", &RichPresenceInfo::gdkAPI)
    .field("gogAPI", &RichPresenceInfo::gogAPI)
    .field("epicAPI", &RichPresenceInfo::epicAPI)
    .field("androidAPI", &RichPresenceInfo::androidAPI)
    .field("ps4API", &RichPresenceInfo::ps4API);

ASSET(AchievementDatabase).field("achievements", &AchievementDatabase::_entries);
ASSET(LeaderboardsDatabase).field("leaderboards", &LeaderboardsDatabase::_entries);
ASSET(RichPresenceDatabase).field("richPresences", &RichPresenceDatabase::_entries);

RECORD(SharedPlatformSettings)
    .field("achievements", &SharedPlatformSettings::achievements)
    .field("richPresence", &SharedPlatformSettings::richPresence)
    .field("leaderboards", &SharedPlatformSettings::leaderboards)
    .field("localisationServiceType", &SharedPlatformSettings::localisationServiceType)
    .field("systemMessengerTemplate", &SharedPlatformSettings::systemMessengerTemplate);

RECORD(PlatformPlayerPrefsSettings)
    .field("playerPrefsFileName", &PlatformPlayerPrefsSettings::playerPrefsFileName)
    .field("playerPrefsTitle", &PlatformPlayerPrefsSettings::playerPrefsTitle)
    .field("playstation4ContainerImage", &PlatformPlayerPrefsSettings::playstation4ContainerImage);

RECORD(AndroidPlatformSettings)
    .field("storageSnapshotImage", &AndroidPlatformSettings::storageSnapshotImage)
    .field("appId", &AndroidPlatformSettings::appId)
    .field("storageNameExtension", &AndroidPlatformSettings::storageNameExtension)
    .field("storageContainerBehaviour", &AndroidPlatformSettings::storageContainerBehaviour)
    .field("storageRoot", &AndroidPlatformSettings::storageRoot);

RECORD(GooglePlayGamesPlatformSettings)
    .base<AndroidPlatformSettings>()
    .field("storageConflictResolution", &GooglePlayGamesPlatformSettings::storageConflictResolution)
    .field("useCloudSaves", &GooglePlayGamesPlatformSettings::useCloudSaves)
    .field("syncCloudAndLocalData", &GooglePlayGamesPlatformSettings::syncCloudAndLocalData);

ASSET(PlatformSettings)
    .field("shared", &PlatformSettings::shared)
    .field("playerPrefs", &PlatformSettings::playerPrefs)
    .field("standalone", &PlatformSettings::standalone)
    .field("nintendoSwitch", &PlatformSettings::nintendoSwitch)
    .field("playstation4", &PlatformSettings::playstation4)
    .field("playstation5", &PlatformSettings::playstation5)
    .field("gameCore", &PlatformSettings::gameCore)
    .field("steam", &PlatformSettings::steam)
    .field("gog", &PlatformSettings::gog)
    .field("epic", &PlatformSettings::epic)
    .field("ios", &PlatformSettings::ios)
    .field("android", &PlatformSettings::android)
    .field("googlePlayGames", &PlatformSettings::googlePlayGames);

template <class Id, class Info>
void IdDatabase<Id, Info>::OnLoaded()
{
    for (const Info& info : _entries)
        if (!IsBlank(info.key))
            _infos[info.key] = info;
}

template class IdDatabase<AchievementID, AchievementInfo>;
template class IdDatabase<StatID, LeaderboardInfo>;
template class IdDatabase<RichPresenceID, RichPresenceInfo>;

int Ps5TrophyInfo::GetValue(float progress) const
{
    return int(std::nearbyint(std::clamp(progress, 0.f, 1.f) * float(maxValue - minValue) + float(minValue)));
}

Texture* PlatformPlayerPrefsSettings::PlayerPrefsImage() const
{
    return Platform::RunsOn(SystemIdentifier::Android) ? nullptr : playstation4ContainerImage.get();
}

Files::Path PathOf(FilePathRoot root)
{
    switch (root) {
    case FilePathRoot::PersistentDataPath:
        return Files::persistentData();
    case FilePathRoot::DataPath:
    case FilePathRoot::StreamingAssetsPath:
        return Files::content();
    default:
        return {};
    }
}
