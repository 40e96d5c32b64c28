#include "platform/NoopPlatformSDK.h"

#include "engine/object/Describe.h"
#include "platform/storage/StorageContainer.h"

COMPONENT(NoopPlatformSDK);

class NoopStorageContainer : public BaseStorageContainer {
public:
    using BaseStorageContainer::BaseStorageContainer;

    RequestRef<std::string> LoadBytes(const std::string&) override { return Failed<std::string>(); }
    RequestRef<> SaveBytes(const std::string&, std::string) override { return Failed(); }
    RequestRef<> Delete(const std::string&) override { return Failed(); }
    RequestRef<bool> FileExists(const std::string&) override { return Failed<bool>(); }
    RequestRef<std::vector<std::string>> ListFiles() override { return Failed<std::vector<std::string>>(); }

private:
    template <class T = void>
    static RequestRef<T> Failed()
    {
        return std::make_shared<NoopAsyncRequest<T>>(std::runtime_error("Noop storage is not available"));
    }
};

std::unique_ptr<BaseStorageContainer> NoopPlatformSDK::CreateContainer(const ContainerID& id)
{
    return std::make_unique<NoopStorageContainer>(id);
}
