#pragma once

#include "platform/PlatformSettings.h"
#include "platform/storage/StorageContainer.h"

/// Files on the device itself, one after another and beside the frames.
class AndroidStorageContainer : public BaseStorageContainer {
public:
    AndroidStorageContainer(AsyncRequestScheduler& scheduler, ContainerID id, FilePathRoot root,
                            StandaloneStorageContainerBehaviour behaviour);

    RequestRef<std::string> LoadBytes(const std::string& filename) override;
    RequestRef<> SaveBytes(const std::string& filename, std::string data) override;
    RequestRef<> Delete(const std::string& filename) override;
    RequestRef<bool> FileExists(const std::string& filename) override;
    RequestRef<std::vector<std::string>> ListFiles() override;

protected:
    /// Without a name it fails at once.
    void Schedule(const RequestRef<>& request, const std::string& filename);

    AsyncRequestScheduler& _requestScheduler; // the back-end's

private:
    template <class T, class F>
    RequestRef<T> Request(const std::string& filename, bool isSlow, F work);

    Files::Path _rootPath;
    StandaloneStorageContainerBehaviour _behaviour;
};

/// Where a container has a file.
Files::Path FilePathOf(const std::string& filename, const Files::Path& root, const ContainerID& container,
                       StandaloneStorageContainerBehaviour behaviour);
