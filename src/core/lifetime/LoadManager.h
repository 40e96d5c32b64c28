#pragma once

#include "core/bus/Messenger.h"
#include "core/lifetime/SceneReferenceField.h"
#include "engine/assets/Asset.h"

#include <string>
#include <vector>

class Scene;

/// Which scenes stay for the whole run, and which ones the game goes to by itself.
class LoadSettings : public Asset {
public:
    const std::string& mainScene() const { return _mainScene; }
    /// For whoever wants a level and names none.
    const std::string& defaultLevelScene() const { return _defaultLevelScene; }
    bool isPersistentLoadUsingPreloader() const { return _isPersistentLoadUsingPreloader; }
    const std::vector<SceneReferenceField>& persistentScenes() const { return _persistentScenes; }

private:
    friend struct Description<LoadSettings>;

    SceneReferenceField _mainScene;
    SceneReferenceField _defaultLevelScene;
    bool _isPersistentLoadUsingPreloader = true;
    std::vector<SceneReferenceField> _persistentScenes;
};

namespace LoadMessages {
/// What both tell of the scene.
struct LoadMessage : IMessage {
    std::string sceneName;
    bool isLevel = false;
    bool isMain = false;
};
struct NLoadSceneStart : LoadMessage {};
struct NLoadSceneComplete : LoadMessage {};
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
/// `NPreloaderReady`. Levels are loaded by the LevelManager.
class LoadManager {
public:
    /// Answers `NLoadPersistentComplete`, at once when it was started before.
    static void LoadPersistentScenes();
    static bool isPersistentLoaded();
    static bool IsScenePersistent(const Scene& scene);

    // Another scene in place of the active one. All ordinary listeners of the bus go with that. `NLoadSceneComplete`
    // tells of the end.
    static void LoadMain();
    /// One that is open stays as it is. Without a name it is the default one, or none at all.
    static void LoadLevel(const std::string& sceneName, bool isUsingFallback);
    static void LoadStandaloneScene(const std::string& sceneName);

    static void UnloadActiveScene();
    static void UnloadActiveSceneWithNoPreloader();

    /// The one in which the program began, later the last one that took another's place.
    static const std::string& activeSceneName();
    static const std::string& prevSceneName();
    static bool isPersistentLoadUsingPreloader();
    /// A loading screen exists.
    static bool isPreloaderReady();
    static void SetPreloaderReady(bool ready);
};
