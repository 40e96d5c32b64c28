#pragma once

#include "engine/event/Delegate.h"

#include <string>

class CameraPanner;
class CameraPannerReference;

/// Starts camera pans by their name, and knows which are under way.
///
/// A pan is found when exactly one panner of the level answers to its name, which is the GUID of its asset.
/// Otherwise nothing happens, and `callback` isn't called.
class CameraPannerManager {
public:
    static void Initialize();

    /// There, a while, and back.
    static void TriggerPann(const CameraPannerReference* reference, Delegate<> callback = {});
    static void TriggerPann(const std::string& id, Delegate<> callback = {});
    /// There, to stay until `EndPann`.
    static void StartPann(const CameraPannerReference* reference, Delegate<> callback = {});
    static void StartPann(const std::string& id, Delegate<> callback = {});
    static void EndPann(const CameraPannerReference* reference, Delegate<> callback = {});
    static void EndPann(const std::string& id, Delegate<> callback = {});

    /// None unless exactly one answers.
    static CameraPanner* TryGetCameraPanner(const std::string& id);

    /// The camera is away from the hero.
    static bool hasActivePanner();
    /// It is on its way.
    static bool isTransitioning();
    /// What is being shown must be seen before anybody speaks on.
    static bool isBlockingDialogueContinue();

private:
    friend class CameraPanner;

    enum Pans { Active, Transitioning, BlockingDialogue };

    static void Add(Pans list, CameraPanner& panner);
    static void Remove(Pans list, CameraPanner& panner);
    static void Clear();
};
