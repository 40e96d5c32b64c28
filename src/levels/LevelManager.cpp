#include "levels/LevelManager.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/CutsceneMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "core/utils/CameraUtils.h"
#include "engine/object/Describe.h"
#include "engine/run/Answer.h"
#include "engine/run/Log.h"
#include "levels/LevelScreens.h"
#include "levels/culling/CullingSystem.h"
#include "levels/doors/LevelSpawnPoint.h"
#include "levels/loading/ActiveLevelManagerChunked.h"
#include "levels/loading/ActiveLevelManagerSingle.h"
#include "ui/effects/FadeController.h"
#include "ui/panels/PreloaderRootPanel.h"

COMPONENT(LevelManager)
    .field("loadingSnapshot", &LevelManager::_loadingSnapshot)
    .field("saveIntervalMinutes", &LevelManager::_saveIntervalMinutes);

static constexpr float cloudReveal = 3; // real seconds for the loading screen's clouds before the work begins

static PerRun<bool> ready;

bool LevelManager::isReady()
{
    return *ready;
}

LevelManager::LevelManager() = default;
LevelManager::~LevelManager() = default;

void LevelManager::Initialise()
{
    SceneSingletonNoTemp::Initialise();
    Messenger::AddPersistentListener<CLevelSave, &LevelManager::OnSaveLevel>(this);
    Messenger::AddPersistentListener<CLevelUnload, &LevelManager::OnUnloadCurrentLevel>(this);
    Messenger::AddPersistentListener<NPlayerPositionChange, &LevelManager::OnPlayerPositionChange>(this);
    Messenger::AddPersistentListener<CLoadLevel, &LevelManager::OnLoadRequest>(this);
    Messenger::AddPersistentListener<QCurrentLevel, &LevelManager::OnCurrentLevelAsked>(this);
    _behaviourInitializer.AddListeners();
}

void LevelManager::OnDestroy()
{
    if (hasInstance() && instance() != this)
        return;
    *ready = false;
    StopInitializer();
}

void LevelManager::OnUpdate()
{
    if (isReady() && SaveManager::timeSinceLastSave() > _saveIntervalMinutes * 60)
        SaveManager::Save();
}

/// Whoever closes the window while playing finds everything as it was. What somebody was saying is over by that, as when
/// he leaves through the menu: it may keep the game from being saved.
void LevelManager::OnApplicationQuit()
{
    BlockingEventsManager::Clear();
    if (SaveManager::SaveForLeaving())
        return;
    LevelScreens::TellLossOnLeaving();
    SaveManager::SaveForLeaving(); // he may have made room meanwhile
}

// ---- Questions ----

LevelSettings* LevelManager::currentLevelSettings() const
{
    return _active ? &_active->levelSettings() : nullptr;
}

Scene* LevelManager::curentCenterScene() const
{
    return _active ? _active->curentCenterScene() : nullptr;
}

SceneObject* LevelManager::GetSpawnParentAt(Vector3 position)
{
    return hasInstance() && instance()->_active ? instance()->_active->GetSpawnParentAt(position) : nullptr;
}

SceneObject* LevelManager::GetRootAt(Vector3 position)
{
    return hasInstance() && instance()->_active ? instance()->_active->GetRootAt(position) : nullptr;
}

ISaveDataContainer* LevelManager::GetSaveDataContainer(const Scene* scene)
{
    return scene && hasInstance() && instance()->_active ? instance()->_active->GetSaveDataContainer(*scene)
                                                         : nullptr;
}

bool LevelManager::TryFindSpawnPosition(Vector3& position, Quaternion& rotation,
                                        const std::string& spawnPointName)
{
    QGetSpawnPoint query;
    if (spawnPointName.empty() || Messenger::Dispatch(query, spawnPointName) == 0)
        return false;
    position = query.result->transform().position();
    rotation = query.result->transform().rotation();
    return true;
}

bool LevelManager::TryFindChunkPlayerSpawnPosition(const Scene& scene, Vector3& position)
{
    for (const SceneObject* root : scene.roots())
        if (LevelSpawnPoint* first = root->GetInChildren<LevelSpawnPoint>()) {
            position = first->transform().position();
            return true;
        }
    return false;
}

