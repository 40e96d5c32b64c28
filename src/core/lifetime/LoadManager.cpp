#include "core/lifetime/LoadManager.h"

#include "core/lifetime/DescribeSceneReference.h"
#include "engine/assets/Assets.h"
#include "engine/event/Listening.h"
#include "engine/object/Scene.h"
#include "engine/run/Answer.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>

using namespace LoadMessages;

ASSET(LoadSettings)
    .field("isPersistentLoadUsingPreloader", &LoadSettings::_isPersistentLoadUsingPreloader)
    .field("persistentScenes", &LoadSettings::_persistentScenes);

// Seconds in which a frame is drawn before the work holds it up.
static constexpr float pauseAtFirst = 0.15f, pauseBeforeScene = 0.1f;

/// Runs the loads, on an object that stays.
class SceneLoader : public Component {
public:
    Routine LoadPersistent();
    Routine UnloadActive();

    void OnUnloadPreloaderReady();

    Ref<LoadSettings> settings;
    std::string activeSceneName;
    bool isPersistentStarted = false;

private:
    Routine Load(std::string sceneName);
    void OnPreloaderReady() { _isCovered = true; }

    bool _isCovered = false;
};

struct LoaderState {
    Ref<SceneLoader> loader;
    bool isPreloaderReady = false;
};

static PerRun<LoaderState> state;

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
    auto isStaying = [&](const Scene& scene) {
        const std::vector<SceneReferenceField>& staying = loader.settings->persistentScenes();
        return std::any_of(staying.begin(), staying.end(),
                           [&](const auto& each) { return each.sceneName == scene.name(); });
    };
    for (const Scene* scene : Scenes::open())
        if (!scene->path().empty() && !isStaying(*scene)) {
            loader.activeSceneName = scene->name();
            break;
        }
    return loader;
}

void LoadManager::LoadPersistentScenes()
{
    SceneLoader& loader = Loader();
    if (!loader.settings)
        return;
    if (std::exchange(loader.isPersistentStarted, true))
        Messenger::Dispatch(NLoadPersistentComplete{});
    else
        loader.Start(loader.LoadPersistent());
}

Routine SceneLoader::LoadPersistent()
{
    co_await Seconds{pauseAtFirst};
    bool isCovering = settings->isPersistentLoadUsingPreloader();
    for (const SceneReferenceField& scene : settings->persistentScenes()) {
        if (isCovering && state->isPreloaderReady) {
            _isCovered = false;
            Listening whileUncovered;
            whileUncovered.ToPersistent<NPreloaderReady, &SceneLoader::OnPreloaderReady>(this);
            Messenger::Dispatch(NLoadSceneStart{.sceneName = scene});
            co_await Until{[this] { return _isCovered; }};
        }
        co_await Load(scene.sceneName);
    }
    Messenger::Dispatch(NLoadPersistentComplete{});
}

Routine SceneLoader::Load(std::string sceneName)
{
    co_await Seconds{pauseBeforeScene};
    if (!Scenes::Named(sceneName)) {
        Answer<SceneResult> loaded;
        Scenes::Load(sceneName, loaded);
        const SceneResult& result = co_await loaded;
        if (!result.scene) {
            Log::Error("the scene \"" + sceneName + "\" is missing from now on: " + result.problem);
            co_return;
        }
    }
    Messenger::Dispatch(NLoadSceneComplete{.sceneName = sceneName});
}

void LoadManager::UnloadActiveScene()
{
    if (activeSceneName().empty())
        return;
    Messenger::AddPersistentListener<NPreloaderReady, &SceneLoader::OnUnloadPreloaderReady>(&Loader());
    Messenger::Dispatch(NUnloadActiveSceneStart{});
}

void SceneLoader::OnUnloadPreloaderReady()
{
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
    co_await Seconds{pauseBeforeScene};
    Answer<> unloaded;
    Scenes::Unload(Scenes::Named(activeSceneName), unloaded);
    co_await unloaded;
    Messenger::Dispatch(NUnloadActiveSceneComplete{.sceneName = activeSceneName});
}

const std::string& LoadManager::activeSceneName()
{
    return Loader().activeSceneName;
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
    Loader();
    state->isPreloaderReady = ready;
}
