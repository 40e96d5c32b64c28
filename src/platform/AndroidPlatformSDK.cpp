/*
 * Gives Android's storage containers a request queue and drives it with each update.
 */
#include "platform/AndroidPlatformSDK.h"

#include "engine/object/Describe.h"
#include "platform/storage/AndroidStorageContainer.h"

COMPONENT(AndroidPlatformSDK);

SystemIdentifier AndroidPlatformSDK::systemId() const
{
    return SystemIdentifier(int(SystemIdentifier::Mobile) | int(SystemIdentifier::Android));
}

void AndroidPlatformSDK::OnUpdate()
{
    // The base goes first, so a request queued meanwhile can start in the same frame.
    BasePlatformSDK::OnUpdate();
    _requestQueue.Update();
}

std::unique_ptr<BaseStorageContainer> AndroidPlatformSDK::CreateContainer(const ContainerID& id)
{
    AndroidPlatformSettings settings = _settings ? _settings->android : AndroidPlatformSettings();
    // Each container gets the same queue, which runs one request at a time.
    return std::make_unique<AndroidStorageContainer>(_requestQueue, id, settings.storageRoot,
                                                     settings.storageContainerBehaviour);
}
