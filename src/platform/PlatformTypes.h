#pragma once

#include "engine/object/EnumNames.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

// The words in which the game and the platforms talk. All numbers are fixed.

/// What a platform may be able to do.
enum class PlatformFeature : uint32_t {
    None = 0,
    UserManagment = 1,
    Achievements = 2,
    AchievementsWithProgress = 4,
    RichPresence = 8,
    Leaderboards = 16,
    LeaderboardsWithMetadata = 32,
    SafeArea = 64,
    ChangeUsers = 512,
    ManualForceQuit = 1024,
    ShowAchievementsUI = 2048,
    Streaming = 4096,
    OpenURL = 8192,
    Wishlist = 16384,
    LockAchievements = 32768,
    StorageMetadata = 131072,
    Screenshots = 262144,
    CustomScreenshots = 524288,
    ShowScreeshotLibrary = 1048576
};
ENUM_NAMES(PlatformFeature, {PlatformFeature::None, "None"},
           {PlatformFeature::UserManagment, "UserManagment"}, {PlatformFeature::Achievements, "Achievements"},
           {PlatformFeature::AchievementsWithProgress, "AchievementsWithProgress"},
           {PlatformFeature::RichPresence, "RichPresence"}, {PlatformFeature::Leaderboards, "Leaderboards"},
           {PlatformFeature::LeaderboardsWithMetadata, "LeaderboardsWithMetadata"},
           {PlatformFeature::SafeArea, "SafeArea"}, {PlatformFeature::ChangeUsers, "ChangeUsers"},
           {PlatformFeature::ManualForceQuit, "ManualForceQuit"},
           {PlatformFeature::ShowAchievementsUI, "ShowAchievementsUI"},
           {PlatformFeature::Streaming, "Streaming"}, {PlatformFeature::OpenURL, "OpenURL"},
           {PlatformFeature::Wishlist, "Wishlist"}, {PlatformFeature::LockAchievements, "LockAchievements"},
           {PlatformFeature::StorageMetadata, "StorageMetadata"},
           {PlatformFeature::Screenshots, "Screenshots"},
           {PlatformFeature::CustomScreenshots, "CustomScreenshots"},
           {PlatformFeature::ShowScreeshotLibrary, "ShowScreeshotLibrary"})

constexpr PlatformFeature operator|(PlatformFeature a, PlatformFeature b)
{
    return PlatformFeature(uint32_t(a) | uint32_t(b));
}

struct PlatformFeatureNotSupportedException : std::runtime_error {
    explicit PlatformFeatureNotSupportedException(PlatformFeature feature);

    PlatformFeature unsupportedFeature;
};

/// The families of machines that one belongs to.
enum class SystemIdentifier {
    Unknown = 0,
    PC = 1,
    Windows = 2,
    MacOS = 4,
    Linux = 8,
    Mobile = 16,
    Android = 32,
    IOS = 64,
    Console = 128,
    XboxOneFamily = 256,
    XboxSeriesFamily = 512,
    PS4 = 1024,
    PS5 = 2048,
    Switch = 4096,
    XboxOne = 8192,
    XboxOneS = 16384,
    XboxOneX = 32768,
    XboxSeriesS = 65536,
    XboxSeriesX = 131072,
    SteamDeck = 262144
};
ENUM_NAMES(SystemIdentifier, {SystemIdentifier::Unknown, "Unknown"}, {SystemIdentifier::PC, "PC"},
           {SystemIdentifier::Windows, "Windows"}, {SystemIdentifier::MacOS, "MacOS"},
           {SystemIdentifier::Linux, "Linux"}, {SystemIdentifier::Mobile, "Mobile"},
           {SystemIdentifier::Android, "Android"}, {SystemIdentifier::IOS, "IOS"},
           {SystemIdentifier::Console, "Console"}, {SystemIdentifier::XboxOneFamily, "XboxOneFamily"},
           {SystemIdentifier::XboxSeriesFamily, "XboxSeriesFamily"}, {SystemIdentifier::PS4, "PS4"},
           {SystemIdentifier::PS5, "PS5"}, {SystemIdentifier::Switch, "Switch"},
           {SystemIdentifier::XboxOne, "XboxOne"}, {SystemIdentifier::XboxOneS, "XboxOneS"},
           {SystemIdentifier::XboxOneX, "XboxOneX"}, {SystemIdentifier::XboxSeriesS, "XboxSeriesS"},
           {SystemIdentifier::XboxSeriesX, "XboxSeriesX"}, {SystemIdentifier::SteamDeck, "SteamDeck"})

/// Where the game was bought.
enum class PlatformIdentifier {
    None,
    StandalonePC,
    Steam,
    GOG,
    GDK,
    PS4,
    PS5,
    Switch,
    StandaloneAndroid,
    GooglePlayGames,
    IOS,
    Epic,
    OculusRift,
    OculusQuest
};
ENUM_NAMES(PlatformIdentifier, {PlatformIdentifier::None, "None"},
           {PlatformIdentifier::StandalonePC, "StandalonePC"}, {PlatformIdentifier::Steam, "Steam"},
           {PlatformIdentifier::GOG, "GOG"}, {PlatformIdentifier::GDK, "GDK"},
           {PlatformIdentifier::PS4, "PS4"}, {PlatformIdentifier::PS5, "PS5"},
           {PlatformIdentifier::Switch, "Switch"},
           {PlatformIdentifier::StandaloneAndroid, "StandaloneAndroid"},
           {PlatformIdentifier::GooglePlayGames, "GooglePlayGames"}, {PlatformIdentifier::IOS, "IOS"},
           {PlatformIdentifier::Epic, "Epic"}, {PlatformIdentifier::OculusRift, "OculusRift"},
           {PlatformIdentifier::OculusQuest, "OculusQuest"})

enum class SignInOptions { None = 0, TrySilent = 1, AllowGuests = 2 };

/// The game's own name for something that each platform calls differently.
template <class Kind>
struct PlatformId {
    std::string id;

    PlatformId() = default;
    PlatformId(std::string text) : id(std::move(text)) {}
    PlatformId(const char* text) : id(text) {}
    auto operator<=>(const PlatformId&) const = default;

    /// For the log: "AchievementID(WALK)".
    std::string ToText() const { return std::string(Kind::name) + "(" + id + ")"; }
};

struct StorageContainerKind {
    static constexpr const char* name = "ContainerID";
};
struct AchievementKind {
    static constexpr const char* name = "AchievementID";
};
struct StatKind {
    static constexpr const char* name = "StatID";
};
struct RichPresenceKind {
    static constexpr const char* name = "RichPresenceID";
};
using TextID = PlatformId<struct TextKind>; // the only one that the log doesn't name
using ContainerID = PlatformId<StorageContainerKind>;
using AchievementID = PlatformId<AchievementKind>;
using StatID = PlatformId<StatKind>;
using RichPresenceID = PlatformId<RichPresenceKind>;

/// Who is signed in.
class IUser {
public:
    virtual ~IUser() = default;
    virtual int64_t UserID() const = 0;
    virtual std::string DisplayName() const = 0;
    virtual bool Authenticated() const = 0;
};

struct LeaderboardColumn {
    enum class Type { Integer, Time };

    std::string name;
    Type type;
};

struct LeaderboardRow {
    std::string displayName;
    uint32_t rank = 0;
    std::vector<std::string> columns;
};

struct Leaderboard {
    StatID id;
    std::vector<LeaderboardColumn> columns;
    std::vector<LeaderboardRow> rows;
};
