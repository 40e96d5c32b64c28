/*
 * Switches an object between two sizes, at once or by a tween, for two different causes. The
 * scaler built on TuneToggle is driven by that class: SetState sets the size on load, and Move
 * starts a tween when a tune completes. The other keeps no direction of its own; it asks its
 * completable for the state at the start and again at each change.
 */
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "tunes/movers/TuneToggle.h"

/// An object with two sizes.
struct ScaledObject {
    Vector3 Scale(bool atEnd) const { return atEnd ? _endScale : _startScale; }

    void SetScale(bool atEnd)
    {
        if (!_movingObject)
            return;
        // A tween still at work on the transform would overwrite the size that is set here.
        Tween::KillAll(_movingObject->transform());
        _movingObject->transform().SetLocalScale(Scale(atEnd));
    }

    /// Takes its time however far it is.
    void ScaleTo(Object* owner, bool toEnd, Delegate<> onArrival = {})
    {
        if (!_movingObject)
            return;
        // A change may come while the last one is still running; two tweens on one transform would
        // both write its scale.
        Tween::KillAll(_movingObject->transform());
        Tween::Scale(_movingObject->transform(), Scale(toEnd), _scaleTime)
            .SetEase(_moveEase)
            .SetOwner(owner)
            .OnComplete(owner, onArrival);
    }

    Ref<SceneObject> _movingObject;
    Vector3 _startScale{1};
    Vector3 _endScale{1};
    float _scaleTime = 1; // seconds
    Ease _moveEase = Ease::Linear;

    static constexpr auto describe = [](auto& type) {
        type.needs("movingObject", &ScaledObject::_movingObject)
            .field("startScale", &ScaledObject::_startScale)
            .field("endScale", &ScaledObject::_endScale)
            .field("scaleTime", &ScaledObject::_scaleTime)
            .field("moveEase", &ScaledObject::_moveEase);
    };
};

/// Takes the other size each time that a tune completes.
struct TuneToggleScaler : TuneToggle, ScaledObject {
    void SetState(bool atEnd) override { SetScale(atEnd); }
    void Move(bool toEnd) override { ScaleTo(this, toEnd, {this, &TuneToggleScaler::OnArrival}); }
};

COMPONENT(TuneToggleScaler).base<TuneToggle>().with(ScaledObject::describe);

/// Has one size while something is complete, and another while it isn't.
struct CompletableToggleScaler : Component, IOrvanelBehaviour, ScaledObject {
    Routine ManualAwake() override
    {
        _completable->OnCompleteChanged().Add(this, [this] { ScaleTo(this, _completable->isComplete()); });
        // The state at the start is taken over without a tween; only later changes are shown as
        // one.
        SetScale(_completable->isComplete());
        // The gate only switches whether the completable reacts. A change that it announces is
        // followed here either way.
        _gate.Follow(this, _requirements, [this](bool satisfied) { SetReacting(_completable, satisfied); });
        co_return;
    }

    Ref<ICompletable> _completable;
    RequirementGate::Requirements _requirements;
    RequirementGate _gate;
};

COMPONENT(CompletableToggleScaler)
    .with(ScaledObject::describe)
    .needs("completable", &CompletableToggleScaler::_completable)
    .field("requirements", &CompletableToggleScaler::_requirements);
