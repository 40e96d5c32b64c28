#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "movement/vision/FieldOfViewArea.h"

/// Eyes: looks for colliders in its cone from time to time, and knows whom it saw last.
class FieldOfView : public FieldOfViewArea {
public:
    /// It looks by itself; else only when told to.
    bool isSearchActive = true;

    /// The objects seen in the last search, in the order found; some may have gone since.
    const std::vector<Ref<SceneObject>>& visibleTargets() const { return _visibleTargets; }
    bool canSeeTarget() const { return !_visibleTargets.empty(); }
    LayerMask targetMask() const { return _targetMask; }

    void SearchForTargets();

    /// The components of a class or contract on what is seen, one for each target.
    template <class T>
    std::vector<T*> GetVisible() const
    {
        return Collect<T>([](SceneObject& target) { return target.Get<T>(); });
    }
    /// The same by the class's registry.
    template <class T>
    std::vector<T*> GetVisibleRegistry() const
    {
        return Collect<T>([](SceneObject& target) { return RegistryComponent<T>::FetchComponent(&target); });
    }

    /// The first that fits; none when there is none.
    template <class T, class Filter>
    T* TryGetVisible(Filter filter) const
    {
        return FirstOf(GetVisible<T>(), filter);
    }
    template <class T, class Filter>
    T* TryGetVisibleRegistry(Filter filter) const
    {
        return FirstOf(GetVisibleRegistry<T>(), filter);
    }

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<FieldOfView>;

    template <class T, class Find>
    std::vector<T*> Collect(Find find) const
    {
        std::vector<T*> found;
        for (const Ref<SceneObject>& target : _visibleTargets)
            if (T* component = target ? find(*target) : nullptr)
                found.push_back(component);
        return found;
    }
    template <class T, class Filter>
    static T* FirstOf(const std::vector<T*>& all, Filter filter)
    {
        auto found = std::find_if(all.begin(), all.end(), [&](T* each) { return filter(*each); });
        return found == all.end() ? nullptr : *found;
    }

    bool IsInSight(const SceneObject& target) const;

    float _updateFrequency = 0.2f; // seconds between two searches
    LayerMask _targetMask;
    bool _isCheckingClearView = true;
    float _searchOffsetY = 1; // how high its eyes are

    float _timer = 0;
    std::vector<Ref<SceneObject>> _visibleTargets;
};