void LevelManager::OnSaveLevel()
{
    if (_active)
        _active->SaveSaveablesData();
}

void LevelManager::OnLoadRequest(CLoadLevel& request)
{
    LoadLevel(request.level, request.start, request.isFromSave, request.cutscene);
}

void LevelManager::OnCurrentLevelAsked(QCurrentLevel& query)
{
    if (isReady())
        query.level = currentLevelSettings();
}

void LevelManager::OnPlayerPositionChange(NPlayerPositionChange& message)
{
    if (_active)
        _active->OnPlayerPositionChanged(message.position);
}

// ---- Loading a level ----

static std::unique_ptr<ActiveLevelHandler> CreateLevelHandler(LevelSettings& settings, LevelStart start)
{
    if (auto* chunked = dynamic_cast<ChunkedLevelSettings*>(&settings))
        return std::make_unique<ActiveLevelManagerChunked>(*chunked, std::move(start));
    if (auto* single = dynamic_cast<SingleLevelSettings*>(&settings))
        return std::make_unique<ActiveLevelManagerSingle>(*single, std::move(start));
    return nullptr;
}

void LevelManager::LoadLevel(LevelSettings* levelSettings, LevelStart start, bool loadingFromSaveState,
                             SceneObject* cutscene)
{
    if (!hasInstance())
        return;
    if (!levelSettings) {
        Log::Error("there is no level to load");
        return;
    }
    instance()->OnLoadLevel(*levelSettings, std::move(start), loadingFromSaveState, cutscene);
}

void LevelManager::OnLoadLevel(LevelSettings& levelSettings, LevelStart start, bool loadingFromSaveState,
                               SceneObject* cutscene)
{
    if (_isLoading || _isReturningToMain)
        return;
    std::function<void()> restoreSave = std::exchange(start.restoreSave, {});
    std::unique_ptr<ActiveLevelHandler> next = CreateLevelHandler(levelSettings, std::move(start));
    if (!next)
        return;
    *ready = false;
    _isLoading = true;
    _next = std::move(next);
    _restoreSave = std::move(restoreSave);
    _intro = cutscene;
    StopInitializer();
    Start(LoadBehindScreen(loadingFromSaveState));
}

/// Waits until the loading screen hides everything; not at all where there is none.
Routine LevelManager::CoverScreen()
{
    Ref<PreloaderRootPanel> screen = PreloaderRootPanel::current();
    if (!screen) {
        co_await NextFrame{};
        co_return;
    }
    screen->Show();
    co_await Until{[&] { return !screen || (screen->isShowing() && !screen->isAnimating()); }};
    co_await RealSeconds{cloudReveal};
}

void LevelManager::UncoverScreen()
{
    PreloaderRootPanel* screen = PreloaderRootPanel::current();
    if (screen && screen->isShowing())
        screen->Hide();
}

Routine LevelManager::LoadBehindScreen(bool loadingFromSaveState)
{
    co_await CoverScreen();
    LevelScreens::UnloadMainMenu();
    SetOptimizedForLoading(true);
    AudioUtils::StartSound(_loadingSnapshot);
    UnloadLevel(!loadingFromSaveState);
    if (_active)
        _active->WaitForUnloadComplete({this, &LevelManager::LoadNextLevel});
    else
        LoadNextLevel();
}

void LevelManager::LoadNextLevel()
{
    if (auto restore = std::exchange(_restoreSave, {}))
        restore();
    Messenger::Dispatch(NLoadingLevel{});
    std::unique_ptr<ActiveLevelHandler> old = std::exchange(_active, std::move(_next));
    _active->onLoadedAllLevelScenes.Add(this, &LevelManager::OnScenesLoaded);
    _active->LoadParentScene();
}

void LevelManager::OnScenesLoaded()
{
    Start(CompleteLoading());
}

/// Gives the engine a few quiet frames before the game goes on.
static Routine CleanupAfterLoading()
{
    for (int i = 0; i < 4; ++i)
        co_await NextFrame{};
}

