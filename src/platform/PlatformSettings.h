#pragma once

#include "engine/assets/Asset.h"
#include "platform/OtherPlatformSettings.h"
#include "platform/PlatformTypes.h"

#include <map>
#include <memory>

class SceneObject;
class Texture;

/// Translates the game's names into those of the platforms. The last entry with a name counts.
template <class Id, class Info>
class IdDatabase : public Asset {
public:
    /// With nothing in it when the name is unknown.
    const Info& operator[](const Id& key) const
    {
        static const Info unknown;
        auto found = _infos.find(key);
        return found == _infos.end() ? unknown : found->second;
    }
    const std::map<Id, Info>& all() const { return _infos; }

    void OnLoaded() override;

private:
    friend struct Description<IdDatabase>;

    std::vector<Info> _entries; // as designers have them
    std::map<Id, Info> _infos;
};

struct SteamAchievementInfo {
    enum class StatType { Int, Float };

    std::string statName;
    StatType statType = StatType::Int;
    float minValue = 0;
    float maxValue = 0;
};

struct Ps5TrophyInfo {
    int minValue = 0;
    int maxValue = 0;

    bool isPartial() const { return minValue != 0 || maxValue != 0; }
    /// For a progress from 0 to 1; halves go to the even number.
    int GetValue(float progress) const;
};

struct AchievementInfo {
    std::string key;
    std::string steamAPI, gogAPI, epicAPI, gamecoreAPI, iosAPI, googlePlayGamesAPI;
    SteamAchievementInfo steamExtras;
    int playstation4 = -1; // none
    int playstation5 = -1;
    Ps5TrophyInfo ps5Extras;
};

struct LeaderboardInfo {
    std::string key;
    uint32_t ps4API = 0;
    std::string gdkAPI, iosAPI, googlePlayGamesAPI, epicAPI, epicStatAPI;
};

struct RichPresenceInfo {
    std::string key;
    std::string steamAPI, gdkAPI, gogAPI, epicAPI, androidAPI, ps4API;
};

using AchievementDatabase = IdDatabase<AchievementID, AchievementInfo>;
using LeaderboardsDatabase = IdDatabase<StatID, LeaderboardInfo>;
using RichPresenceDatabase = IdDatabase<RichPresenceID, RichPresenceInfo>;

/// Texts in the languages of the platform. A record: the settings name its kind.
class ILocalisationService {
public:
    virtual ~ILocalisationService() = default;
    virtual Language DefaultLanguage() const = 0;
    virtual bool IsLanguageSupported(Language language) const = 0;
    virtual std::string Translate(const TextID& text) const = 0;
    virtual std::string Translate(const TextID& text, Language language) const = 0;
};

struct SharedPlatformSettings {
    Ref<AchievementDatabase> achievements;
    Ref<RichPresenceDatabase> richPresence;
    Ref<LeaderboardsDatabase> leaderboards;
    std::unique_ptr<ILocalisationService> localisationServiceType; // may be none
    Ref<SceneObject> systemMessengerTemplate;                      // likewise
};

struct PlatformPlayerPrefsSettings {
    std::string playerPrefsFileName = "UserData"; // no longer used
    std::string playerPrefsTitle = "UserData";    // as the platform shows them
    Ref<Texture> playstation4ContainerImage;      // likewise

    /// None on Android, which shows no pictures of them.
    Texture* PlayerPrefsImage() const;
};

struct AndroidPlatformSettings {
    Ref<Texture> storageSnapshotImage; // of a saved game; what the player sees at that moment unless set
    uint32_t appId = 0;
    std::string storageNameExtension = "QuarnStudios";
    StandaloneStorageContainerBehaviour storageContainerBehaviour =
        StandaloneStorageContainerBehaviour::CreateSubdirectory;
    FilePathRoot storageRoot = FilePathRoot::PersistentDataPath;
};

/// Which of two copies of a saved game stays when the service has both.
enum class StorageConflictResolution {
    UseLongestPlaytime,
    UseOriginal,
    UseUnmerged,
    UseManual, // the one that the service has already
    UseLastKnownGood,
    UseMostRecentlySaved
};
ENUM_NAMES(StorageConflictResolution, {StorageConflictResolution::UseLongestPlaytime, "UseLongestPlaytime"},
           {StorageConflictResolution::UseOriginal, "UseOriginal"},
           {StorageConflictResolution::UseUnmerged, "UseUnmerged"},
           {StorageConflictResolution::UseManual, "UseManual"},
           {StorageConflictResolution::UseLastKnownGood, "UseLastKnownGood"},
           {StorageConflictResolution::UseMostRecentlySaved, "UseMostRecentlySaved"})

struct GooglePlayGamesPlatformSettings : AndroidPlatformSettings {
    StorageConflictResolution storageConflictResolution = StorageConflictResolution::UseLongestPlaytime;
    bool useCloudSaves = false;
    bool syncCloudAndLocalData = false; // up after signing in, down before signing out
};

/// All that designers set about platforms. A back-end reads its own block.
class PlatformSettings : public Asset {
public:
    SharedPlatformSettings shared;
    PlatformPlayerPrefsSettings playerPrefs;
    AndroidPlatformSettings android;
    GooglePlayGamesPlatformSettings googlePlayGames;

    // Of platforms for which this build has no back-end.
    StandalonePlatformSettings standalone;
    NintendoSwitchPlatformSettings nintendoSwitch;
    Playstation4PlatformSettings playstation4;
    Playstation5PlatformSettings playstation5;
    GameCorePlatformSettings gameCore;
    SteamPlatformSettings steam;
    GogPlatformSettings gog;
    EpicPlatformSettings epic;
    iOSPlatformSettings ios;
};
