#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

/// Copies of one component's object that are shown and hidden rather than made and destroyed, for the rows of
/// lists. It grows as needed. What was returned last is handed out last.
template <class T>
class ObjectPool {
public:
    /// `size` is how many `Fill` keeps ready.
    ObjectPool(SceneObject& parent, T& original, int size)
        : _parent(&parent), _template(&original), _size(size)
    {
    }

    /// Makes them before they are needed.
    void Fill()
    {
        while (int(_deactives.size()) < _size)
            AddInstance();
    }

    T& Spawn() { return Take(0); }
    /// The one that was returned last.
    T& SpawnFromEnd() { return Take(_deactives.empty() ? 0 : _deactives.size() - 1); }

    /// One that isn't handed out is ignored.
    void Despawn(T& instance)
    {
        if (std::erase_if(_actives, [&](const Ref<T>& each) { return each == &instance; }) == 0)
            return;
        instance.object().SetActive(false);
        _deactives.push_back(&instance);
    }

    /// Takes all of them back.
    void Reset()
    {
        while (!_actives.empty())
            Despawn(*_actives.front());
    }

    /// Those handed out, the first one first.
    const std::vector<Ref<T>>& actives() const { return _actives; }

    /// Each new one, before it is first handed out.
    Event<T&> OnInstantiated;

private:
    void AddInstance()
    {
        T& instance = Clone(*_template, _parent);
        size_t number = _actives.size() + _deactives.size();
        instance.object().SetName(_template->name() + "_" + std::to_string(number));
        instance.object().SetActive(false);
        _deactives.push_back(&instance);
        OnInstantiated(instance);
    }

    T& Take(size_t index)
    {
        if (_deactives.empty())
            AddInstance();
        T* instance = _deactives[index];
        _deactives.erase(_deactives.begin() + ptrdiff_t(index));
        _actives.push_back(instance);
        instance->object().SetActive(true);
        return *instance;
    }

    Ref<SceneObject> _parent;
    Ref<T> _template;
    int _size;
    std::vector<Ref<T>> _actives;
    std::vector<Ref<T>> _deactives;
};
