#pragma once

#include "platform/google/PlayGamesClient.h"
#include "platform/storage/AndroidStorageContainer.h"

#include <map>

/// What a request does with an answer of the service, unless it has ended meanwhile. What that throws is its error.
template <class F>
auto WhileRunning(AsyncRequest<>& request, F handle)
{
    return [alive = request.shared_from_this(), handle = std::move(handle)](const auto&... answer) {
        if (alive->isCompleted())
            return;
        try {
            handle(answer...);
        } catch (...) {
            alive->Fail(std::current_exception());
        }
    };
}

/// The saved games of the service, as the requests below share them.
class CloudSaves {
public:
    CloudSaves(IPlayGamesClient& client, const GooglePlayGamesPlatformSettings& settings)
        : _client(client), _settings(settings)
    {
    }

    const GooglePlayGamesPlatformSettings& settings() const { return _settings; }

    bool isConnected() const { return _client.SavedGames(); }
    /// Throws without a connection.
    ISavedGameClient& client() const;
    /// The picture of a saved game, as a .png.
    std::string CoverImage() const;
    /// Writes into an opened one: what was played counts on from there.
    void Commit(const ISavedGameClient::Snapshot& snapshot, const std::string& coverImage,
                const std::string& data,
                std::function<void(ISavedGameClient::SavedGameRequestStatus)> answer);

private:
    IPlayGamesClient& _client;
    GooglePlayGamesPlatformSettings _settings;
    std::map<std::string, double> _countedUntil; // the time that was played, by file
};

/// Keeps files with the player's account while he is signed in and that is wanted, else on the device.
class GooglePlayGamesStorageContainer : public AndroidStorageContainer {
public:
    GooglePlayGamesStorageContainer(AsyncRequestScheduler& scheduler, ContainerID id,
                                    std::shared_ptr<CloudSaves> cloud, std::shared_ptr<const IUser> user);

    RequestRef<std::string> LoadBytes(const std::string& filename) override;
    RequestRef<> SaveBytes(const std::string& filename, std::string data) override;
    RequestRef<> Delete(const std::string& filename) override;
    RequestRef<bool> FileExists(const std::string& filename) override;
    RequestRef<std::vector<std::string>> ListFiles() override;

private:
    bool ShouldUseCloudSave() const;
    template <class Request, class... Args>
    std::shared_ptr<Request> Scheduled(const std::string& filename, Args... args);

    std::shared_ptr<CloudSaves> _cloud;
    std::shared_ptr<const IUser> _user; // when this was made; may be none
};

// Whichever copy of a container's file is newer stays. Both requests fail when anything could not be copied, and leave
// that alone.

/// For after signing in: the device's files go to the account.
RequestRef<> CacheFilesCloud(std::shared_ptr<CloudSaves> cloud, const ContainerID& container);
/// For before signing out: those of the account come to the device.
RequestRef<> CacheFilesLocal(std::shared_ptr<CloudSaves> cloud, const ContainerID& container);
