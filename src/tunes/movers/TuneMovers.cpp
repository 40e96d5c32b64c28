/*
 * Places an object between two points by the progress of a tune; each progress event sets the
 * position anew. The shared base holds the points, the direction and the animation feed. One mover
 * uses a single effect, the other a pair of which only the one for the present direction reacts.
 * When a mover that can return reaches progress 1, `_forward` flips, which swaps From and To, and
 * the effect for the next way is reset. Saves hold the direction, and completion for a mover that
 * goes one way, but no place in between.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "scripting/CompleteState.h"
#include "scripting/MotionFeed.h"
#include "scripting/RequirementGate.h"
#include "tunes/TuneContracts.h"

/// Music pushes an object along a way: it stands where the progress of a tune is, and slides back with it. The points
/// may move themselves.
struct PushedMover : Saver, IOrvanelBehaviour {
    /// Where progress begins, and where it leads.
    Vector3 From() const { return PlaceOf(_forward ? _startPoint : _endPoint); }
    Vector3 To() const { return PlaceOf(_forward ? _endPoint : _startPoint); }

    void Push(float progress)
    {
        if (!_movingObject)
            return;
        Transform& moved = _movingObject->transform();
        // Begin gets the place before the step and Follow the one after it, so the move has to
        // stay between the two calls.
        _motion.Begin(moved.position());
        // Worked out from both points each time, not from the last place, so points that move are
        // followed. With the start at x = 0, the end at x = 10 and progress 0.3 the object stands
        // at 3, or at 7 on the way back.
        moved.SetPosition(Math::Lerp(From(), To(), progress));
        _motion.Follow(_anim, moved.position(), _maxMovementSpeed,
                       _negativeMovementValueOnReturn && !_forward);
    }

    void StandAt(Vector3 place)
    {
        if (_movingObject)
            _movingObject->transform().SetPosition(place);
    }

    void Listen(ITuneProgressEffect& effect, auto onProgress, bool forceRest)
    {
        effect.OnProgressChanged().Add(this, onProgress);
        effect.OnProgressStopped().Add(this,
                                       [this, forceRest] { _motion.Rest(_anim, Math::zero, forceRest); });
    }

    // A point that isn't set counts as the place of this component itself.
    Vector3 PlaceOf(const Ref<SceneObject>& point) const
    {
        return (point ? point->transform() : transform()).position();
    }

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _startPoint;
    Ref<SceneObject> _endPoint;
    Ref<CharacterAnimation> _anim; // seems to walk
    float _maxMovementSpeed = 1;   // of the animation, in units a second
    bool _negativeMovementValueOnReturn = true;
    RequirementGate::Requirements _requirements; // without them it hears no music

    bool _forward = true; // from start to end
    MotionFeed _motion;
    RequirementGate _gate;

    static constexpr auto describe = [](auto& type) {
        type.template base<Saver>()
            .needs("movingObject", &PushedMover::_movingObject)
            .needs("startPoint", &PushedMover::_startPoint)
            .needs("endPoint", &PushedMover::_endPoint)
            .field("anim", &PushedMover::_anim)
            .field("maxMovementSpeed", &PushedMover::_maxMovementSpeed)
            .field("negativeMovementValueOnReturn", &PushedMover::_negativeMovementValueOnReturn)
            .field("requirements", &PushedMover::_requirements);
    };
};

/// Is pushed by one tune; to the end for good, or there and back.
struct TuneMover : PushedMover {
    Routine ManualAwake() override
    {
        Listen(
            *_tuneEffect, [this](float progress, float) { OnProgressChanged(progress); }, true);
        _gate.Follow(this, _requirements, [this](bool satisfied) { SetReacting(_tuneEffect, satisfied); });
        co_return;
    }

    void OnProgressChanged(float progress)
    {
        // Pushed before the flip, so that the last step still leads to the old goal.
        Push(progress);
        if (progress < 1 || !_biDirectional)
            return;
        // Flipped before the reset: should that report progress 0, Push finds the point just
        // reached as From() and the object stays there. The other way round it would be thrown
        // back to where it came from.
        _forward = !_forward;
        _tuneEffect->ResetProgress(true);
    }

    void Save(SaveData& data) override
    {
        data.SetBool("Direction", _forward);
        if (!_biDirectional)
            data.SetBool("Complete", _tuneEffect && _tuneEffect->isComplete());
    }

    void Load(const SaveData& data) override
    {
        _forward = data.GetBool("Direction");
        // There and back, the direction alone tells the place: true means the start, false the
        // end. An object saved on its way is put back to where that way began.
        bool isAtEnd = _biDirectional ? !_forward : data.GetBool("Complete");
        StandAt(PlaceOf(isAtEnd ? _endPoint : _startPoint));
        if (_biDirectional)
            _tuneEffect->ResetProgress(true);
        else if (isAtEnd)
            _tuneEffect->SetComplete(false, nullptr);
    }

    Ref<ITuneProgressEffect> _tuneEffect;
    bool _biDirectional = false;
};

COMPONENT(TuneMover)
    .with(PushedMover::describe)
    .needs("tuneEffect", &TuneMover::_tuneEffect)
    .field("biDirectional", &TuneMover::_biDirectional);

/// Is pushed there by one tune and back by another. It is complete while it rests at the end.
struct TuneMoverTwoWays : PushedMover, CompleteState {
    Routine ManualAwake() override
    {
        for (ITuneProgressEffect* effect : {_forwardTuneEffect.get(), _backwardTuneEffect.get()})
            Listen(
                *effect, [this](float progress, float) { OnProgressChanged(progress); }, false);
        _gate.Follow(this, _requirements, [this](bool) { Arm(); });
        Rest();
        // Forced, so that the state at the start is announced even if `_isComplete` already holds
        // it.
        SetCompleteness(!_forward, true);
        co_return;
    }

    void OnProgressChanged(float progress)
    {
        Push(progress);
        // On the way back progress 0 is the end and 1 the start. So progress 0.1 already ends the
        // completeness, and sliding back to 0 restores it.
        if (!_forward)
            SetCompleteness(progress <= 0);
        if (progress < 1)
            return;
        // Must come before the reset, which picks the effect to empty and the one to arm by
        // `_forward`.
        _forward = !_forward;
        ResetTuneEffects();
        SetCompleteness(!_forward);
    }

    /// Puts it at the end, or at the start, at once.
    void SetState(bool extended)
    {
        // An object at the end has the way back before it, hence the inversion. Rest then finds
        // the end as From().
        _forward = !extended;
        Rest();
        SetCompleteness(extended);
    }

    void Rest()
    {
        ResetTuneEffects();
        StandAt(From());
    }

    /// The other effect stays full, and deaf, until it is its turn.
    void ResetTuneEffects()
    {
        if (ITuneProgressEffect* next = _forward ? _forwardTuneEffect : _backwardTuneEffect)
            next->ResetProgress(true);
        Arm();
    }

    // Called for a change of the gate as well as of the direction, as both decide who reacts. At
    // most one effect does, and none while the gate is closed.
    void Arm()
    {
        SetReacting(_forwardTuneEffect, _gate.isSatisfied() && _forward);
        SetReacting(_backwardTuneEffect, _gate.isSatisfied() && !_forward);
    }

    void SetCompleteness(bool complete, bool forceCallbacks = false)
    {
        // Progress events repeat the same state many times; without force only a real change gets
        // past this line.
        if (std::exchange(_isComplete, complete) == complete && !forceCallbacks)
            return;
        complete ? AnnounceComplete() : OnCompleteChanged()();
    }

    void Save(SaveData& data) override { data.SetBool("Direction", _forward); }
    void Load(const SaveData& data) override { _forward = data.GetBool("Direction"); }

    Ref<ITuneProgressEffect> _forwardTuneEffect;
    Ref<ITuneProgressEffect> _backwardTuneEffect;
};

COMPONENT(TuneMoverTwoWays)
    .with(PushedMover::describe)
    .needs("forwardTuneEffect", &TuneMoverTwoWays::_forwardTuneEffect)
    .needs("backwardTuneEffect", &TuneMoverTwoWays::_backwardTuneEffect)
    .call("SetState", &TuneMoverTwoWays::SetState);
