#include "platform/storage/AndroidStorageContainer.h"

#include "engine/run/Files.h"
#include "engine/text/Strings.h"

#include <functional>
#include <future>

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

AndroidStorageContainer::AndroidStorageContainer(AsyncRequestScheduler& scheduler, ContainerID id,
                                                 FilePathRoot root,
                                                 StandaloneStorageContainerBehaviour behaviour)
    : BaseStorageContainer(std::move(id)), _requestScheduler(scheduler), _rootPath(PathOf(root)),
      _behaviour(behaviour)
{
}

fs::path FilePathOf(const std::string& filename, const fs::path& root, const ContainerID& container,
                    StandaloneStorageContainerBehaviour behaviour)
{
    switch (behaviour) {
    case StandaloneStorageContainerBehaviour::CreateSubdirectory:
        return root / container.id / filename;
    case StandaloneStorageContainerBehaviour::PrefixFilename:
        return root / (container.id + "_" + filename);
    default:
        return root / filename;
    }
}

void AndroidStorageContainer::Schedule(const RequestRef<>& request, const std::string& filename)
{
    _requestScheduler.Schedule(request);
    if (IsBlank(filename))
        request->Fail("filename is a zero-length string or contains only white space.");
}

template <class T, class F>
RequestRef<T> AndroidStorageContainer::Request(const std::string& filename, bool isSlow, F work)
{
    fs::path file = FilePathOf(filename, _rootPath, id(), _behaviour);
    auto request = std::make_shared<FileRequest<T>>(isSlow ? std::launch::async : std::launch::deferred,
                                                    [file, work = std::move(work)] { return work(file); });
    Schedule(request, filename);
    return request;
}

RequestRef<std::string> AndroidStorageContainer::LoadBytes(const std::string& filename)
{
    return Request<std::string>(filename, true, [](const fs::path& file) {
        std::optional<std::string> content = Files::Read(file);
        if (!content)
            throw std::runtime_error(file.string() + " can't be read");
        return *content;
    });
}

RequestRef<> AndroidStorageContainer::SaveBytes(const std::string& filename, std::string data)
{
    return Request<void>(filename, true, [data = std::move(data)](const fs::path& file) {
        std::string problem;
        if (!Files::Write(file, data, &problem))
            throw std::runtime_error(problem);
    });
}

RequestRef<> AndroidStorageContainer::Delete(const std::string& filename)
{
    return Request<void>(filename, false, [](const fs::path& file) {
        if (!fs::is_directory(file.parent_path()))
            throw std::runtime_error(file.parent_path().string() + " is no folder");
        fs::remove(file);
    });
}

RequestRef<bool> AndroidStorageContainer::FileExists(const std::string& filename)
{
    return Request<bool>(filename, false, [](const fs::path& file) { return fs::is_regular_file(file); });
}

RequestRef<std::vector<std::string>> AndroidStorageContainer::ListFiles()
{
    fs::path folder = _rootPath;
    if (_behaviour == StandaloneStorageContainerBehaviour::CreateSubdirectory)
        folder /= id().id;
    auto request = std::make_shared<FileRequest<std::vector<std::string>>>(std::launch::deferred, [folder] {
        std::vector<std::string> files;
        if (fs::is_directory(folder))
            for (const auto& entry : fs::recursive_directory_iterator(folder))
                if (entry.is_regular_file())
                    files.push_back(entry.path().lexically_relative(folder).string());
        return files;
    });
    _requestScheduler.Schedule(request);
    return request;
}
