#pragma once

#include "engine/math/Math.h"
#include "engine/object/Ref.h"
#include "platform/AsyncRequest.h"
#include "platform/PlatformTypes.h"

#include <chrono>

class Texture;

/// What a platform shows of a stored game.
struct StorageContainerMetadata {
    Ref<Texture> image;
    std::string title;
    std::string subtitle;
    std::string detail;
    uint32_t userParam = 0;
    std::chrono::system_clock::time_point lastUpdated = std::chrono::system_clock::now();
};

/// A named place where the platform keeps files. Texts are kept in UTF-8, so they are read and written like
/// any other content.
class BaseStorageContainer {
public:
    explicit BaseStorageContainer(ContainerID id) : _id(std::move(id)) {}
    virtual ~BaseStorageContainer() = default;

    const ContainerID& id() const { return _id; }

    virtual RequestRef<std::string> LoadBytes(const std::string& filename) = 0;
    virtual RequestRef<> SaveBytes(const std::string& filename, std::string data) = 0;
    virtual RequestRef<> Delete(const std::string& filename) = 0;
    virtual RequestRef<bool> FileExists(const std::string& filename) = 0;
    virtual RequestRef<std::vector<std::string>> ListFiles() = 0;

    virtual RequestRef<> SetMetadata(const StorageContainerMetadata& metadata);
    virtual RequestRef<StorageContainerMetadata> GetMetadata();
    /// How large the image is to be, in pixels; zero where none is shown.
    virtual glm::ivec2 MetadataScreenshotSize() const { return {0, 0}; }

private:
    ContainerID _id;
};
