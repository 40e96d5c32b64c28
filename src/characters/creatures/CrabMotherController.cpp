/*
 * Walks a creature straight towards an exit point, hides it there and keeps across saves that it
 * has gone. ManualStart only subscribes: tune progress goes directly to the animator, while
 * completion of the stop trigger merely sets a flag that OnUpdate acts on frame by frame. Arrival
 * runs through Leave, and Load calls the same Leave after putting the creature at the exit, so
 * both ways end in the same state.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "figures/drivers/CrabBabyCharacterAnimation.h"
#include "scripting/MotionFeed.h"
#include "tunes/TuneContracts.h"

/// Grows sleepy with a tune, and walks off for good once something else is complete. Code never asks for it, so it has
/// no header.
struct CrabMotherController : Saver, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // Both triggers are optional; without the stop trigger nothing here starts the walk.
        if (_stopTrigger)
            _stopTrigger->OnComplete().Add(this, [this] { _isExiting = true; });
        if (_progressTrigger)
            _progressTrigger->OnProgressChanged().Add(
                this, [this](float progress, float) { _crabAnimator->SetFloat("sleepyState", progress); });
        co_return;
    }

    void OnUpdate() override
    {
        // The second flag blocks another walk, since OnComplete can still set _isExiting after a
        // finished state was loaded.
        if (!_isExiting || _exitingComplete)
            return;
        Transform& moving = _movingObject->transform();
        Vector3 exit = _exitPoint->transform().position();
        _motion.Begin(moving.position());
        // The step is cut off at the exit. At speed 3 and a frame of 0.02 seconds it is 0.06
        // units, but with 0.05 left it ends exactly there, so the check below succeeds in that
        // same frame.
        moving.SetPosition(Math::MoveTowards(moving.position(), exit, _speed * Time::delta()));
        _motion.Follow(_crabAnimator, moving.position(), _speed);
        if (Math::Same(moving.position(), exit))
            Leave();
    }

    void Leave()
    {
        _isExiting = false;
        _exitingComplete = true;
        _crabAnimator->object().SetActive(false);
    }

    /// Who is on her way arrives while the game is left.
    void Save(SaveData& data) override { data.SetBool("complete", _exitingComplete || _isExiting); }

    void Load(const SaveData& data) override
    {
        if (!data.GetBool("complete"))
            return;
        _movingObject->transform().SetPosition(_exitPoint->transform().position());
        Leave();
        for (const Ref<CrabBabyCharacterAnimation>& each : _crabBabies)
            if (each)
                each->ResetToComplete();
    }

    Ref<ICompletable> _stopTrigger;
    Ref<ITuneProgressEffect> _progressTrigger;
    Ref<SceneObject> _exitPoint;
    Ref<SceneObject> _movingObject;
    float _speed = 3; // units a second
    Ref<BaseCharacterAnimation> _crabAnimator;
    std::vector<Ref<CrabBabyCharacterAnimation>> _crabBabies;

    bool _isExiting = false;
    bool _exitingComplete = false;
    MotionFeed _motion;
};

COMPONENT(CrabMotherController)
    .base<Saver>()
    .field("stopTrigger", &CrabMotherController::_stopTrigger)
    .field("progressTrigger", &CrabMotherController::_progressTrigger)
    .needs("exitPoint", &CrabMotherController::_exitPoint)
    .needs("movingObject", &CrabMotherController::_movingObject)
    .field("speed", &CrabMotherController::_speed)
    .needs("crabAnimator", &CrabMotherController::_crabAnimator)
    .field("crabBabies", &CrabMotherController::_crabBabies);
