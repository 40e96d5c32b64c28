#pragma once

#include "platform/BasePlatformSDK.h"

/// A back-end that keeps files on the device itself, one after another and beside the frames. Platforms with
/// accounts build on it.
class AndroidPlatformSDK : public BasePlatformSDK {
public:
    SystemIdentifier systemId() const override;
    PlatformIdentifier platformId() const override { return PlatformIdentifier::StandaloneAndroid; }
    PlatformFeature supportedFeatures() const override { return PlatformFeature::OpenURL; }

    void OnUpdate() override;
    void OnDestroy() override { _requestQueue.AbortAll(); }

protected:
    std::unique_ptr<BaseStorageContainer> CreateContainer(const ContainerID& id) override;

    AsyncRequestScheduler _requestQueue;
};
