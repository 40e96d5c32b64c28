/*
 * Copies the files of one storage container from the device to the player's account or back, where
 * the source is newer. Both directions begin with the account's list of saved games and compare
 * its times with those of the files. Towards the account, a thread reads the files and then they
 * are uploaded; towards the device, the downloads come first and a thread then writes them.
 * `OnUpdate` ends the request once each opened saved game is closed again. A file that can't be
 * copied is noted while the others go on, and the request fails at the end.
 */
#include "engine/run/Log.h"
#include "platform/google/CloudSaves.h"

#include <future>

namespace fs = std::filesystem;
using Client = ISavedGameClient;
using Status = Client::SavedGameRequestStatus;
using Time = std::chrono::system_clock::time_point;

/// A file's content by its name; none where it could not be read.
using Contents = std::map<std::string, std::optional<std::string>>;

/// Compares the files of a container with those of the account, and copies what is newer on one side to the other.
class SyncRequest : public AsyncRequest<> {
public:
    SyncRequest(std::shared_ptr<CloudSaves> cloud, ContainerID container)
        : _cloud(std::move(cloud)), _container(std::move(container))
    {
        _timeout = 60; // a service that never answers would hold up all requests behind this one
    }

protected:
    void OnStarted() override
    {
        _cloud->client().FetchAllSavedGames(
            WhileRunning(*this, [this](Status status, const std::vector<Client::Snapshot>& snapshots) {
                if (status != Status::Success)
                    return Fail("The saved games of the account can't be listed");
                for (const Client::Snapshot& each : snapshots)
                    if (!IsPlain(each.filename))
                        Log::Warning("a saved game with the name \"" + each.filename +
                                     "\" is left where it is");
                    else if (each.totalTimePlayed.count() > 0) // else it was opened once and never written
                        _snapshots[each.filename] = each;
                Copy();
            }));
    }

    /// Begins with it.
    virtual void Copy() = 0;

    /// Anything else could lead out of the folder.
    static bool IsPlain(const std::string& name)
    {
        // The account's names become file names on the device: `save.dat` passes and so does
        // `..save`, while `../save.dat` is refused for its slash.
        return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\") == name.npos;
    }

    fs::path PathOf(const std::string& name) const
    {
        const GooglePlayGamesPlatformSettings& settings = _cloud->settings();
        return FilePathOf(name, ::PathOf(settings.storageRoot), _container,
                          settings.storageContainerBehaviour);
    }

    /// When it was written; the beginning of time for one that isn't there.
    static Time TimeOf(const fs::path& file)
    {
        // With an error code a missing file throws nothing and gets the epoch, so a saved game
        // changed since 1970 counts as newer. The file's clock is converted because the account's
        // times use the system clock.
        std::error_code error;
        auto time = fs::last_write_time(file, error);
        return error ? Time()
                     : std::chrono::time_point_cast<Time::duration>(fs::file_time_type::clock::to_sys(time));
    }

    // On success `use` takes over the duty to see that `Close` is called; otherwise the count
    // never falls and the request waits until its timeout.
    void Open(const std::string& name, std::function<void(const Client::Snapshot&)> use)
    {
        // Goes up before the question, so that an answer given within the call still finds its
        // count. `WhileRunning` holds the request, which keeps `this` valid.
        ++_awaited;
        _cloud->client().Open(name, StorageConflictResolution::UseLongestPlaytime,
                              WhileRunning(*this, [=, this](Status status, const Client::Snapshot& opened) {
                                  if (status == Status::Success)
                                      use(opened);
                                  else
                                      Close(name, false);
                              }));
    }

    /// Ends what `Open` began.
    void Close(const std::string& name, bool isCopied)
    {
        --_awaited;
        if (!isCopied)
            Complain(name);
    }

    void Complain(const std::string& name) { _problem = "\"" + name + "\" was not copied"; }

    /// All is copied, or will never be.
    void End()
    {
        if (_problem.empty())
            Success();
        else
            Fail(_problem);
    }

    bool isWaiting() const { return _awaited > 0; }

    template <class T>
    static bool IsReady(const std::future<T>& task)
    {
        // The future is empty before its task starts and again after `get`, and waiting on an
        // empty one is undefined. Zero seconds ask without holding up the frame.
        return task.valid() && task.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }

    std::shared_ptr<CloudSaves> _cloud;
    std::map<std::string, Client::Snapshot> _snapshots; // by their names

private:
    ContainerID _container;
    // Saved games opened and not yet closed; it needs no lock, as the client answers in the game's
    // own thread.
    int _awaited = 0;
    std::string _problem;
};

