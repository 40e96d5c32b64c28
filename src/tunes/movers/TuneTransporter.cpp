#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "scripting/RequirementGate.h"
#include "scripting/movers/AnimatedMove.h"
#include "scripting/movers/WalkingMove.h"
#include "tunes/TuneContracts.h"

// Tunes carry the hero to another place and back. He walks to the carrier, is carried, and walks off it.

struct ITransporter {
    virtual ~ITransporter() = default;
    virtual void SetTransportComplete() = 0;
};

/// One way: leads the hero while its carrier moves.
struct TransportStage : Component, ITargetOverrider {
    enum class Stage { Idle, JumpOn, Moving, JumpOff };

    virtual void TriggerMovement() = 0; // `SetMoveComplete` is to be called at its end
    virtual void ResetToStartState() = 0;

    /// False when it can't set out. The game is saved first, and then not until the trip has ended.
    bool TriggerTransport(CharacterMoverNavmesh& mover, ITransporter& transporter)
    {
        if (_stage != Stage::Idle)
            return false;
        _transporter = &transporter;
        if (CanJumpOn(mover)) {
            _mover = &mover;
            _stage = Stage::JumpOn;
            mover.SetTargetOverrider(this);
            SaveManager::Save();
            SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Transporter,
                                                   "transporter '" + object().path() + "'");
            return true;
        }
        if (!_allowMoveWithoutMover)
            return false;
        _mover = nullptr;
        _stage = Stage::Moving;
        TriggerMovement();
        return true;
    }

    /// Near it any way will do, further off only one without long detours.
    bool CanJumpOn(const CharacterMoverNavmesh& mover) const
    {
        Vector3 target = GetTargetPosition(_jumpOnPosition);
        float length = 0;
        return mover.HasPathTo(target, length) &&
               (length < 2 || length < 2 * glm::distance(mover.position(), target));
    }

    Vector3 position() const override
    {
        return GetTargetPosition(_stage == Stage::JumpOff ? _jumpOffPosition : _jumpOnPosition);
    }

    /// The ground below a point, unless that is far down.
    Vector3 GetTargetPosition(const Ref<SceneObject>& point) const
    {
        Vector3 above = (point ? point->transform() : transform()).position();
        auto ground = Physics::RayCast({above, -Math::up}, 2, {Layers::Mask("Ground", "Platform")});
        return ground ? ground->point : above;
    }

    void OnHitTarget(CharacterMover& mover) override
    {
        if (_stage == Stage::JumpOn) {
            _stage = Stage::Moving; // its target stays the place where he stands, wherever that is carried
            TriggerMovement();
        } else if (_stage == Stage::JumpOff) {
            mover.RemoveTargetOverrider(this);
            SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Transporter);
            End();
        }
    }

    void SetMoveComplete()
    {
        if (_stage != Stage::Moving)
            return;
        if (_mover)
            _stage = Stage::JumpOff;
        else
            End();
    }

    void End()
    {
        _stage = Stage::Idle;
        if (_transporter)
            _transporter->SetTransportComplete();
    }

    Ref<SceneObject> _jumpOnPosition;
    Ref<SceneObject> _jumpOffPosition;
    bool _allowMoveWithoutMover = false; // when the hero can't reach it

    Stage _stage = Stage::Idle;
    Ref<CharacterMoverNavmesh> _mover; // none on a trip without him
    Ref<ITransporter> _transporter;
};

COMPONENT(TransportStage)
    .needs("jumpOnPosition", &TransportStage::_jumpOnPosition)
    .needs("jumpOffPosition", &TransportStage::_jumpOffPosition)
    .field("allowMoveWithoutMover", &TransportStage::_allowMoveWithoutMover);

/// Its carrier is an object that moves from one point to another.
struct MoveObjectTransportStage : TransportStage, WalkingMove {
    MoveObjectTransportStage() { _moveEase = Ease::OutQuad; }

    void TriggerMovement() override
    {
        if (_movingObject && _endPoint)
            Walk(this, _movingObject->transform(), _endPoint->transform().position(), _moveDuration,
                 {this, &TransportStage::SetMoveComplete});
    }

