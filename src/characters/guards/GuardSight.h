#pragma once

#include "ai/minds/MindContracts.h"
#include "ai/minds/OwnPart.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "movement/vision/FieldOfView.h"

/// Somebody, or something, of a certain kind comes into view. Without eyes of its own it looks through those of the
/// guard around it.
template <class T>
class ObjectInFovEvent : public Component, public IAIEvent, public IAIStateCallbackReceiver {
public:
    /// What was seen when it was last asked.
    T* triggeredComponent() const { return _triggeredComponent; }

    bool isTriggered() const override
    {
        _triggeredComponent = nullptr;
        if (const FieldOfView* eyes = fov())
            for (const Ref<SceneObject>& target : eyes->visibleTargets())
                if (T* component = target ? TryGetComponent(*target) : nullptr;
                    component && Filter(*component)) {
                    _triggeredComponent = component;
                    break;
                }
        return _triggeredComponent;
    }

    /// What was seen before counts no more.
    void OnEnterState() override
    {
        if (FieldOfView* eyes = fov())
            eyes->SearchForTargets();
    }
    void OnExitState() override {}

protected:
    virtual bool Filter(T&) const { return true; }
    virtual T* TryGetComponent(const SceneObject& target) const = 0;

    ParkGuardNewAI* guard() const { return OwnPart(*this, _guard); }
    FieldOfView* fov() const
    {
        if (!_fov && guard())
            _fov = guard()->fov();
        return _fov;
    }

    mutable Ref<FieldOfView> _fov;
    mutable Ref<ParkGuardNewAI> _guard;

private:
    mutable Ref<T> _triggeredComponent;
};

template <class T>
class ComponentInFovEvent : public ObjectInFovEvent<T> {
protected:
    T* TryGetComponent(const SceneObject& target) const override { return target.Get<T>(); }
};

template <class T>
class RegistryBehaviourInFovEvent : public ObjectInFovEvent<T> {
protected:
    T* TryGetComponent(const SceneObject& target) const override
    {
        return RegistryComponent<T>::FetchComponent(&target);
    }
};

/// He sees the hero, and may run after him there.
class PlayerInFovEvent : public RegistryBehaviourInFovEvent<PlayerCharacter> {
protected:
    bool Filter(PlayerCharacter& player) const override;

private:
    friend struct Description<PlayerInFovEvent>;
    bool _requirePlayerInLight = false;
};

/// He sees another guard.
class GuardInFovEvent : public ComponentInFovEvent<ParkGuardNewAI> {
protected:
    bool Filter(ParkGuardNewAI& seen) const override;

private:
    friend struct Description<GuardInFovEvent>;
    bool _onlyAllerted = false; // one who runs after the hero
};
