#pragma once

#include "engine/object/Type.h"

class BasePlatformSDK;
class ILocalisationService;
class PlatformPlayerPrefs;
class PlatformSettings;
class PlatformSystemMessengerBase;
enum class SystemIdentifier;

/// Where the game reaches the platform that it runs on.
class Platform {
public:
    /// None before `Init`.
    static BasePlatformSDK* SDK();
    /// Whether the machine belongs to one of these families; to none before `Init`.
    static bool RunsOn(SystemIdentifier systems);
    static PlatformPlayerPrefs& PlayerPrefs();
    // None unless the settings name one.
    static PlatformSystemMessengerBase* Messenger();
    static ILocalisationService* Localisation();

    /// The back-end of this build.
    template <class T>
    static void RegisterPlatformSDK()
    {
        Register(Type::Of<T>(), false);
    }
    /// The one for builds without.
    template <class T>
    static void RegisterFallbackPlatformSDK()
    {
        Register(Type::Of<T>(), true);
    }

    /// Makes the back-end, which then lives as long as the game. Once it is there, only a `reload` does anything: it
    /// makes what the new settings have and the old ones hadn't.
    static void Init(PlatformSettings* settings, bool reload = false);

private:
    static void Register(const Type& type, bool isFallback);
};
