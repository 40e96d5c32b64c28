#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "scripting/RequirementGate.h"
#include "scripting/movers/AnimatedMove.h"
#include "scripting/movers/WalkingMove.h"

/// Changes to one state when one thing completes, and back when another does. Only the trigger that leads away from
/// the present state responds to play, and none on the way.
struct TwoWayToggle : Saver, IOrvanelBehaviour {
    virtual void SetState(bool atEnd) = 0; // at once
    /// Sets out; `OnMoveComplete` is to be called at the end of the way.
    virtual void Move(bool toEnd) = 0;

    Routine ManualAwake() override
    {
        _activateTrigger->OnComplete().Add(this, [this] { Toggle(true); });
        _deactivateTrigger->OnComplete().Add(this, [this] { Toggle(false); });
        SetState(!_forward);
        _gate.Follow(this, _requirements, [this](bool) { Arm(); });
        co_return;
    }

    void Toggle(bool toEnd)
    {
        _isMoving = true;
        _forward = !toEnd;
        Arm();
        Move(toEnd);
    }

    void OnMoveComplete()
    {
        _isMoving = false;
        for (const auto& trigger : {_activateTrigger, _deactivateTrigger})
            if (trigger)
                trigger->ResetCompleteness();
        Arm();
    }

    void Arm()
    {
        bool isReady = _gate.isSatisfied() && !_isMoving;
        SetReacting(_activateTrigger, isReady && _forward);
        SetReacting(_deactivateTrigger, isReady && !_forward);
    }

    void Save(SaveData& data) override { data.SetBool("Direction", _forward); }
    void Load(const SaveData& data) override { _forward = data.GetBool("Direction"); }

    Ref<IResetableCompletable> _activateTrigger;
    Ref<IResetableCompletable> _deactivateTrigger;
    RequirementGate::Requirements _requirements;

    bool _forward = true; // the next way leads to the end
    bool _isMoving = false;
    RequirementGate _gate;
};

COMPONENT(TwoWayToggle)
    .base<Saver>()
    .needs("activateTrigger", &TwoWayToggle::_activateTrigger)
    .needs("deactivateTrigger", &TwoWayToggle::_deactivateTrigger)
    .field("requirements", &TwoWayToggle::_requirements);

/// Moves an object between two points.
struct TwoWayToggleMover : TwoWayToggle, WalkingMove {
    Vector3 Place(bool atEnd) const
    {
        const Ref<SceneObject>& point = atEnd ? _endPoint : _startPoint;
        return (point ? point->transform() : transform()).position();
    }

    void SetState(bool atEnd) override
    {
        Tween::KillAll(_movingObject->transform());
        _movingObject->transform().SetPosition(Place(atEnd));
    }

    void Move(bool toEnd) override
    {
        if (_movingObject)
            Walk(this, _movingObject->transform(), Place(toEnd), _moveDuration,
                 {this, &TwoWayToggleMover::OnMoveComplete});
    }

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _startPoint;
    Ref<SceneObject> _endPoint;
};

COMPONENT(TwoWayToggleMover)
    .base<TwoWayToggle>()
    .with(WalkingMove::describe)
    .needs("movingObject", &TwoWayToggleMover::_movingObject)
    .needs("startPoint", &TwoWayToggleMover::_startPoint)
    .needs("endPoint", &TwoWayToggleMover::_endPoint);

/// Moves a parameter of an animation between 0 and 1, so that it shows both states and the way between them.
struct TwoWayToggleMoverAnimated : TwoWayToggle, AnimatedMove {
    void SetState(bool atEnd) override { Reset(atEnd); }

    void Move(bool toEnd) override
    {
        Animate(this, _currentTweenValue, toEnd, {this, &TwoWayToggleMoverAnimated::OnMoveComplete});
    }
};

COMPONENT(TwoWayToggleMoverAnimated).base<TwoWayToggle>().with(AnimatedMove::describe);
