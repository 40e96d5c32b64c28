#include "platform/PlatformManager.h"

#include "engine/object/Describe.h"
#include "platform/NoopPlatformSDK.h"
#include "platform/Platform.h"
#include "platform/PlatformSettings.h"

COMPONENT(PlatformManager).field("settings", &PlatformManager::_settings);

void PlatformManager::OnStart()
{
    Platform::RegisterFallbackPlatformSDK<NoopPlatformSDK>();
    Platform::Init(_settings);
}

bool PlatformManager::IsInitialised()
{
    return Platform::SDK() && Platform::SDK()->isInitialized();
}

bool PlatformManager::IsSignedIn()
{
    BasePlatformSDK* sdk = Platform::SDK();
    if (!sdk)
        return false;
    bool hasFailed = hasInstance() && instance()->_signInRequest && instance()->_signInRequest->error();
    return hasFailed || sdk->user() || !sdk->AreFeaturesSupported(PlatformFeature::UserManagment);
}

bool PlatformManager::AttempToLogin()
{
    if (!IsInitialised() || IsSignedIn() || !hasInstance() || instance()->_signIn.running())
        return false;
    instance()->_signIn.Start(instance(), instance()->SignIn());
    return true;
}

Routine PlatformManager::SignIn()
{
    while (true) {
        int options = int(SignInOptions::AllowGuests);
        if (!std::exchange(_usedSilentSignIn, true))
            options |= int(SignInOptions::TrySilent);
        _signInRequest = Platform::SDK()->SignIn(SignInOptions(options));
        if (!_signInRequest->isCompleted())
            co_await Until{[this] { return _signInRequest->isCompleted(); }};
        if (IsSignedIn())
            co_return;
        co_await Seconds{1};
    }
}
