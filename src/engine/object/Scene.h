#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

#include <string>
#include <vector>

/// One load of an authored scene, or one made by code. Two loads of the same file are two scenes.
class Scene final : public Object {
public:
    ~Scene() override;

    const std::string& name() const { return _name; }
    const std::string& path() const { return _path; } // empty when made by code
    bool isLoaded() const { return _isLoaded; }
    const std::vector<SceneObject*>& roots() const { return _roots; }

    /// All of a class or contract, in hierarchy order.
    template <class T>
    std::vector<T*> GetAll(bool inactiveToo = false) const
    {
        std::vector<T*> found;
        for (SceneObject* root : _roots)
            root->Collect(found, inactiveToo);
        return found;
    }

    /// Takes a root object, with all below it, from wherever it is.
    void Adopt(SceneObject& root);

private:
    friend class SceneObject;
    friend class Scenes;
    friend struct SceneLoad;

    Scene(std::string name, std::string path) : _name(std::move(name)), _path(std::move(path)) {}

    std::string _name;
    std::string _path;
    bool _isLoaded = false;
    std::vector<SceneObject*> _roots;
};

/// What a scene load reports when it has ended; `scene` is none when it failed.
struct SceneResult {
    Ref<Scene> scene;
    std::string problem;
};

/// How much of each frame goes into the scenes that are loading.
enum class LoadingPace {
    Gentle, // while somebody plays
    Normal,
    Fast // nobody sees anything move
};

/// The open scenes. A load runs over the next frames in this order: all objects are made, they are created and
/// enabled, `onActivated` tells of the scene so that its roots can be placed, every component starts, and the
/// load's own callback comes last.
class Scenes {
public:
    /// In the order in which they were opened. Kept objects stand in none of them.
    static const std::vector<Scene*>& open();
    static Scene& active(); // there always is one
    static void SetActive(Scene& scene);
    static Scene* Named(std::string_view name); // an open one

    /// The address of an authored scene that is named plainly or by its address; empty when there is none.
    static std::string AddressOf(const std::string& name);

    /// An empty scene at once.
    static Scene& Create(std::string name);

    /// By address or by plain name. Never answers within the call.
    static void Load(std::string address, Delegate<const SceneResult&> onLoaded = {});
    /// Destroys all its objects, within the next frame.
    static void Unload(Scene* scene, Delegate<> onUnloaded = {});
    /// Whether some load has not ended yet.
    static bool isLoading();
    static void SetLoadingPace(LoadingPace pace);

    /// The object with all below it survives the unloading of its scene.
    static void Keep(SceneObject& object);

    static Event<Scene&>& onActivated();

    /// All of a class or contract in the open scenes and among the kept objects.
    template <class T>
    static std::vector<T*> GetAll(bool inactiveToo = false)
    {
        std::vector<T*> found;
        for (Scene* scene : open())
            for (SceneObject* root : scene->roots())
                root->Collect(found, inactiveToo);
        for (SceneObject* root : kept().roots())
            root->Collect(found, inactiveToo);
        return found;
    }

    /// The first of them.
    template <class T>
    static T* Get(bool inactiveToo = false)
    {
        for (Scene* scene : open())
            for (SceneObject* root : scene->roots())
                if (T* found = root->GetInChildren<T>(inactiveToo))
                    return found;
        for (SceneObject* root : kept().roots())
            if (T* found = root->GetInChildren<T>(inactiveToo))
                return found;
        return nullptr;
    }

    /// The first object with that name, active ones only; "A/B" goes down from it.
    static SceneObject* FindObject(std::string_view path);

    // ---- The frame's part ----

    static void StepLoads();

    /// The program is ending: every component hears OnApplicationQuit, then all scenes go.
    static void Quit();
    static bool isQuitting();

private:
    static Scene& kept();
};
