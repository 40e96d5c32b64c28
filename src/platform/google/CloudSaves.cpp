#include "platform/google/CloudSaves.h"

#include "engine/object/NameOf.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/run/Time.h"

#include <cmath>
#include <ctime>

using Client = ISavedGameClient;
using Status = Client::SavedGameRequestStatus;

template <class T>
static std::string ErrorOf(T status)
{
    return " failed with error - " + NameOf(status, std::to_string(int(status)));
}

ISavedGameClient& CloudSaves::client() const
{
    if (ISavedGameClient* saved = _client.SavedGames())
        return *saved;
    throw std::runtime_error("PlayGamesPlatform not available - No internet connection.");
}

std::string CloudSaves::CoverImage() const
{
    if (_settings.storageSnapshotImage)
        return _settings.storageSnapshotImage->ToPng();
    Texture screen(1024, 700);
    if (Camera* camera = Camera::main())
        camera->Render(screen);
    return screen.ToPng();
}

void CloudSaves::Commit(const Client::Snapshot& snapshot, const std::string& coverImage,
                        const std::string& data, std::function<void(Status)> answer)
{
    double now = Time::realNow(), playedSince = now - std::exchange(_countedUntil[snapshot.filename], now);
    std::chrono::seconds added(
        std::max<int64_t>(1, std::llrint(playedSince))); // none marks what was never written
    char date[64];
    std::time_t today = std::time(nullptr);
    std::strftime(date, sizeof date, "%c", std::localtime(&today));
    client().CommitUpdate(snapshot,
                          {.playedTime = snapshot.totalTimePlayed + added,
                           .description = std::string("Saved game at ") + date,
                           .pngCoverImage = coverImage},
                          data, std::move(answer));
}

// ---- One file ----

/// The player picks in the service's own screen; what is used is the file that was asked for.
class CloudFileRequest : public AsyncRequest<std::string> {
public:
    CloudFileRequest(std::shared_ptr<CloudSaves> cloud, std::string filename, const char* verb)
        : _cloud(std::move(cloud)), _filename(std::move(filename)), _verb(verb)
    {
    }

protected:
    void OnStarted() override
    {
        _cloud->client().ShowSelectSavedGameUI(
            "Select saved game", 5, true, true, WhileRunning(*this, [this](Client::SelectUIStatus status) {
                if (status == Client::SelectUIStatus::SavedGameSelected)
                    Open();
                else
                    Fail("GooglePlayGames save game selection" + ErrorOf(status));
            }));
    }

    void Open()
    {
        _cloud->client().Open(_filename, _cloud->settings().storageConflictResolution,
                              WhileRunning(*this, [this](Status status, const Client::Snapshot& snapshot) {
                                  if (IsGood(status))
                                      OnSaveGameOpened(snapshot);
                              }));
    }
    virtual void OnSaveGameOpened(const Client::Snapshot& snapshot) = 0;

    /// Else it has failed.
    bool IsGood(Status status)
    {
        if (status != Status::Success)
            Fail("GooglePlayGames " + std::string(_verb) + " file" + ErrorOf(status));
        return status == Status::Success;
    }

    std::shared_ptr<CloudSaves> _cloud;

private:
    std::string _filename;
    const char* _verb;
};

class CloudLoadRequest : public CloudFileRequest {
public:
    CloudLoadRequest(std::shared_ptr<CloudSaves> cloud, std::string filename)
        : CloudFileRequest(std::move(cloud), std::move(filename), "load")
    {
    }

private:
    void OnSaveGameOpened(const Client::Snapshot& snapshot) override
    {
        _cloud->client().ReadBinaryData(snapshot,
                                        WhileRunning(*this, [this](Status status, const std::string& data) {
                                            if (IsGood(status))
                                                Success(data);
                                        }));
    }
};

class CloudSaveRequest : public CloudFileRequest {
public:
    CloudSaveRequest(std::shared_ptr<CloudSaves> cloud, std::string filename, std::string data)
        : CloudFileRequest(std::move(cloud), std::move(filename), "save"), _data(std::move(data))
    {
    }

private:
    void OnStarted() override
    {
        _savedImage = _cloud->CoverImage(); // before the service's screen covers it
        CloudFileRequest::OnStarted();
    }
    void OnSaveGameOpened(const Client::Snapshot& snapshot) override
    {
        _cloud->Commit(snapshot, _savedImage, _data, WhileRunning(*this, [this](Status status) {
                           if (IsGood(status))
                               AsyncRequest<>::Success();
                       }));
    }

    std::string _data;
    std::string _savedImage;
};

