#pragma once

#include "platform/BasePlatformSDK.h"

/// For a machine without a platform: the game runs unchanged, and everything asked of it fails cleanly.
class NoopPlatformSDK : public BasePlatformSDK {
public:
    SystemIdentifier systemId() const override { return SystemIdentifier::Unknown; }
    PlatformIdentifier platformId() const override { return PlatformIdentifier::None; }
    PlatformFeature supportedFeatures() const override { return PlatformFeature::None; }

protected:
    std::unique_ptr<BaseStorageContainer> CreateContainer(const ContainerID& id) override;
};
