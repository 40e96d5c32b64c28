/*
 * Cutscene steps that put a character at a mark, walk it there, or move and scale things over
 * time. The steps for things build a tween and hand it to PlayAlone, which ends a running tween
 * for the same thing and then waits until the new one stops. The tables moves and scalings are
 * shared between steps, so one step can end the wait of another. References are checked when a
 * step plays, and a step for a thing that lacks one it needs is over at once.
 */
#include "cutscenes/steps/CharacterStep.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/tween/Tween.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/navigation/Path.h"

#include <unordered_map>

// Steps that move characters and things. Code never asks for these components, so they have no header.

// ---- Characters ----

/// A character walks to a mark. The step is over when it is there, or can't get on.
struct CutsceneMoveCharacter : WalkingStep {
    Routine Play(IngameCutsceneController&) override { return Walk(_completeIfMoverHasPositionOverrider); }

    void OnHitTarget(CharacterMover& mover) override
    {
        // The base reacts to the arrival first, and the mover is stopped after that, so the stop
        // has the last word.
        WalkingStep::OnHitTarget(mover);
        mover.Stop();
    }

    bool _completeIfMoverHasPositionOverrider = true;
};

COMPONENT(CutsceneMoveCharacter)
    .base<WalkingStep>()
    .field("completeIfMoverHasPositionOverrider",
           &CutsceneMoveCharacter::_completeIfMoverHasPositionOverrider);

/// A character stands at a mark at once.
struct CutsceneTeleportCharacter : CharacterStep {
    Routine Play(IngameCutsceneController&) override
    {
        // Appear() runs before the target is looked at, so it is called even when the step has no
        // target; just the placing is left out then.
        if (CharacterMover* mover = Appear(); mover && _target)
            mover->SetPosition(_target->transform().position(), _target->transform().rotation(), true);
        // Nothing is awaited, but without this keyword the function would be no coroutine and
        // would have no Routine to return.
        co_return;
    }
};

COMPONENT(CutsceneTeleportCharacter).base<CharacterStep>();

// ---- Things ----

/// What steps change about things at present, for one kind of change. Of two that want the same the later one has it,
/// and the step of the other is over.
using RunningChanges = std::unordered_map<const SceneObject*, Tween>;
// Two tables, so a thing can move and change its size at the same time. Both kinds of move share
// the first: a path step ends a straight move of the same thing.
static PerRun<RunningChanges> moves, scalings;

static Routine PlayAlone(RunningChanges& changes, const SceneObject* thing, Tween change)
{
    // Entries of finished tweens go first, so that the table doesn't grow with everything that was
    // ever changed.
    std::erase_if(changes, [](const auto& each) { return !each.second.active(); });
    // The new tween takes the place before the old one is killed. The killed one is no longer
    // active, and that ends the wait of the step that began it.
    std::exchange(changes[thing], change).Kill();
    // Waits on its own copy and not on the table, where a later step may have put another tween.
    co_await Until{[change] { return !change.active(); }};
}

struct CutsceneMoveObject : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        if (!_movingObject || !_target)
            co_return;
        // Read once at the start: a target that moves later doesn't bend the course.
        Vector3 end = _target->transform().position();
        Tween move = Tween::Move(_movingObject->transform(), end, _moveDuration);
        co_await PlayAlone(*moves, _movingObject, move.SetEase(_moveEase).SetOwner(this));
    }

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _target;
    float _moveDuration = 1; // seconds
    Ease _moveEase = Ease::InOutSine;
};

COMPONENT(CutsceneMoveObject)
    .base<CutsceneStep>()
    .needs("movingObject", &CutsceneMoveObject::_movingObject)
    .needs("target", &CutsceneMoveObject::_target)
    .field("moveDuration", &CutsceneMoveObject::_moveDuration)
    .field("moveEase", &CutsceneMoveObject::_moveEase);

/// Something goes along a path, and moves its legs when it has any.
struct CutsceneMoveObjectPath : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        // Places are copied at the start and empty waypoints are left out: with A, none, C the
        // thing goes from A straight to C.
        std::vector<Vector3> way;
        if (_path)
            for (const Ref<SceneObject>& each : _path->waypoints())
                if (each)
                    way.push_back(each->transform().position());
        if (!_movingObject || way.empty())
            co_return;
        Transform& moving = _movingObject->transform();
        // Set before the tween runs. Otherwise the first update would measure from zero, or from
        // where an earlier run ended, and show a leap in speed.
        _prevPos = moving.position();
        // SetBySpeed turns the third argument from a duration into a speed: 10 units at a _speed
        // of 2 take 5 seconds.
        Tween move = Tween::Follow(moving, way, _speed, Tween::Path::Straight).SetBySpeed();
        move.SetEase(_moveEase).SetOwner(this).OnUpdate(
            this, &CutsceneMoveObjectPath::UpdateCharacterAnimationSpeed);
        co_await PlayAlone(*moves, _movingObject, move);
    }

    void UpdateCharacterAnimationSpeed()
    {
        Vector3 place = _movingObject->transform().position();
        // The exchange hands back the last place and stores the new one in the same call, so each
        // update measures just its own stretch.
        ShowSpeed(glm::distance(place, std::exchange(_prevPos, place)) * 5 * _speed);
    }

    // Without this the animation would keep the speed of the last update, and the legs would go on
    // walking on the spot.
    void Cleanup() override { ShowSpeed(0); }

    void ShowSpeed(float speed)
    {
        if (_characterAnimation)
            _characterAnimation->SetMoveSpeedAndDirection(speed, Math::zero, false);
    }

    Ref<SceneObject> _movingObject;
    Ref<Path> _path;
    float _speed = 1; // units a second
    Ease _moveEase = Ease::Linear;
    Ref<BaseCharacterAnimation> _characterAnimation;
    Vector3 _prevPos{0};
};

COMPONENT(CutsceneMoveObjectPath)
    .base<CutsceneStep>()
    .needs("movingObject", &CutsceneMoveObjectPath::_movingObject)
    .needs("path", &CutsceneMoveObjectPath::_path)
    .field("speed", &CutsceneMoveObjectPath::_speed)
    .field("moveEase", &CutsceneMoveObjectPath::_moveEase)
    .field("characterAnimation", &CutsceneMoveObjectPath::_characterAnimation);

struct CutsceneScaleObject : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        if (!_scaleObject)
            co_return;
        Tween scaling = Tween::Scale(_scaleObject->transform(), _endScale, _scaleDuration);
        co_await PlayAlone(*scalings, _scaleObject, scaling.SetEase(_scaleEase).SetOwner(this));
    }

    Ref<SceneObject> _scaleObject;
    // The scale it ends with, not a factor: a thing at 2 with an end of 3 goes to 3, not to 6.
    Vector3 _endScale{1};
    float _scaleDuration = 1; // seconds
    Ease _scaleEase = Ease::InOutSine;
};

COMPONENT(CutsceneScaleObject)
    .base<CutsceneStep>()
    .needs("scaleObject", &CutsceneScaleObject::_scaleObject)
    .field("endScale", &CutsceneScaleObject::_endScale)
    .field("scaleDuration", &CutsceneScaleObject::_scaleDuration)
    .field("scaleEase", &CutsceneScaleObject::_scaleEase);
