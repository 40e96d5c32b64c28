/*
 * Describes what the game needs from the phone's game service, in two abstract classes: one for
 * the player, his achievements and scores, the other for his saved games, which the first hands
 * out while there is a connection. What takes time is answered through a function that the caller
 * passes in. A saved game is listed or named, then opened, and then read or written through the
 * snapshot that opening it gave.
 */
#pragma once

#include "platform/PlatformSettings.h"

#include <chrono>
#include <functional>

/// The saved games of the player who is signed in.
class ISavedGameClient {
public:
    template <class... Args>
    using Answer = std::function<void(Args...)>;

    // Success is positive and failures are negative, but the numbers differ from those of
    // `SelectUIStatus`: -1 is a timeout here and an internal error there.
    enum class SavedGameRequestStatus {
        Success = 1,
        TimeoutError = -1,
        InternalError = -2,
        AuthenticationError = -3,
        BadInputError = -4
    };
    // Closing the window without a choice is positive too, thus not an error.
    enum class SelectUIStatus {
        SavedGameSelected = 1,
        UserClosedUI = 2,
        InternalError = -1,
        TimeoutError = -2,
        AuthenticationError = -3,
        BadInputError = -4,
        UiBusy = -5
    };

    // The sync takes a `totalTimePlayed` of zero for a game that was never written and compares
    // `lastModified` with the time of the device's file, so an implementation has to fill in both.
    struct Snapshot {
        std::string filename;
        std::chrono::seconds totalTimePlayed{0};
        std::chrono::system_clock::time_point lastModified{};
    };

    /// What players see of a saved game.
    struct Metadata {
        std::chrono::seconds playedTime{0};
        std::string description;
        std::string pngCoverImage; // may be empty
    };

    virtual ~ISavedGameClient() = default;

    virtual void ShowSelectSavedGameUI(const std::string& title, int maxShown, bool allowCreate,
                                       bool allowDelete, Answer<SelectUIStatus> answer) = 0;
    /// Makes it when there is none. Of two copies the service keeps one; `UseManual` is the one that it had first.
    virtual void Open(const std::string& filename, StorageConflictResolution strategy,
                      Answer<SavedGameRequestStatus, Snapshot> answer) = 0;
    // Wants the snapshot that `Open` answered with, not one from the list.
    virtual void ReadBinaryData(const Snapshot& snapshot,
                                Answer<SavedGameRequestStatus, std::string> answer) = 0;
    virtual void CommitUpdate(const Snapshot& snapshot, const Metadata& metadata, const std::string& data,
                              Answer<SavedGameRequestStatus> answer) = 0;
    // There is no answer, so the caller can't learn here whether it worked.
    virtual void Delete(const Snapshot& snapshot) = 0;
    virtual void FetchAllSavedGames(Answer<SavedGameRequestStatus, std::vector<Snapshot>> answer) = 0;
};

ENUM_NAMES(ISavedGameClient::SavedGameRequestStatus,
           {ISavedGameClient::SavedGameRequestStatus::Success, "Success"},
           {ISavedGameClient::SavedGameRequestStatus::TimeoutError, "TimeoutError"},
           {ISavedGameClient::SavedGameRequestStatus::InternalError, "InternalError"},
           {ISavedGameClient::SavedGameRequestStatus::AuthenticationError, "AuthenticationError"},
           {ISavedGameClient::SavedGameRequestStatus::BadInputError, "BadInputError"})
ENUM_NAMES(ISavedGameClient::SelectUIStatus,
           {ISavedGameClient::SelectUIStatus::SavedGameSelected, "SavedGameSelected"},
           {ISavedGameClient::SelectUIStatus::UserClosedUI, "UserClosedUI"},
           {ISavedGameClient::SelectUIStatus::InternalError, "InternalError"},
           {ISavedGameClient::SelectUIStatus::TimeoutError, "TimeoutError"},
           {ISavedGameClient::SelectUIStatus::AuthenticationError, "AuthenticationError"},
           {ISavedGameClient::SelectUIStatus::BadInputError, "BadInputError"},
           {ISavedGameClient::SelectUIStatus::UiBusy, "UiBusy"})

/// The phone's game service, as far as the game uses it. It answers when it likes, in the game's own thread, or never.
/// A build for phones brings one; see `GooglePlayGamesPlatformSDK::RegisterSelf`.
class IPlayGamesClient {
public:
    template <class... Args>
    using Answer = std::function<void(Args...)>;

    enum class SignInStatus { Success, InternalError, Canceled };

    // The defaults mean nobody: clearing a user assigns an empty `Player`, and an empty `id` gives
    // the user ID 0.
    struct Player {
        bool authenticated = false;
        std::string id;
        std::string userName;
    };

    struct AchievementProgress {
        std::string id;
        // From 0 to 100, as in `ReportProgress`; both end up in the same storage.
        double percentCompleted = 0;
    };

    struct Score {
        std::string userId;
        uint32_t rank = 0;
        int64_t value = 0;
        std::chrono::system_clock::time_point date{};
    };

    virtual ~IPlayGamesClient() = default;

    virtual Player LocalPlayer() const = 0;
    virtual void Authenticate(Answer<SignInStatus> answer) = 0;

    virtual void LoadAchievements(Answer<std::vector<AchievementProgress>> answer) = 0;
    virtual void ReportProgress(const std::string& achievement, double percent, Answer<bool> answer) = 0;
    // Gives no answer, so the request for it ends as soon as this returns.
    virtual void ShowAchievementsUI() = 0;

    virtual void ReportScore(int64_t value, const std::string& leaderboard, Answer<bool> answer) = 0;
    // After `false` the scores are not looked at.
    virtual void LoadScores(const std::string& leaderboard, Answer<bool, std::vector<Score>> answer) = 0;

    /// None without a connection.
    virtual ISavedGameClient* SavedGames() = 0;
};

// The log of the automatic sign-in prints these names, so a new status needs its line here.
ENUM_NAMES(IPlayGamesClient::SignInStatus, {IPlayGamesClient::SignInStatus::Success, "Success"},
           {IPlayGamesClient::SignInStatus::InternalError, "InternalError"},
           {IPlayGamesClient::SignInStatus::Canceled, "Canceled"})
