#pragma once

#include "core/bus/Messenger.h"
#include "core/lifetime/SceneReferenceField.h"
#include "engine/assets/Asset.h"

#include <string>
#include <vector>

/// Which scenes stay for the whole run.
class LoadSettings : public Asset {
public:
    bool isPersistentLoadUsingPreloader() const { return _isPersistentLoadUsingPreloader; }
    const std::vector<SceneReferenceField>& persistentScenes() const { return _persistentScenes; }

private:
    friend struct Description<LoadSettings>;

    bool _isPersistentLoadUsingPreloader = true;
    std::vector<SceneReferenceField> _persistentScenes;
};

namespace LoadMessages {
struct NLoadSceneStart : IMessage {
    std::string sceneName;
};
struct NLoadSceneComplete : IMessage {
    std::string sceneName;
};
struct NLoadPersistentComplete : IMessage {};
/// The loading screen covers everything: the work behind it may begin.
struct NPreloaderReady : IMessage {};
struct NUnloadActiveSceneStart : IMessage {};
struct NUnloadActiveSceneComplete : IMessage {
    std::string sceneName;
};
struct NUnloadActiveSceneStartNoPreloader : IMessage {};
} // namespace LoadMessages

/// Loads the scenes that stay, one after another, and takes away the one in which the program began. Either
/// can go behind the loading screen: the work is announced, and begins when the screen answers
/// `NPreloaderReady`.
class LoadManager {
public:
    /// Answers `NLoadPersistentComplete`, at once when it was started before.
    static void LoadPersistentScenes();
    static void UnloadActiveScene();
    static void UnloadActiveSceneWithNoPreloader();

    static const std::string& activeSceneName();
    static bool isPersistentLoadUsingPreloader();
    /// A loading screen exists.
    static bool isPreloaderReady();
    static void SetPreloaderReady(bool ready);
};
