#include "platform/AndroidPlatformSDK.h"

#include "engine/object/Describe.h"
#include "engine/run/Files.h"
#include "engine/text/Strings.h"
#include "platform/PlatformSettings.h"
#include "platform/StorageContainer.h"

#include <functional>
#include <future>

COMPONENT(AndroidPlatformSDK);

namespace fs = std::filesystem;

/// Does its work when it is started, or beside the frames.
template <class T>
class FileRequest : public AsyncRequest<T> {
public:
    FileRequest(std::launch how, std::function<T()> work) : _how(how), _work(std::move(work)) {}

private:
    void OnStarted() override { _task = std::async(_how, std::move(_work)); }
    void OnUpdate() override
    {
        if (_task.wait_for(std::chrono::seconds(0)) == std::future_status::timeout)
            return;
        if constexpr (std::is_void_v<T>) {
            _task.get();
            this->Success();
        } else {
            this->Success(_task.get());
        }
    }

    std::launch _how;
    std::function<T()> _work;
    std::future<T> _task; // waits for its end when it is dropped, so nothing is half written
};

class AndroidStorageContainer : public BaseStorageContainer {
public:
    AndroidStorageContainer(AsyncRequestScheduler& scheduler, ContainerID id,
                            const AndroidPlatformSettings& settings)
        : BaseStorageContainer(std::move(id)), _requestScheduler(scheduler),
          _rootPath(PathOf(settings.storageRoot)), _behaviour(settings.storageContainerBehaviour)
    {
    }

    RequestRef<std::string> LoadBytes(const std::string& filename) override
    {
        return Schedule<std::string>(filename, std::launch::async, [](const fs::path& file) {
            std::optional<std::string> content = Files::Read(file);
            if (!content)
                throw std::runtime_error(file.string() + " can't be read");
            return *content;
        });
    }

    RequestRef<> SaveBytes(const std::string& filename, std::string data) override
    {
        return Schedule<void>(filename, std::launch::async, [data = std::move(data)](const fs::path& file) {
            std::string problem;
            if (!Files::Write(file, data, &problem))
                throw std::runtime_error(problem);
        });
    }

    RequestRef<> Delete(const std::string& filename) override
    {
        return Schedule<void>(filename, std::launch::deferred, [](const fs::path& file) {
            if (!fs::is_directory(file.parent_path()))
                throw std::runtime_error(file.parent_path().string() + " is no folder");
            fs::remove(file);
        });
    }

    RequestRef<bool> FileExists(const std::string& filename) override
    {
        return Schedule<bool>(filename, std::launch::deferred,
                              [](const fs::path& file) { return fs::is_regular_file(file); });
    }

    RequestRef<std::vector<std::string>> ListFiles() override
    {
        fs::path folder = _rootPath;
        if (_behaviour == StandaloneStorageContainerBehaviour::CreateSubdirectory)
            folder /= id().id;
        return Schedule<std::vector<std::string>>(std::launch::deferred, [folder] {
            std::vector<std::string> files;
            if (fs::is_directory(folder))
                for (const auto& entry : fs::recursive_directory_iterator(folder))
                    if (entry.is_regular_file())
                        files.push_back(entry.path().lexically_relative(folder).string());
            return files;
        });
    }

private:
    fs::path FilePath(const std::string& filename) const
    {
        switch (_behaviour) {
        case StandaloneStorageContainerBehaviour::CreateSubdirectory:
            return _rootPath / id().id / filename;
        case StandaloneStorageContainerBehaviour::PrefixFilename:
            return _rootPath / (id().id + "_" + filename);
        default:
            return _rootPath / filename;
        }
    }

    template <class T, class F>
    RequestRef<T> Schedule(const std::string& filename, std::launch how, F work)
    {
        RequestRef<T> request =
            Schedule<T>(how, [file = FilePath(filename), work = std::move(work)] { return work(file); });
        if (IsBlank(filename))
            request->Fail("filename is a zero-length string or contains only white space.");
        return request;
    }

    template <class T>
    RequestRef<T> Schedule(std::launch how, std::function<T()> work)
    {
        auto request = std::make_shared<FileRequest<T>>(how, std::move(work));
        _requestScheduler.Schedule(request);
        return request;
    }

    AsyncRequestScheduler& _requestScheduler;
    fs::path _rootPath;
    StandaloneStorageContainerBehaviour _behaviour;
};

SystemIdentifier AndroidPlatformSDK::systemId() const
{
    return SystemIdentifier(int(SystemIdentifier::Mobile) | int(SystemIdentifier::Android));
}

std::unique_ptr<BaseStorageContainer> AndroidPlatformSDK::CreateContainer(const ContainerID& id)
{
    return std::make_unique<AndroidStorageContainer>(
        _requestQueue, id, _settings ? _settings->android : AndroidPlatformSettings());
}
