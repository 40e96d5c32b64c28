#pragma once

#include "engine/event/Event.h"

#include <functional>

class SceneObject;
class Transform;

// What designers connect in a level: conditions, completions and effects. A contract may be reached by two roads in
// one class, so their bases are virtual.

/// A condition that holds or not.
class IInteractionRequirement {
public:
    virtual ~IInteractionRequirement() = default;
    virtual bool isSatisfied() const = 0;
};

/// Tells that it may have changed; who hears it reads again what it needs.
class IChangeNotifier {
public:
    virtual ~IChangeNotifier() = default;
    virtual Event<>& onChanged() = 0;
};

/// A number that can be followed.
class INotifyingFloatProvider : public virtual IChangeNotifier {
public:
    virtual float floatValue() const = 0;
};

class INotifyingInteractionRequirement : public virtual IInteractionRequirement,
                                         public virtual IChangeNotifier {};

/// Something that can be completed. Completing sets the state, then raises `OnComplete`, then `OnCompleteChanged`;
/// a reset or a load raises the second only. It also serves as a requirement.
class ICompleteStateProvider : public virtual INotifyingInteractionRequirement {
public:
    virtual Event<>& OnComplete() = 0;
    virtual Event<>& OnCompleteChanged() = 0;
    virtual bool isComplete() const = 0;

    bool isSatisfied() const override { return isComplete(); }
    Event<>& onChanged() override { return OnCompleteChanged(); }
};

/// Where a tune comes from.
class ITuneEmitter {
public:
    virtual ~ITuneEmitter() = default;
    virtual bool isPlayingTune() const = 0;
    /// What flying creatures gather around while the tune plays.
    virtual Transform* flyingAttractionPoint() = 0;
    virtual SceneObject& sceneObject() = 0;
};

class ICompletable : public virtual ICompleteStateProvider {
public:
    /// Whether it responds to play at all.
    virtual void SetReacting(bool reacting) = 0;
    /// Without callbacks the state is set silently. `source` may be none.
    virtual void SetComplete(bool runCallbacks, ITuneEmitter* source) = 0;
};

class IResetableCompletable : public virtual ICompletable {
public:
    virtual void ResetCompleteness() = 0;
};

/// For those that may be missing.
inline void SetReacting(ICompletable* completable, bool reacting)
{
    if (completable)
        completable->SetReacting(reacting);
}

class IActiveStateProvider {
public:
    virtual ~IActiveStateProvider() = default;
    virtual Event<>& OnActiveChanged() = 0;
    virtual bool isActive() const = 0;
};

/// The share of a goal that is reached, 0 to 1.
class IProgressProvider {
public:
    virtual ~IProgressProvider() = default;
    virtual float progress() const = 0;
    /// Tells the new share and its signed change.
    virtual Event<float, float>& OnProgressChanged() = 0;
};

class IResetableProgressProvider : public virtual IProgressProvider {
public:
    virtual void ResetProgress() = 0;
};

/// Those who can follow the hero through a passage.
class ITransferable {
public:
    virtual ~ITransferable() = default;
    /// To the exit by way of the entrance, or at once without one. `exitTargetPosition` is where to go from there.
    virtual void Transfer(SceneObject* enterPosition, SceneObject* exitPosition,
                          SceneObject* exitTargetPosition) = 0;
};

/// Something that a designer's trigger can do.
class ITriggerEffect {
public:
    virtual ~ITriggerEffect() = default;
    virtual void Trigger() = 0;
};

class IResettableTriggerEffect : public virtual ITriggerEffect {
public:
    /// Puts its targets at once where they are after the effect (true) or before it.
    virtual void ResetToState(bool complete) = 0;
};

/// Moves whatever it is given, in a way of its own.
class IObjectAnimation {
public:
    virtual ~IObjectAnimation() = default;
    virtual void Trigger(Transform& actor, std::function<void()> onComplete) = 0;
};

/// Triggers every effect that is set, in order.
template <class Effects>
void TriggerAll(const Effects& effects)
{
    for (const auto& effect : Effects(effects)) // an effect may change the list
        if (effect)
            effect->Trigger();
}

/// Resets those that can be.
template <class Effects>
void ResetAllTo(const Effects& effects, bool state)
{
    for (const auto& effect : Effects(effects))
        if (auto* resettable = dynamic_cast<IResettableTriggerEffect*>(effect.get()))
            resettable->ResetToState(state);
}