class CloudDeleteRequest : public CloudFileRequest {
public:
    CloudDeleteRequest(std::shared_ptr<CloudSaves> cloud, std::string filename)
        : CloudFileRequest(std::move(cloud), std::move(filename), "delete")
    {
    }

private:
    void OnSaveGameOpened(const Client::Snapshot& snapshot) override
    {
        _cloud->client().Delete(snapshot);
        AsyncRequest<>::Success();
    }
};

// ---- All files ----

using Snapshots = std::vector<Client::Snapshot>;

/// Asks for what there is. While the service can't be asked, that is nothing.
template <class T>
class CloudListRequest : public AsyncRequest<T> {
public:
    explicit CloudListRequest(std::shared_ptr<CloudSaves> cloud) : _cloud(std::move(cloud)) {}

protected:
    void OnStarted() override
    {
        if (!_cloud->isConnected())
            return OnFetched({});
        _cloud->client().FetchAllSavedGames(
            WhileRunning(*this, [this](Status status, const Snapshots& snapshots) {
                OnFetched(status == Status::Success ? snapshots : Snapshots());
            }));
    }
    virtual void OnFetched(const Snapshots& snapshots) = 0;

    std::shared_ptr<CloudSaves> _cloud;
};

class CloudFileExistsRequest : public CloudListRequest<bool> {
public:
    CloudFileExistsRequest(std::shared_ptr<CloudSaves> cloud, std::string filename)
        : CloudListRequest(std::move(cloud)), _filename(std::move(filename))
    {
    }

private:
    void OnFetched(const Snapshots& snapshots) override
    {
        Success(std::any_of(snapshots.begin(), snapshots.end(),
                            [this](const Client::Snapshot& each) { return each.filename == _filename; }));
    }

    std::string _filename;
};

class CloudFilesRequest : public CloudListRequest<std::vector<std::string>> {
public:
    using CloudListRequest::CloudListRequest;

private:
    void OnFetched(const Snapshots& snapshots) override
    {
        std::vector<std::string> names;
        for (const Client::Snapshot& each : snapshots)
            names.push_back(each.filename);
        Success(names);
    }
};

// ---- The container ----

GooglePlayGamesStorageContainer::GooglePlayGamesStorageContainer(AsyncRequestScheduler& scheduler,
                                                                 ContainerID id,
                                                                 std::shared_ptr<CloudSaves> cloud,
                                                                 std::shared_ptr<const IUser> user)
    : AndroidStorageContainer(scheduler, std::move(id), cloud->settings().storageRoot,
                              cloud->settings().storageContainerBehaviour),
      _cloud(std::move(cloud)), _user(std::move(user))
{
}

bool GooglePlayGamesStorageContainer::ShouldUseCloudSave() const
{
    return _user && _user->Authenticated() && _cloud->settings().useCloudSaves;
}

template <class Request, class... Args>
std::shared_ptr<Request> GooglePlayGamesStorageContainer::Scheduled(const std::string& filename, Args... args)
{
    auto request = std::make_shared<Request>(_cloud, filename, std::move(args)...);
    Schedule(request, filename);
    return request;
}

RequestRef<std::string> GooglePlayGamesStorageContainer::LoadBytes(const std::string& filename)
{
    if (!ShouldUseCloudSave())
        return AndroidStorageContainer::LoadBytes(filename);
    return Scheduled<CloudLoadRequest>(filename);
}

RequestRef<> GooglePlayGamesStorageContainer::SaveBytes(const std::string& filename, std::string data)
{
    if (!ShouldUseCloudSave())
        return AndroidStorageContainer::SaveBytes(filename, std::move(data));
    return Scheduled<CloudSaveRequest>(filename, std::move(data));
}

RequestRef<> GooglePlayGamesStorageContainer::Delete(const std::string& filename)
{
    if (!ShouldUseCloudSave())
        return AndroidStorageContainer::Delete(filename);
    return Scheduled<CloudDeleteRequest>(filename);
}

RequestRef<bool> GooglePlayGamesStorageContainer::FileExists(const std::string& filename)
{
    if (!ShouldUseCloudSave())
        return AndroidStorageContainer::FileExists(filename);
    return Scheduled<CloudFileExistsRequest>(filename);
}

RequestRef<std::vector<std::string>> GooglePlayGamesStorageContainer::ListFiles()
{
    if (!ShouldUseCloudSave())
        return AndroidStorageContainer::ListFiles();
    auto request = std::make_shared<CloudFilesRequest>(_cloud);
    _requestScheduler.Schedule(request);
    return request;
}
