#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

#include <climits>
#include <memory>
#include <string>

/// What a pool tells its instances; for those that are no components above all.
class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void OnPoolEnable() = 0;
    virtual void OnPoolDisable() = 0;
    virtual void OnPoolDestroy() = 0;
};

/// Things that are handed out and taken back rather than made and destroyed: copies of one component's object, which it
/// shows and hides, such as the rows of lists; or plain objects of one class. What was ready first is handed out first.
template <class T>
class ObjectPool {
public:
    /// Of plain objects. `size` is how many `Fill` keeps ready, and all that there are unless it grows.
    explicit ObjectPool(int size, bool grow = false) : _size(size), _isGrowing(grow) { Reserve(); }
    /// Of copies of a component.
    ObjectPool(SceneObject& parent, T& original, int size, bool grow = true)
        : _parent(&parent), _template(&original), _size(size), _isGrowing(grow)
    {
        Reserve();
    }

    void SetAutoShowHideSceneObjects(bool isShowHide) { _isAutoShowHideObject = isShowHide; }
    void SetParent(SceneObject* parent) { _parent = parent; }
    void SetTemplate(T* original) { _template = original; }

    /// Makes them before they are needed.
    void Fill()
    {
        while (int(_deactives.size()) < _size && AddInstance())
            ;
    }

    /// False, and none, when all are handed out and it doesn't grow.
    bool Spawn(T*& instance) { return Take(false, instance); }
    /// The one that was returned last.
    bool SpawnFromEnd(T*& instance) { return Take(true, instance); }
    /// For a pool that grows: there always is one.
    T& Spawn()
    {
        T* instance;
        Take(false, instance);
        return *instance;
    }

    /// One that isn't handed out is ignored.
    void Despawn(T& instance)
    {
        auto found = std::find(_actives.begin(), _actives.end(), &instance);
        if (found == _actives.end())
            return;
        _actives.erase(found);
        OnWillDespawn(instance);
        if constexpr (std::is_base_of_v<Component, T>) {
            if (_isAutoShowHideObject)
                instance.object().SetActive(false);
            BringHome(instance);
        } else if (auto* poolable = dynamic_cast<IPoolable*>(&instance)) {
            poolable->OnPoolDisable();
        }
        OnDespawned(instance);
        _deactives.push_back(&instance);
    }

    /// Takes all of them back.
    void Reset()
    {
        while (DropLost(_actives), !_actives.empty())
            Despawn(*_actives.front());
    }

    /// With all instances. The pool is of no use afterwards.
    void Destroy()
    {
        for (T* each : allItems()) {
            if constexpr (std::is_base_of_v<Component, T>)
                ::Destroy(&each->object());
            else if (auto* poolable = dynamic_cast<IPoolable*>(each))
                poolable->OnPoolDestroy();
        }
        _actives.clear();
        _deactives.clear();
        _plain.clear();
        _parent = nullptr;
        _template = nullptr;
        _size = 0;
        _isGrowing = false;
    }

    int capacity() const { return _isGrowing ? INT_MAX : _size; }
    int numItems() const { return int(_actives.size() + _deactives.size()); }
    /// Those handed out, then the others.
    std::vector<T*> allItems() const
    {
        std::vector<T*> all;
        for (const auto* list : {&_actives, &_deactives})
            for (const Ref<T>& each : *list)
                if (each)
                    all.push_back(each);
        return all;
    }
    /// Those handed out, the first one first.
    const std::vector<Ref<T>>& actives() const { return _actives; }
    T* original() const { return _template; }

    std::string ToString() const
    {
        auto tell = [](const std::vector<Ref<T>>& list) {
            return std::to_string(list.size()) + "/" + std::to_string(list.capacity());
        };
        return "ObjectPool<" + Type::PlainName(typeid(T)) + "> Actives: " + tell(_actives) +
               " Deactives: " + tell(_deactives) + " Grow: " + (_isGrowing ? "true" : "false");
    }

    Event<T&> OnInstantiated; // before it is first handed out
    Event<T&> OnSpawned;
    Event<T&> OnWillDespawn;
    Event<T&> OnDespawned;

private:
    void Reserve()
    {
        _actives.reserve(size_t(_size));
        _deactives.reserve(size_t(_size));
    }

    /// Somebody else may have destroyed them, with their parent for one.
    static void DropLost(std::vector<Ref<T>>& list)
    {
        std::erase_if(list, [](const Ref<T>& each) { return !each; });
    }

    bool AddInstance()
    {
        T* instance = nullptr;
        if constexpr (std::is_base_of_v<Component, T>) {
            if (!_parent || !_template)
                return false;
            instance = &Clone(*_template, _parent);
            instance->object().SetName(_template->name() + "_" + std::to_string(numItems()));
            instance->object().SetActive(false);
        } else {
            instance = new T;
            _plain.emplace_back(instance);
        }
        _deactives.push_back(instance);
        if (auto* poolable = dynamic_cast<IPoolable*>(instance))
            poolable->OnPoolDisable();
        OnInstantiated(*instance);
        return true;
    }

    bool Take(bool fromEnd, T*& instance)
    {
        instance = nullptr;
        DropLost(_deactives);
        if (_deactives.empty() && !(_isGrowing && AddInstance()))
            return false;
        auto taken = fromEnd ? _deactives.end() - 1 : _deactives.begin();
        instance = *taken;
        _deactives.erase(taken);
        _actives.push_back(instance);
        if constexpr (std::is_base_of_v<Component, T>) {
            BringHome(*instance);
            if (_isAutoShowHideObject)
                instance->object().SetActive(true);
        } else if (auto* poolable = dynamic_cast<IPoolable*>(instance)) {
            poolable->OnPoolEnable();
        }
        OnSpawned(*instance);
        return true;
    }

    void BringHome(T& instance)
    {
        if (_parent && instance.object().parent() != _parent)
            instance.object().SetParent(_parent);
    }

    Ref<SceneObject> _parent;
    Ref<T> _template;
    int _size;
    bool _isGrowing;
    bool _isAutoShowHideObject = true;
    std::vector<Ref<T>> _actives;
    std::vector<Ref<T>> _deactives;
    std::vector<std::unique_ptr<Object>> _plain; // those that no scene owns
};