class CacheFilesCloudRequest : public SyncRequest {
public:
    using SyncRequest::SyncRequest;

private:
    void Copy() override
    {
        // A name missing in `_snapshots` counts as new, even if the account has it opened but
        // never written. With equal times nothing is uploaded.
        std::map<std::string, fs::path> newer;
        for (const auto& [name, path] : OwnFiles())
            if (!_snapshots.contains(name) || TimeOf(path) > _snapshots[name].lastModified)
                newer[name] = path;
        // The thread works on its own copy of the paths. Destroying the request waits for it, as a
        // future of `std::async` does.
        _reading = std::async(std::launch::async, [newer] {
            Contents contents;
            for (const auto& [name, path] : newer)
                contents[name] = Files::Read(path);
            return contents;
        });
    }

    std::map<std::string, fs::path> OwnFiles() const
    {
        std::map<std::string, fs::path> files;
        // If it is `a_`, the file `a_x` is listed as `x`, its name with the account; an empty one
        // lets each regular file through.
        std::string prefix = PathOf("").filename().string(); // of a container without a folder of its own
        std::error_code error;
        for (const auto& entry : fs::directory_iterator(PathOf("").parent_path(), error))
            if (std::string name = entry.path().filename().string();
                entry.is_regular_file() && name.starts_with(prefix))
                files[name.substr(prefix.size())] = entry.path();
        return files;
    }

    void OnUpdate() override
    {
        if (IsReady(_reading)) {
            std::string cover = _cloud->CoverImage();
            // A file that wasn't read was never opened, so `Close` would take away a count that
            // was never added.
            for (const auto& [name, content] : _reading.get())
                if (content)
                    Upload(name, *content, cover);
                else
                    Complain(name);
            _isSent = true;
        }
        // The count is zero before the uploads are sent as well, so `_isSent` keeps the request
        // from ending too early. With nothing to upload it ends in this same update.
        if (_isSent && !isWaiting())
            End();
    }

    void Upload(const std::string& name, const std::string& content, const std::string& cover)
    {
        Open(name, [=, this](const Client::Snapshot& opened) {
            _cloud->Commit(opened, cover, content, WhileRunning(*this, [=, this](Status status) {
                               Close(name, status == Status::Success);
                           }));
        });
    }

    std::future<Contents> _reading;
    bool _isSent = false;
};

class CacheFilesLocalRequest : public SyncRequest {
public:
    using SyncRequest::SyncRequest;

private:
    void Copy() override
    {
        for (const auto& [name, snapshot] : _snapshots)
            if (snapshot.lastModified > TimeOf(PathOf(name)))
                Download(name);
        // Set even when nothing was asked for. Without it `OnUpdate` would take the zero count
        // before the list has come for the end of all downloads.
        _isAsked = true;
    }

    void Download(const std::string& name)
    {
        Open(name, [=, this](const Client::Snapshot& opened) {
            _cloud->client().ReadBinaryData(
                opened, WhileRunning(*this, [=, this](Status status, const std::string& data) {
                    if (status == Status::Success)
                        _contents[name] = data;
                    Close(name, status == Status::Success);
                }));
        });
    }

    void OnUpdate() override
    {
        if (!_isAsked || isWaiting())
            return;
        // The downloads have ended here, so `_contents` no longer changes; `Files` copies out what
        // the thread needs.
        if (!_writing.valid())
            _writing = std::async(std::launch::async, [files = Files()] {
                std::vector<std::string> unwritten;
                for (const File& each : files)
                    if (!each.Write())
                        unwritten.push_back(each.name);
                return unwritten;
            });
        if (!IsReady(_writing))
            return;
        // `get` empties the future and a further update would start the writing again, so `End`
        // has to follow at once.
        for (const std::string& each : _writing.get())
            Complain(each);
        End();
    }

    /// What is written beside the frames.
    struct File {
        std::string name;
        fs::path path;
        std::string content;
        Time time;

        /// As old as it is with the account, so that only what changes here counts as newer.
        bool Write() const
        {
            if (!::Files::Write(path, content))
                return false;
            std::error_code error;
            // Say the account's copy is from 12:00 and is written here at 12:05. Left at 12:05,
            // the file would be uploaded again next time; at 12:00 it is equal and stays. If the
            // time can't be set, the content is still there, so it counts as written.
            fs::last_write_time(path, fs::file_time_type::clock::from_sys(time), error);
            return true;
        }
    };

    std::vector<File> Files()
    {
        std::vector<File> files;
        for (const auto& [name, content] : _contents)
            files.push_back({name, PathOf(name), content, _snapshots[name].lastModified});
        return files;
    }

    std::map<std::string, std::string> _contents; // by name
    std::future<std::vector<std::string>> _writing;
    bool _isAsked = false;
};

RequestRef<> CacheFilesCloud(std::shared_ptr<CloudSaves> cloud, const ContainerID& container)
{
    return std::make_shared<CacheFilesCloudRequest>(std::move(cloud), container);
}

RequestRef<> CacheFilesLocal(std::shared_ptr<CloudSaves> cloud, const ContainerID& container)
{
    return std::make_shared<CacheFilesLocalRequest>(std::move(cloud), container);
}