    void ResetToStartState() override
    {
        Tween::KillAll(_movingObject->transform());
        _movingObject->transform().SetPosition(_startPoint->transform().position());
    }

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _startPoint;
    Ref<SceneObject> _endPoint;
};

COMPONENT(MoveObjectTransportStage)
    .base<TransportStage>()
    .needs("movingObject", &MoveObjectTransportStage::_movingObject)
    .needs("startPoint", &MoveObjectTransportStage::_startPoint)
    .needs("endPoint", &MoveObjectTransportStage::_endPoint)
    .with(WalkingMove::describe);

/// Its carrier is moved by an animation that follows a parameter.
struct AnimatorTweenTransportStage : TransportStage, AnimatedMove {
    void TriggerMovement() override
    {
        Animate(this, _startValue, _endValue, {this, &AnimatorTweenTransportStage::SetMoveComplete});
    }

    void ResetToStartState() override { Reset(_startValue); }

    float _startValue = 0;
    float _endValue = 1;
};

COMPONENT(AnimatorTweenTransportStage)
    .base<TransportStage>()
    .with(AnimatedMove::describe)
    .field("startValue", &AnimatorTweenTransportStage::_startValue)
    .field("endValue", &AnimatorTweenTransportStage::_endValue);

/// Sends the hero out when one tune completes, and brings him back with another.
struct TuneTransporter : Saver, IOrvanelBehaviour, ITransporter {
    Routine ManualAwake() override
    {
        if (_activateTrigger)
            _activateTrigger->OnTuneComplete().Add(this,
                                                   [this](ITuneEmitter* source) { Travel(true, source); });
        if (_deactivateTrigger)
            _deactivateTrigger->OnTuneComplete().Add(this,
                                                     [this](ITuneEmitter* source) { Travel(false, source); });
        _gate.Follow(this, _requirements, [this](bool) { SetTriggersReacting(); });
        if (TransportStage* next = _forward ? _forwardTransport : _backwardTransport)
            next->ResetToStartState();
        co_return;
    }

    void Travel(bool forward, ITuneEmitter* source)
    {
        TransportStage* stage = forward ? _forwardTransport : _backwardTransport;
        auto* mover = source ? source->sceneObject().GetInParents<CharacterMoverNavmesh>() : nullptr;
        if (mover && stage && stage->TriggerTransport(*mover, *this)) {
            _isTravelling = true;
            _forward = !forward;
        } else {
            (forward ? _activateTrigger : _deactivateTrigger)->ResetProgress(true); // to be played again
        }
    }

    void SetTransportComplete() override
    {
        _isTravelling = false;
        for (const auto& trigger : {_activateTrigger, _deactivateTrigger})
            if (trigger)
                trigger->ResetProgress(false);
        SetTriggersReacting();
    }

    /// Only the tune for the next trip; none changes on the way.
    void SetTriggersReacting()
    {
        if (_isTravelling)
            return;
        SetReacting(_activateTrigger, _gate.isSatisfied() && _forward);
        SetReacting(_deactivateTrigger, _gate.isSatisfied() && !_forward);
    }

    Ref<IBaseTuneEffect> _activateTrigger;
    Ref<IBaseTuneEffect> _deactivateTrigger;
    Ref<TransportStage> _forwardTransport;
    Ref<TransportStage> _backwardTransport;
    bool _forward = true; // the next trip leads out
    RequirementGate::Requirements _requirements;

    RequirementGate _gate;
    bool _isTravelling = false;
};

COMPONENT(TuneTransporter)
    .base<Saver>()
    .field("activateTrigger", &TuneTransporter::_activateTrigger)
    .field("deactivateTrigger", &TuneTransporter::_deactivateTrigger)
    .field("forwardTransport", &TuneTransporter::_forwardTransport)
    .field("backwardTransport", &TuneTransporter::_backwardTransport)
    .field("forward", &TuneTransporter::_forward)
    .field("requirements", &TuneTransporter::_requirements)
    .saved("Direction", &TuneTransporter::_forward);
