#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "engine/run/RoutineSlot.h"
#include "platform/AsyncRequest.h"

class PlatformSettings;

/// Sets the platform up when the game starts, and signs the player in when a screen asks for it.
class PlatformManager : public SceneSingletonNoTemp<PlatformManager> {
public:
    static bool IsInitialised();
    /// Nothing to wait for: somebody is signed in, it has failed, or the platform knows no users.
    static bool IsSignedIn();
    /// Whether an attempt was started.
    static bool AttempToLogin();

    void OnStart() override;

private:
    friend struct Description<PlatformManager>;

    Routine SignIn();

    Ref<PlatformSettings> _settings;

    RoutineSlot _signIn;
    RequestRef<> _signInRequest; // the last one
    bool _usedSilentSignIn = false;
};