Routine LevelManager::CompleteLoading()
{
    co_await CleanupAfterLoading();
    SetOptimizedForLoading(false);
    if (_intro)
        co_await PlayIntro();
    SaveManager::ClearSaveBlockers();
    _isLoading = false;
    _whileStarting.To(_behaviourInitializer.onAllBehavioursInitialized, this,
                      &LevelManager::OnBehavioursInitialized);
    _behaviourInitializer.StartChunkInitialisation();
    SaveManager::ResetTimeSinceLastSave();
    UncoverScreen();
}

/// The loading screen goes once the cutscene covers the level.
Routine LevelManager::PlayIntro()
{
    _isIntroOver = false;
    Messenger::AddListener<NCutsceneComplete, &LevelManager::OnIntroComplete>(this);
    bool isHeard = Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = std::exchange(_intro, nullptr)});
    co_await Until{[&] { return !isHeard || _isIntroOver || LevelScreens::isCutsceneShown(); }};
    UncoverScreen();
    co_await Until{[&] { return !isHeard || _isIntroOver; }};
    Messenger::RemoveListener<NCutsceneComplete, &LevelManager::OnIntroComplete>(this);
}

void LevelManager::OnBehavioursInitialized()
{
    _whileStarting.End();
    if (isReady())
        return;
    *ready = true;
    Start(BeginPlay());
}

Routine LevelManager::BeginPlay()
{
    co_await CleanupAfterLoading();
    if (!isReady()) // the player is leaving already
        co_return;
    AudioUtils::StopSound(_loadingSnapshot);
    UncoverScreen();
    Messenger::Dispatch(NLevelReady{});
}

// ---- Leaving a level ----

void LevelManager::StopInitializer()
{
    _whileStarting.End();
    _behaviourInitializer.StopRoutineIniter();
}

void LevelManager::UnloadLevel(bool isSaving)
{
    if (!_active)
        return;
    StopInitializer();
    Messenger::Dispatch(NLevelUnloading{.saving = isSaving});
    _active->UnloadLevel(isSaving);
    _behaviourInitializer.Clear();
    *ready = false;
}

void LevelManager::UnloadForSplashReturn()
{
    if (_isReturningToMain || _isLoading || LevelScreens::isMainMenuLoaded())
        return;
    SaveManager::ResetGameComplete();
    _isReturningToMain = true;
    *ready = false;
    LevelScreens::AllowHud();
    Start(ReturnBehindScreen());
}

Routine LevelManager::ReturnBehindScreen()
{
    co_await CoverScreen();
    SetOptimizedForLoading(true);
    FadeController::Reset();
    UnloadLevel(true);
    Messenger::Dispatch(NLoadingLevel{});
    _active.reset();
    Answer<> menuPrepared;
    LevelScreens::LoadMainMenu(menuPrepared);
    co_await menuPrepared;
    co_await CleanupAfterLoading();
    SetOptimizedForLoading(false);
    UncoverScreen();
    LevelScreens::ShowMainMenu();
    _isReturningToMain = false;
}

void LevelManager::UnloadForCredits()
{
    if (_isLoading || _isReturningToMain)
        return;
    _isLoading = true;
    LevelScreens::ClearForCredits();
    SetOptimizedForLoading(true);
    UnloadLevel(true);
    _active.reset();
    LevelScreens::LoadCredits({this, &LevelManager::OnCreditsLoaded});
}

/// The level's camera has gone with the level.
void LevelManager::OnCreditsLoaded()
{
    _isLoading = false;
    FadeController::Reset();
    SetOptimizedForLoading(false);
    if (!Scenes::Named("Main - Credits"))
        UnloadForSplashReturn(); // nobody is left in the dark
}

/// Nothing is drawn behind the loading screen.
void LevelManager::SetOptimizedForLoading(bool loading)
{
    Scenes::SetLoadingPace(loading ? LoadingPace::Fast : LoadingPace::Gentle);
    if (loading) {
        CullingSystem::CullEverythingAndDisableCulling();
        CameraUtils::SetCulling("LevelManager", LayerMask{0});
    } else {
        CullingSystem::ReenableCulling();
        CameraUtils::ResetCulling("LevelManager");
    }
}
