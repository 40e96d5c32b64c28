#pragma once

#include "core/levels/LevelStart.h"
#include "core/lifetime/SceneSingleton.h"
#include "engine/event/Listening.h"
#include "levels/loading/BehaviourInitializer.h"

#include <memory>

class ActiveLevelHandler;
class ISaveDataContainer;
class LevelSettings;
class SoundEventEmitter;
struct NPlayerPositionChange;

/// Loads a level behind the loading screen and unloads the one before, starts its behaviours, and opens the
/// gate `isReady` when the game may play. Saves by itself every few minutes.
class LevelManager : public SceneSingletonNoTemp<LevelManager> {
public:
    LevelManager();
    ~LevelManager() override;

    /// Whether the level is loaded and started: everything that plays looks at it.
    static bool isReady();

    /// Ignored while another load, or the return to the menu, is under way. `cutscene` is the template of an
    /// intro.
    static void LoadLevel(LevelSettings* levelSettings, LevelStart start, bool loadingFromSaveState,
                          SceneObject* cutscene = nullptr);

    // Questions to the present level; none where there is none.
    static SceneObject* GetSpawnParentAt(Vector3 position);
    static SceneObject* GetRootAt(Vector3 position);
    static ISaveDataContainer* GetSaveDataContainer(const Scene* scene);

    /// False when there is no spawn point of that name.
    static bool TryFindSpawnPosition(Vector3& position, Quaternion& rotation,
                                     const std::string& spawnPointName);
    /// The first active spawn point of a scene.
    static bool TryFindChunkPlayerSpawnPosition(const Scene& scene, Vector3& position);

    LevelSettings* currentLevelSettings() const;
    Scene* curentCenterScene() const;

    /// Back to the main menu; the level's state goes into the save tree.
    void UnloadForSplashReturn();
    /// Leaves the level, with its state in the save tree, for the credits; from there it is on to the main menu.
    void UnloadForCredits();
    void UnloadLevel(bool isSaving);

    void Initialise() override;
    void OnUpdate() override;
    void OnApplicationQuit() override;
    void OnDestroy() override;

private:
    friend struct Description<LevelManager>;

    void OnLoadLevel(LevelSettings& levelSettings, LevelStart start, bool loadingFromSaveState,
                     SceneObject* cutscene);
    Routine CoverScreen();
    void UncoverScreen();
    Routine LoadBehindScreen(bool loadingFromSaveState);
    void LoadNextLevel();
    void OnScenesLoaded();
    Routine CompleteLoading();
    Routine PlayIntro();
    void OnIntroComplete() { _isIntroOver = true; }
    void OnBehavioursInitialized();
    void StopInitializer();
    Routine BeginPlay();
    Routine ReturnBehindScreen();
    void OnCreditsLoaded();
    void SetOptimizedForLoading(bool loading);

    void OnSaveLevel();
    void OnUnloadCurrentLevel() { UnloadLevel(true); }
    void OnLoadRequest(CLoadLevel& request);
    void OnCurrentLevelAsked(QCurrentLevel& query);
    void OnPlayerPositionChange(NPlayerPositionChange& message);

    Ref<SoundEventEmitter> _loadingSnapshot;
    float _saveIntervalMinutes = 5;

    OrvanelBehaviourInitializer _behaviourInitializer;
    Listening _whileStarting;
    std::unique_ptr<ActiveLevelHandler> _active;
    std::unique_ptr<ActiveLevelHandler> _next;
    std::function<void()> _restoreSave; // before the next level begins
    Ref<SceneObject> _intro;            // the template of a cutscene that comes before the next level
    bool _isIntroOver = false;
    bool _isLoading = false; // until the level's behaviours start
    bool _isReturningToMain = false;
};
