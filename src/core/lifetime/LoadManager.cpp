/*
 * Turns the static calls of LoadManager into routines on one SceneLoader, which is made at first
 * use on an object that outlives the scenes. Persistent scenes load one after another; a switch
 * unloads the active scene while the next one loads, and further switches wait their turn. With a
 * loading screen ready, a switch first announces itself and waits for the screen's answer, as
 * persistent loads do if the settings ask for it. A scene that fails to load is logged and gets no
 * NLoadSceneComplete.
 */
#include "core/lifetime/LoadManager.h"

#include "core/lifetime/DescribeSceneReference.h"
#include "engine/assets/Assets.h"
#include "engine/event/Listening.h"
#include "engine/object/Scene.h"
#include "engine/run/Answer.h"
#include "engine/run/Kept.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>

using namespace LoadMessages;

ASSET(LoadSettings)
    .field("mainScene", &LoadSettings::_mainScene)
    .field("defaultLevelScene", &LoadSettings::_defaultLevelScene)
    .field("isPersistentLoadUsingPreloader", &LoadSettings::_isPersistentLoadUsingPreloader)
    .field("persistentScenes", &LoadSettings::_persistentScenes);

// Seconds in which a frame is drawn before the work holds it up, and after it.
static constexpr float pauseAtFirst = 0.15f, pauseBeforeScene = 0.1f, pauseAfterSwitch = 0.05f;

/// Runs the loads, on an object that stays.
class SceneLoader : public Component {
public:
    Routine LoadPersistent();
    Routine UnloadActive();
    Routine Switch(Kept<LoadMessage> next);

    void OnUnloadPreloaderReady();

    Ref<LoadSettings> settings;
    std::string activeSceneName, prevSceneName;
    std::string nextSceneName; // while one takes the place of another
    bool isPersistentStarted = false;
    bool isPersistentLoaded = false;

private:
    Routine Cover(Kept<LoadMessage> next);
    Routine Load(std::string sceneName);
    Routine Unload(std::string sceneName);
    void OnPreloaderReady() { _isCovered = true; }

    bool _isCovered = false;
};

struct LoaderState {
    Ref<SceneLoader> loader;
    bool isPreloaderReady = false;
};

static PerRun<LoaderState> state;

static bool IsPersistent(const LoadSettings* settings, const Scene& scene)
{
    return settings && std::any_of(settings->persistentScenes().begin(), settings->persistentScenes().end(),
                                   [&](const auto& each) { return each.scenePath == scene.path(); });
}

static SceneLoader& Loader()
{
    if (state->loader)
        return *state->loader;
    state->isPreloaderReady = false;
    SceneObject& holder = SceneObject::Create("Load Manager");
    Scenes::Keep(holder);
    SceneLoader& loader = holder.Add<SceneLoader>();
    state->loader = &loader;
    loader.settings = Assets::LoadResource<LoadSettings>("Data/Load Settings");
    if (!loader.settings)
        return loader;
    // The first open scene that has a path and isn't persistent counts as the one in which the
    // program began. Without settings the two kinds can't be told apart, so the name stays empty.
    for (const Scene* scene : Scenes::open())
        if (!scene->path().empty() && !IsPersistent(loader.settings, *scene)) {
            loader.activeSceneName = scene->name();
            break;
        }
    return loader;
}

// ---- The scenes that stay ----

void LoadManager::LoadPersistentScenes()
{
    SceneLoader& loader = Loader();
    if (!loader.settings)
        return;
    // A second request is answered at once, even while the first is still loading;
    // isPersistentLoaded() tells the difference.
    if (std::exchange(loader.isPersistentStarted, true))
        Messenger::Dispatch(NLoadPersistentComplete{});
    else
        loader.Start(loader.LoadPersistent());
}

Routine SceneLoader::LoadPersistent()
{
    co_await Seconds{pauseAtFirst};
    for (const SceneReferenceField& scene : settings->persistentScenes()) {
        LoadMessage next{.sceneName = scene};
        // Read anew for each scene, so a loading screen that reports itself during the first load
        // covers the second.
        if (settings->isPersistentLoadUsingPreloader() && state->isPreloaderReady)
            co_await Cover(next);
        co_await Load(scene.sceneName);
        if (Scenes::Named(scene.sceneName))
            Messenger::Dispatch(NLoadSceneComplete{next});
    }
    isPersistentLoaded = true;
    Messenger::Dispatch(NLoadPersistentComplete{});
}

/// Until the loading screen hides everything.
Routine SceneLoader::Cover(Kept<LoadMessage> next)
{
    // An earlier cover has left this true, which would end the wait below at once.
    _isCovered = false;
    Listening whileUncovered;
    // Listening comes before the announcement, since the screen may answer from within the
    // dispatch. That answer would otherwise be missed and the wait never end.
    whileUncovered.ToPersistent<NPreloaderReady, &SceneLoader::OnPreloaderReady>(this);
    Messenger::Dispatch(NLoadSceneStart{*next});
    co_await Until{[this] { return _isCovered; }};
}

Routine SceneLoader::Load(std::string sceneName)
{
    co_await Seconds{pauseBeforeScene};
    // A scene that is open already isn't loaded twice. Switch relies on this when it is asked for
    // the active scene.
    if (Scenes::Named(sceneName))
        co_return;
    Answer<SceneResult> loaded;
    Scenes::Load(sceneName, loaded);
    const SceneResult& result = co_await loaded;
    if (!result.scene)
        Log::Error("the scene \"" + sceneName + "\" is missing from now on: " + result.problem);
}

