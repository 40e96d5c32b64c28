#include "engine/object/Scene.h"

#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/ComponentLists.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <memory>

static int ObjectsPerFrame(LoadingPace pace)
{
    return pace == LoadingPace::Fast ? 5000 : pace == LoadingPace::Normal ? 500 : 100;
}

void Scene::Adopt(SceneObject& root)
{
    root.Detach();
    root.Attach(nullptr, this);
    root.RefreshActive();
}

/// Each of them knows that all go before the first one does.
static void DestroyTogether(const std::vector<Scene*>& leaving)
{
    for (Scene* scene : leaving)
        for (SceneObject* root : scene->roots())
            Destroy(root);
    for (Scene* scene : leaving)
        while (!scene->roots().empty())
            DestroyNow(scene->roots().front());
}

Scene::~Scene()
{
    while (!_roots.empty())
        DestroyNow(_roots.back());
}

/// One load in progress.
struct SceneLoad {
    std::string address;
    Delegate<const SceneResult&> onLoaded;
    Ref<Scene> scene = nullptr;
    std::unique_ptr<ObjectBuilder> builder = nullptr;

    /// The reason, when it can't begin.
    std::string Begin();
    /// False while it needs more frames.
    bool Step();
};

struct SceneUnload {
    Ref<Scene> scene;
    Delegate<> onUnloaded;
};

struct OpenScenes {
    std::vector<std::unique_ptr<Scene>> owned;
    std::vector<Scene*> open;
    std::unique_ptr<Scene> kept;
    Ref<Scene> active;
    std::vector<std::unique_ptr<SceneLoad>> loads;
    std::vector<SceneUnload> unloads;
    Event<Scene&> onActivated;
    LoadingPace loadingPace = LoadingPace::Normal;
    bool isQuitting = false;

    ~OpenScenes()
    {
        while (!owned.empty()) {
            std::unique_ptr<Scene> last = std::move(owned.back());
            owned.pop_back();
            std::erase(open, last.get());
        }
    }
};

static PerRun<OpenScenes> scenes;

const std::vector<Scene*>& Scenes::open()
{
    return scenes->open;
}

Scene& Scenes::active()
{
    if (!scenes->active)
        scenes->active = scenes->open.empty() ? &Create("Untitled") : scenes->open.front();
    return *scenes->active;
}

void Scenes::SetActive(Scene& scene)
{
    scenes->active = &scene;
}

Scene* Scenes::Named(std::string_view name)
{
    for (Scene* scene : scenes->open)
        if (scene->name() == name)
            return scene;
    return nullptr;
}

Scene& Scenes::kept()
{
    if (!scenes->kept)
        scenes->kept.reset(new Scene("Kept", ""));
    return *scenes->kept;
}

Scene& Scenes::Create(std::string name)
{
    scenes->owned.emplace_back(new Scene(std::move(name), ""));
    Scene& scene = *scenes->owned.back();
    scene._isLoaded = true;
    scenes->open.push_back(&scene);
    return scene;
}

void Scenes::Load(std::string address, Delegate<const SceneResult&> onLoaded)
{
    scenes->loads.push_back(std::make_unique<SceneLoad>(std::move(address), std::move(onLoaded)));
}

void Scenes::Unload(Scene* scene, Delegate<> onUnloaded)
{
    scenes->unloads.push_back({scene, std::move(onUnloaded)});
}

bool Scenes::isLoading()
{
    return !scenes->loads.empty();
}

void Scenes::SetLoadingPace(LoadingPace pace)
{
    scenes->loadingPace = pace;
}

void Scenes::Keep(SceneObject& object)
{
    kept().Adopt(object.root());
}

Event<Scene&>& Scenes::onActivated()
{
    return scenes->onActivated;
}

