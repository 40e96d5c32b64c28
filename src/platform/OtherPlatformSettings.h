#pragma once

#include "engine/assets/Asset.h"
#include "platform/Language.h"
#include "platform/StoragePlaces.h"

#include <string>
#include <vector>

class Texture;

// What designers set for platforms for which this build has no back-end, in the words of each platform.

enum class Playstation4CpuCoreAffinity {
    Core0 = 1,
    Core1 = 2,
    Core2 = 4,
    Core3 = 8,
    Core4 = 16,
    Core5 = 32,
    AllAvailableCores = 60
};
ENUM_NAMES(Playstation4CpuCoreAffinity, {Playstation4CpuCoreAffinity::Core0, "Core0"},
           {Playstation4CpuCoreAffinity::Core1, "Core1"}, {Playstation4CpuCoreAffinity::Core2, "Core2"},
           {Playstation4CpuCoreAffinity::Core3, "Core3"}, {Playstation4CpuCoreAffinity::Core4, "Core4"},
           {Playstation4CpuCoreAffinity::Core5, "Core5"},
           {Playstation4CpuCoreAffinity::AllAvailableCores, "AllAvailableCores"})

enum class Playstation5CpuCoreAffinity { Core2 = 4, Core3 = 8, Core4 = 16, Core5 = 32, AllCores = 60 };
ENUM_NAMES(Playstation5CpuCoreAffinity, {Playstation5CpuCoreAffinity::Core2, "Core2"},
           {Playstation5CpuCoreAffinity::Core3, "Core3"}, {Playstation5CpuCoreAffinity::Core4, "Core4"},
           {Playstation5CpuCoreAffinity::Core5, "Core5"}, {Playstation5CpuCoreAffinity::AllCores, "AllCores"})

enum class ProgressType { Int32 = 0, Uint32 = 1, Int64 = 2, Uint64 = 3 };
ENUM_NAMES(ProgressType, {ProgressType::Int32, "Int32"}, {ProgressType::Uint32, "Uint32"},
           {ProgressType::Int64, "Int64"}, {ProgressType::Uint64, "Uint64"})

struct StandalonePlatformSettings {
    FilePathRoot storageRoot = FilePathRoot::PersistentDataPath;
    std::string storageRootSuffixPc;
    std::string storageRootSuffixOsX;
    std::string storageRootSuffixLinux;
    StandaloneStorageContainerBehaviour storageContainerBehaviour =
        StandaloneStorageContainerBehaviour::CreateSubdirectory;

    /// That of the system on which the game runs.
    const std::string& StorageRootSuffix() const;
};

struct NintendoSwitchPlatformSettings {
    std::string appId;
    std::string mountName = "SaveData";
    bool writeFrequencyLimit = true;
    int writeFrequencyBudget = 32;
    bool writeAmountLimit = true;
    int writeAmountBudget = 16;
};

struct Playstation4AgeRestriction {
    std::string country;
    int ageRestriction = 0;
};

struct Playstation4PlatformSettings {
    Ref<Texture> defaultSaveIcon;
    bool usesOnlineFeatures = false;
    int defaultAgeRestriction = 0;
    std::vector<Playstation4AgeRestriction> ageRestrictions{{"en", 10}};
    Playstation4CpuCoreAffinity cpuCoreAffinity = Playstation4CpuCoreAffinity::AllAvailableCores;
    int saveDataCoreAffinity = 32;
    std::vector<Language> richPresenceAdditionalLanguages;
    int minSaveDataSizeMB = 5;
    bool continueIfNoFreeSpace = true;
};

/// How trophies that are won bit by bit are told.
class Playstation5TrophyRequestSettings : public Asset {
public:
    bool UseCustomEvents = false;
    std::string EventName = "CustomUpdateTrophyProgress";
    std::string TrophyIdParam = "trophy_id";
    std::string TrophyProgressParam = "trophy_progress";
    ProgressType TrophyProgressType = ProgressType::Int32;
};

struct Playstation5PlatformSettings {
    Ref<Texture> defaultSaveIcon;
    int minSaveDataSizeMB = 5;
    bool continueIfNoFreeSpace = true;
    int saveDataCoreAffinity = 32;
    uint32_t udsMemoryPoolSizeKb = 256;
    Ref<Playstation5TrophyRequestSettings> ProgressiveTrophySettings; // may be none

    uint32_t UdsMemoryPoolSize() const { return udsMemoryPoolSizeKb; }
};

struct GameCorePlatformSettings {
    bool usesXBL = false;
    bool syncStorageOnDemand = false;
    std::string scidConsoles;
    std::string msaAppIdConsoles;
    std::string titleIdConsoles;
    uint32_t numericTitleIdConsoles = 0;
    std::string storeIdConsoles;
    std::string wishlistStoreIdConsoles;
    std::string scidWin10;
    std::string msaAppIdWin10;
    std::string titleIdWin10;
    uint32_t numericTitleIdWin10 = 0;
    std::string storeIdWin10;

    const std::string& SCID() const { return scidConsoles; }
    const std::string& MSAAppId() const { return msaAppIdConsoles; }
    const std::string& TitleId() const { return titleIdConsoles; }
    uint32_t NumericTitleId() const { return numericTitleIdConsoles; }
    const std::string& StoreId() const { return storeIdConsoles; }
    const std::string& WishlistStoreId() const { return wishlistStoreIdConsoles; }
};

struct SteamPlatformSettings {
    uint32_t appId = 0;
    std::string wishlistURL;
};

struct GogPlatformSettings {
    std::string clientId;
    std::string clientSecret;
    std::string wishlistURL;
};

struct EpicPlatformSettings {
    std::string clientId;
    std::string clientSecret;
    std::string productName;
    std::string productVersion;
    std::string productId;
    std::string sandboxId;
    std::string deploymentId;
    int devCredentialsPort = 1234;
    std::string devCredentialsToken = "tune";
};

struct iOSPlatformSettings {
    std::string bundleId;
};
