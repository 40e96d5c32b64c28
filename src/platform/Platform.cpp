#include "platform/Platform.h"

#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "platform/BasePlatformSDK.h"
#include "platform/PlatformSettings.h"
#include "platform/SystemMessenger.h"
#include "platform/storage/PlatformPlayerPrefs.h"

struct PlatformState {
    Ref<BasePlatformSDK> sdk;
    const Type* platformSDKType = nullptr;
    const Type* fallbackPlatformSDKType = nullptr;
    PlatformPlayerPrefs playerPrefs;
    Ref<PlatformSystemMessengerBase> messenger;
    Ref<PlatformSettings> settings; // whose localisation is in use
};

static PerRun<PlatformState> state;

BasePlatformSDK* Platform::SDK()
{
    return state->sdk;
}

bool Platform::RunsOn(SystemIdentifier systems)
{
    return SDK() && int(SDK()->systemId()) & int(systems);
}

PlatformPlayerPrefs& Platform::PlayerPrefs()
{
    return state->playerPrefs;
}

PlatformSystemMessengerBase* Platform::Messenger()
{
    return state->messenger;
}

ILocalisationService* Platform::Localisation()
{
    return state->settings ? state->settings->shared.localisationServiceType.get() : nullptr;
}

void Platform::Register(const Type& type, bool isFallback)
{
    (isFallback ? state->fallbackPlatformSDKType : state->platformSDKType) = &type;
    Log::Info((isFallback ? "Registered fallback PlatformSDK: " : "Registered PlatformSDK: ") + type.name);
}

void Platform::Init(PlatformSettings* settings, bool reload)
{
    if (state->sdk && !reload)
        return Log::Error("Platform is already initialized!");
    const Type*& type = state->platformSDKType;
    if (!type) {
        type = state->fallbackPlatformSDKType;
        Log::Error("No PlatformSDK was registered before Platform.Init(), defaulting to fallback (" +
                   (type ? type->name : "") + ")!");
    }
    if (!type)
        return Log::Error("No PlatformSDK was provided!");

    SceneObject& host = state->sdk ? state->sdk->object() : SceneObject::Create("PlatformSDK");
    Scenes::Keep(host);
    if (settings && settings->shared.systemMessengerTemplate && !state->messenger)
        state->messenger =
            Clone(*settings->shared.systemMessengerTemplate, &host).Get<PlatformSystemMessengerBase>();
    if (!Localisation())
        state->settings = settings;
    state->playerPrefs.Initialize(settings);
    if (!state->sdk) {
        auto& sdk = static_cast<BasePlatformSDK&>(host.Add(*type));
        sdk.Init(settings);
        state->sdk = &sdk;
    }
    Log::Info("Platform '" + type->name + "' is initialized");
}
