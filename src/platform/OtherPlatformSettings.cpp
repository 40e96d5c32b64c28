#include "platform/OtherPlatformSettings.h"

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "platform/Platform.h"
#include "platform/PlatformTypes.h"

RECORD(StandalonePlatformSettings)
    .field("storageRoot", &StandalonePlatformSettings::storageRoot)
    .field("storageRootSuffixPc", &StandalonePlatformSettings::storageRootSuffixPc)
    .field("storageRootSuffixOsX", &StandalonePlatformSettings::storageRootSuffixOsX)
    .field("storageRootSuffixLinux", &StandalonePlatformSettings::storageRootSuffixLinux)
    .field("storageContainerBehaviour", &StandalonePlatformSettings::storageContainerBehaviour);

RECORD(NintendoSwitchPlatformSettings)
    .field("appId", &NintendoSwitchPlatformSettings::appId)
    .field("mountName", &NintendoSwitchPlatformSettings::mountName)
    .field("writeFrequencyLimit", &NintendoSwitchPlatformSettings::writeFrequencyLimit)
    .field("writeFrequencyBudget", &NintendoSwitchPlatformSettings::writeFrequencyBudget)
    .field("writeAmountLimit", &NintendoSwitchPlatformSettings::writeAmountLimit)
    .field("writeAmountBudget", &NintendoSwitchPlatformSettings::writeAmountBudget);

RECORD(Playstation4AgeRestriction)
    .field("country", &Playstation4AgeRestriction::country)
    .field("ageRestriction", &Playstation4AgeRestriction::ageRestriction);

RECORD(Playstation4PlatformSettings)
    .field("defaultSaveIcon", &Playstation4PlatformSettings::defaultSaveIcon)
    .field("usesOnlineFeatures", &Playstation4PlatformSettings::usesOnlineFeatures)
    .field("defaultAgeRestriction", &Playstation4PlatformSettings::defaultAgeRestriction)
    .field("ageRestrictions", &Playstation4PlatformSettings::ageRestrictions)
    .field("cpuCoreAffinity", &Playstation4PlatformSettings::cpuCoreAffinity)
    .field("saveDataCoreAffinity", &Playstation4PlatformSettings::saveDataCoreAffinity)
    .field("richPresenceAdditionalLanguages", &Playstation4PlatformSettings::richPresenceAdditionalLanguages)
    .field("minSaveDataSizeMB", &Playstation4PlatformSettings::minSaveDataSizeMB)
    .field("continueIfNoFreeSpace", &Playstation4PlatformSettings::continueIfNoFreeSpace);

ASSET(Playstation5TrophyRequestSettings)
    .field("UseCustomEvents", &Playstation5TrophyRequestSettings::UseCustomEvents)
    .field("EventName", &Playstation5TrophyRequestSettings::EventName)
    .field("TrophyIdParam", &Playstation5TrophyRequestSettings::TrophyIdParam)
    .field("TrophyProgressParam", &Playstation5TrophyRequestSettings::TrophyProgressParam)
    .field("TrophyProgressType", &Playstation5TrophyRequestSettings::TrophyProgressType);

RECORD(Playstation5PlatformSettings)
    .field("defaultSaveIcon", &Playstation5PlatformSettings::defaultSaveIcon)
    .field("minSaveDataSizeMB", &Playstation5PlatformSettings::minSaveDataSizeMB)
    .field("continueIfNoFreeSpace", &Playstation5PlatformSettings::continueIfNoFreeSpace)
    .field("saveDataCoreAffinity", &Playstation5PlatformSettings::saveDataCoreAffinity)
    .field("udsMemoryPoolSizeKb", &Playstation5PlatformSettings::udsMemoryPoolSizeKb)
    .field("ProgressiveTrophySettings", &Playstation5PlatformSettings::ProgressiveTrophySettings);

RECORD(GameCorePlatformSettings)
    .field("usesXBL", &GameCorePlatformSettings::usesXBL)
    .field("syncStorageOnDemand", &GameCorePlatformSettings::syncStorageOnDemand)
    .field("scidConsoles", &GameCorePlatformSettings::scidConsoles)
    .field("msaAppIdConsoles", &GameCorePlatformSettings::msaAppIdConsoles)
    .field("titleIdConsoles", &GameCorePlatformSettings::titleIdConsoles)
    .field("numericTitleIdConsoles", &GameCorePlatformSettings::numericTitleIdConsoles)
    .field("storeIdConsoles", &GameCorePlatformSettings::storeIdConsoles)
    .field("wishlistStoreIdConsoles", &GameCorePlatformSettings::wishlistStoreIdConsoles)
    .field("scidWin10", &GameCorePlatformSettings::scidWin10)
    .field("msaAppIdWin10", &GameCorePlatformSettings::msaAppIdWin10)
    .field("titleIdWin10", &GameCorePlatformSettings::titleIdWin10)
    .field("numericTitleIdWin10", &GameCorePlatformSettings::numericTitleIdWin10)
    .field("storeIdWin10", &GameCorePlatformSettings::storeIdWin10);

RECORD(SteamPlatformSettings)
    .field("appId", &SteamPlatformSettings::appId)
    .field("wishlistURL", &SteamPlatformSettings::wishlistURL);

RECORD(GogPlatformSettings)
    .field("clientId", &GogPlatformSettings::clientId)
    .field("clientSecret", &GogPlatformSettings::clientSecret)
    .field("wishlistURL", &GogPlatformSettings::wishlistURL);

RECORD(EpicPlatformSettings)
    .field("clientId", &EpicPlatformSettings::clientId)
    .field("clientSecret", &EpicPlatformSettings::clientSecret)
    .field("productName", &EpicPlatformSettings::productName)
    .field("productVersion", &EpicPlatformSettings::productVersion)
    .field("productId", &EpicPlatformSettings::productId)
    .field("sandboxId", &EpicPlatformSettings::sandboxId)
    .field("deploymentId", &EpicPlatformSettings::deploymentId)
    .field("devCredentialsPort", &EpicPlatformSettings::devCredentialsPort)
    .field("devCredentialsToken", &EpicPlatformSettings::devCredentialsToken);

RECORD(iOSPlatformSettings).field("bundleId", &iOSPlatformSettings::bundleId);

const std::string& StandalonePlatformSettings::StorageRootSuffix() const
{
    return Platform::RunsOn(SystemIdentifier::MacOS)   ? storageRootSuffixOsX
           : Platform::RunsOn(SystemIdentifier::Linux) ? storageRootSuffixLinux
                                                       : storageRootSuffixPc;
}