SceneObject* Scenes::FindObject(std::string_view path)
{
    std::string_view first = path.substr(0, path.find('/'));
    auto find = [&](auto&& self, const std::vector<SceneObject*>& objects) -> SceneObject* {
        for (SceneObject* each : objects) {
            if (!each->activeInHierarchy())
                continue;
            if (each->name() == first) {
                SceneObject* found =
                    first.size() == path.size() ? each : each->Find(path.substr(first.size() + 1));
                if (found)
                    return found;
            }
            if (SceneObject* found = self(self, each->children()))
                return found;
        }
        return nullptr;
    };
    for (Scene* scene : open())
        if (SceneObject* found = find(find, scene->roots()))
            return found;
    return find(find, kept().roots());
}

// ---- Loading ----

/// The file of a scene that is named by its address or plainly.
static std::string SceneFile(const std::string& address)
{
    if (std::string file = Assets::File(address).generic_string(); file.ends_with(".scene.json"))
        return file;
    for (const std::string& file : Assets::WithEnding("/" + address + ".scene.json"))
        return (Files::content() / file).generic_string();
    return {};
}

static std::string BelowContent(const std::string& file)
{
    return std::filesystem::relative(file, Files::content()).generic_string();
}

std::string Scenes::AddressOf(const std::string& name)
{
    std::string file = SceneFile(name);
    return file.empty() ? file : Assets::AddressOf(BelowContent(file));
}

std::string SceneLoad::Begin()
{
    std::string file = SceneFile(address);
    if (file.empty())
        return "there is no scene \"" + address + "\"";
    std::string problem;
    Json authored = Json::Parse(Files::Read(file).value_or(""), &problem);
    if (!problem.empty())
        return file + ": " + problem;
    if (!authored["objects"].isArray())
        return file + ": needs a list \"objects\"";

    std::string below = BelowContent(file);
    std::string path = Assets::AddressOf(below);
    scenes->owned.emplace_back(new Scene(Files::Path(path).filename().string(), path));
    scene = scenes->owned.back().get();
    builder = std::make_unique<ObjectBuilder>(below);
    for (const Json& object : authored["objects"].items())
        scene->Adopt(builder->Add(object));
    return {};
}

bool SceneLoad::Step()
{
    if (!scene) // unloaded before it was ready
        return true;
    if (builder->Step(ObjectsPerFrame(scenes->loadingPace)))
        return false;
    scenes->open.push_back(scene);
    for (SceneObject* root : std::vector<SceneObject*>(scene->roots()))
        root->Awaken();
    scenes->onActivated(*scene);
    ComponentLists::Start(scene);
    scene->_isLoaded = true;
    return true;
}

void Scenes::StepLoads()
{
    for (SceneUnload& unload : std::exchange(scenes->unloads, {})) {
        auto owned = std::find_if(scenes->owned.begin(), scenes->owned.end(),
                                  [&](const auto& each) { return each.get() == unload.scene; });
        if (owned != scenes->owned.end()) {
            std::unique_ptr<Scene> leaving = std::move(*owned);
            scenes->owned.erase(owned);
            DestroyTogether({leaving.get()});
            std::erase(scenes->open, leaving.get());
        }
        unload.onUnloaded();
    }

    std::vector<std::unique_ptr<SceneLoad>> unfinished;
    for (std::unique_ptr<SceneLoad>& load : std::exchange(scenes->loads, {})) {
        SceneResult result;
        if (!load->builder)
            result.problem = load->Begin();
        if (!result.problem.empty()) {
            Log::Content("scenes", result.problem);
        } else if (!load->Step()) {
            unfinished.push_back(std::move(load));
            continue;
        }
        result.scene = load->scene;
        load->onLoaded(result);
    }
    // Callbacks may have asked for more, which come after the unfinished ones.
    for (std::unique_ptr<SceneLoad>& load : scenes->loads)
        unfinished.push_back(std::move(load));
    scenes->loads = std::move(unfinished);
}

void Scenes::Quit()
{
    scenes->isQuitting = true;
    ComponentLists::ApplicationQuit();
    std::vector<Scene*> leaving = open();
    leaving.push_back(&kept());
    DestroyTogether(leaving);
}

bool Scenes::isQuitting()
{
    return scenes->isQuitting;
}
