/*
 * Walks an object to a target when a trigger completes, and sets it there without a walk when a
 * loaded state says that it has gone. The base holds the one saved flag, and its Go changes the
 * flag, tells listeners and starts the walk. One derived type makes a single trip; the other goes
 * to and fro between two triggers, with Arm choosing which of them reacts.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "scripting/movers/WalkingMove.h"

#include <optional>

/// Goes to a place when something completes, and stands there again when the game is loaded. As a requirement it is
/// satisfied as soon as it is on the way.
struct MoveReactor : Saver, IOrvanelBehaviour, INotifyingInteractionRequirement, WalkingMove {
    bool isSatisfied() const override { return _complete; }
    Event<>& onChanged() override { return _onChanged; }
    void Save(SaveData& data) override { data.SetBool("Complete", _complete); }

    Vector3 Target() const
    {
        // Without a target the goal is where it stands, so the walk leads nowhere.
        return _moveToTarget ? _moveToTarget->transform().position() : transform().position();
    }

    void Go(bool complete, Vector3 goal)
    {
        // The flag changes before the event, so that a listener asking isSatisfied gets the new
        // answer. Listeners hear of the departure, not of the arrival.
        _complete = complete;
        _onChanged();
        Walk(this, transform(), goal, _moveDuration);
    }

    Ref<SceneObject> _moveToTarget;
    bool _complete = false;
    Event<> _onChanged;

    static constexpr auto describe = [](auto& type) {
        type.template base<Saver>()
            .with(WalkingMove::describe)
            .needs("moveToTarget", &MoveReactor::_moveToTarget);
    };
};

/// Goes there once.
struct MoveToPositionReactor : MoveReactor {
    Routine ManualAwake() override
    {
        // If Load has already set the flag, the trip is over and no listener is added.
        if (!_complete)
            _trigger->OnComplete().Add(this, [this] { Go(true, Target()); });
        co_return;
    }

    void Load(const SaveData& data) override
    {
        _complete = data.GetBool("Complete");
        if (!_complete)
            return;
        transform().SetPosition(Target());
        _trigger->SetComplete(false, nullptr);
        // The single trip is used up, so the trigger stops responding.
        _trigger->SetReacting(false);
    }

    Ref<ICompletable> _trigger;
};

COMPONENT(MoveToPositionReactor)
    .with(MoveReactor::describe)
    .needs("trigger", &MoveToPositionReactor::_trigger);

/// Goes there and back. Only the trigger for the next way responds to play.
struct DoubleMoveToPositionReactor : MoveReactor {
    Routine ManualAwake() override
    {
        // Load calls this too. Whichever runs first records the place, and the later call leaves
        // it alone.
        RememberOrigin();
        _forwardTrigger->OnComplete().Add(this, [this] {
            Go(true, Target());
            Arm();
            // The return trigger may still be complete from an earlier trip; it has to be reset
            // before it can complete again and bring the object back.
            _returnTrigger->ResetCompleteness();
        });
        _returnTrigger->OnComplete().Add(this, [this] {
            Go(false, *_origPosition);
            Arm();
            _forwardTrigger->ResetCompleteness();
        });
        // This also arms the triggers in a new game, where no state is loaded.
        Place();
        co_return;
    }

    void Load(const SaveData& data) override
    {
        RememberOrigin();
        _complete = data.GetBool("Complete");
        Place();
    }

    /// The place in the scene, before a loaded state moves it.
    void RememberOrigin()
    {
        if (!_origPosition)
            _origPosition = transform().position();
    }

    void Place()
    {
        // When it isn't complete the object is left where it is, which at the start is its origin.
        if (_complete)
            transform().SetPosition(Target());
        Arm();
    }

    // After the way there the flag is true: the forward trigger falls silent and the return
    // trigger wakes. Silencing comes first, so the two aren't both set to react in between.
    void Arm()
    {
        (_complete ? _forwardTrigger : _returnTrigger)->SetReacting(false);
        (_complete ? _returnTrigger : _forwardTrigger)->SetReacting(true);
    }

    Ref<IResetableCompletable> _forwardTrigger;
    Ref<IResetableCompletable> _returnTrigger;
    std::optional<Vector3> _origPosition;
};

COMPONENT(DoubleMoveToPositionReactor)
    .with(MoveReactor::describe)
    .needs("forwardTrigger", &DoubleMoveToPositionReactor::_forwardTrigger)
    .needs("returnTrigger", &DoubleMoveToPositionReactor::_returnTrigger);