Routine SceneLoader::Unload(std::string sceneName)
{
    co_await Seconds{pauseBeforeScene};
    Answer<> unloaded;
    Scenes::Unload(Scenes::Named(sceneName), unloaded);
    co_await unloaded;
}

bool LoadManager::isPersistentLoaded()
{
    return Loader().isPersistentLoaded;
}

bool LoadManager::IsScenePersistent(const Scene& scene)
{
    return IsPersistent(Loader().settings, scene);
}

// ---- The active one ----

void LoadManager::UnloadActiveScene()
{
    if (activeSceneName().empty())
        return;
    Messenger::AddPersistentListener<NPreloaderReady, &SceneLoader::OnUnloadPreloaderReady>(&Loader());
    Messenger::Dispatch(NUnloadActiveSceneStart{});
}

void SceneLoader::OnUnloadPreloaderReady()
{
    // Serves once: left in place, the screen's answer to a later Cover would unload the active
    // scene as well.
    Messenger::RemoveListener<NPreloaderReady, &SceneLoader::OnUnloadPreloaderReady>(this);
    Start(UnloadActive());
}

void LoadManager::UnloadActiveSceneWithNoPreloader()
{
    if (activeSceneName().empty())
        return;
    Loader().Start(Loader().UnloadActive());
    Messenger::Dispatch(NUnloadActiveSceneStartNoPreloader{});
}

Routine SceneLoader::UnloadActive()
{
    std::string sceneName = activeSceneName; // it may soon be another
    co_await Unload(sceneName);
    Messenger::Dispatch(NUnloadActiveSceneComplete{.sceneName = sceneName});
}

static void SwitchTo(LoadMessage next)
{
    if (!next.sceneName.empty())
        Loader().Start(Loader().Switch(next));
}

void LoadManager::LoadMain()
{
    if (const LoadSettings* settings = Loader().settings)
        SwitchTo({.sceneName = settings->mainScene(), .isMain = true});
}

void LoadManager::LoadLevel(const std::string& sceneName, bool isUsingFallback)
{
    const LoadSettings* settings = Loader().settings;
    // An empty name becomes the default level only with the fallback and with settings; otherwise
    // it stays empty and no switch follows.
    bool isDefault = sceneName.empty() && isUsingFallback && settings;
    const std::string& name = isDefault ? settings->defaultLevelScene() : sceneName;
    // A level that is open or on its way is left alone, as a switch would also cost the bus its
    // ordinary listeners.
    if (name != Loader().nextSceneName && !Scenes::Named(name))
        SwitchTo({.sceneName = name, .isLevel = true});
}

void LoadManager::LoadStandaloneScene(const std::string& sceneName)
{
    SwitchTo({.sceneName = sceneName});
}

/// The old scene goes while the new one comes.
Routine SceneLoader::Switch(Kept<LoadMessage> next)
{
    // Checked before anything is touched: an unknown name leaves the active scene and all
    // listeners in place.
    if (Scenes::AddressOf(next->sceneName).empty()) {
        Log::Error("there is no scene \"" + next->sceneName + "\" to go to");
        co_return;
    }
    // A name in nextSceneName marks a switch in progress. Nothing is awaited between finding it
    // empty and filling it, so of several waiting switches one goes on and the others keep
    // waiting.
    while (!nextSceneName.empty())
        co_await NextFrame{};
    nextSceneName = next->sceneName;
    Messenger::ResetAllListeners();

    // Read once, because it decides two things that must agree: whether to wait for the screen,
    // and whether the unloading is told. Behind the screen plain Unload sends nothing; in the open
    // both its start and its end are announced.
    bool isCovered = state->isPreloaderReady;
    if (isCovered)
        co_await Cover(*next);
    RoutineHandle unloading;
    if (!activeSceneName.empty() && activeSceneName != nextSceneName) {
        unloading = Start(isCovered ? Unload(activeSceneName) : UnloadActive());
        if (!isCovered)
            Messenger::Dispatch(NUnloadActiveSceneStartNoPreloader{});
    }
    co_await Load(nextSceneName);
    Ref<Scene> scene = Scenes::Named(nextSceneName);
    // Going from Hills to Cave leaves Hills as the previous name and Cave as the active one. After
    // a failed load neither name changes.
    if (scene) {
        prevSceneName = std::exchange(activeSceneName, nextSceneName);
        Scenes::SetActive(*scene);
    }
    // The old scene must be gone too before the name is cleared, as that lets the next switch
    // begin.
    co_await unloading;
    co_await Seconds{pauseAfterSwitch};
    nextSceneName.clear();
    if (scene)
        Messenger::Dispatch(NLoadSceneComplete{*next});
}

const std::string& LoadManager::activeSceneName()
{
    return Loader().activeSceneName;
}

const std::string& LoadManager::prevSceneName()
{
    return Loader().prevSceneName;
}

bool LoadManager::isPersistentLoadUsingPreloader()
{
    return Loader().settings && Loader().settings->isPersistentLoadUsingPreloader();
}

bool LoadManager::isPreloaderReady()
{
    return state->isPreloaderReady;
}

void LoadManager::SetPreloaderReady(bool ready)
{
    // Makes the loader first, because making it resets the flag and would undo a value set before.
    Loader();
    state->isPreloaderReady = ready;
}
