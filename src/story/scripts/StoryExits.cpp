/*
 * Takes two characters and an obstacle out of the level for good, each by its own component with a
 * saved flag. The flag is set when the departure begins, not when it ends, so a game saved halfway
 * loads with it finished. While the level runs, messages start the departure; after loading,
 * OnLoaded brings the objects in line with the flag. The two that wait for a task also ask for its
 * state at awake, whereas the obstacle depends on its message and its flag alone.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/TweenSlot.h"
#include "figures/BaseCharacterAnimation.h"
#include "progress/quests/TaskCompletion.h"
#include "scripting/Leaving.h"

// Who and what leaves a level for good when the story has come so far. A task may also be done while the level isn't
// there, so each looks at its beginning, too.

/// Hides its own object when a task is done.
struct NettaboHide : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Messenger::AddPersistentListener<NQuestTaskStatusChanged, &NettaboHide::OnQuestTaskStatusChanged>(
            this);
        if (IsDone(_completeQuestTask))
            Leave(true);
        co_return;
    }

    void OnQuestTaskStatusChanged(NQuestTaskStatusChanged& message)
    {
        // The flag keeps a repeated message from starting a second departure.
        if (!_complete && TellsCompletion(message, _completeQuestTask))
            Leave(false);
    }

    // Tells the helper whether the level is just beginning or already running, so that both cases
    // go through one place.
    void Leave(bool isBeginning)
    {
        _complete = true;
        _leaving.SetThere(object(), false, isBeginning);
    }

    void OnLoaded() override { object().SetActive(!_complete); }

    QuestAndTaskReference _completeQuestTask;
    bool _complete = false;
    Leaving _leaving;
};

COMPONENT(NettaboHide)
    .base<Saver>()
    .field("completeQuestTask", &NettaboHide::_completeQuestTask)
    .saved("isComplete", &NettaboHide::_complete);

/// Somebody afraid on a high perch takes heart, jumps down and walks away, a task for each.
struct PimseyGetDown : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // Nothing is left to listen for, and OnLoaded sees to it that he is hidden.
        if (_complete)
            co_return;
        // The task was done without the flag being set, so he is hidden without his walk.
        if (IsDone(_completeQuestTask)) {
            _complete = true;
            Hide();
            co_return;
        }
        _whilePresent.To<NQuestTaskStatusChanged, &PimseyGetDown::OnQuestTaskStatusChanged>(this);
        _whilePresent.To<NAnimationEvent, &PimseyGetDown::OnAnimationEvent>(this, &character());
        // His states aren't saved. They are built again from the tasks that are done, each by
        // itself.
        if (IsDone(_beesSleepQuestTask))
            _pimseyCharacter->SetState("isAfraid", false);
        if (IsDone(_jumpDownQuestTask)) {
            _pimseyCharacter->SetState("isSitting", false);
            // No lift-off will come for a jump that is over, so he is put at its end directly.
            character().transform().SetPosition(_jumpDownPos->transform().position());
        }
        if (IsDone(_beesSleepQuestTask) || IsDone(_jumpDownQuestTask))
            _pimseyCharacter->SetTrigger("reset"); // he has jumped already
    }

    SceneObject& character() const { return _pimseyCharacter->object(); }
    void Hide() { character().SetActive(false); }

    bool canInteract() const { return !_complete && _pimseyCharacter && character().activeInHierarchy(); }

    void OnQuestTaskStatusChanged(NQuestTaskStatusChanged& message)
    {
        if (!canInteract())
            return;
        // Separate questions, not a chain: if two fields name the same task, one message takes
        // both steps. Walking away comes last.
        if (TellsCompletion(message, _beesSleepQuestTask))
            _pimseyCharacter->SetState("isAfraid", false);
        // This changes only the animation. He is moved when it reports the lift-off in
        // OnAnimationEvent.
        if (TellsCompletion(message, _jumpDownQuestTask))
            _pimseyCharacter->SetState("isSitting", false);
        if (TellsCompletion(message, _completeQuestTask))
            WalkAway();
    }

    void OnAnimationEvent(NAnimationEvent& event)
    {
        constexpr float seconds = 0.5f;
        // Starting from the event keeps the half second of flight in step with the animation,
        // however long he crouches before it.
        if (event.eventName == "JUMP_LIFTOFF")
            _way = Tween::Move(character().transform(), _jumpDownPos->transform().position(), seconds)
                       .SetEase(Ease::InSine);
    }

    void WalkAway()
    {
        constexpr float seconds = 3.5f;
        _complete = true;
        // From here on no task message and no lift-off can start another move while he walks the
        // 3.5 seconds to the exit.
        _whilePresent.End();
        _pimseyCharacter->SetMoveSpeedAndDirection(1, -Math::right, false);
        _way = Tween::Move(character().transform(), _exitScreenPos->transform().position(), seconds)
                   .SetEase(Ease::Linear)
                   .OnComplete(this, &PimseyGetDown::Hide);
    }

    void OnLoaded() override { character().SetActive(!_complete); }

    Ref<BaseCharacterAnimation> _pimseyCharacter;
    Ref<SceneObject> _jumpDownPos, _exitScreenPos;
    QuestAndTaskReference _beesSleepQuestTask; // ends the fear
    QuestAndTaskReference _jumpDownQuestTask;
    QuestAndTaskReference _completeQuestTask;
    bool _complete = false;

    Listening _whilePresent;
    TweenSlot _way;
};

COMPONENT(PimseyGetDown)
    .base<Saver>()
    .needs("pimseyCharacter", &PimseyGetDown::_pimseyCharacter)
    .needs("jumpDownPos", &PimseyGetDown::_jumpDownPos)
    .needs("exitScreenPos", &PimseyGetDown::_exitScreenPos)
    .field("beesSleepQuestTask", &PimseyGetDown::_beesSleepQuestTask)
    .field("jumpDownQuestTask", &PimseyGetDown::_jumpDownQuestTask)
    .field("completeQuestTask", &PimseyGetDown::_completeQuestTask)
    .saved("isComplete", &PimseyGetDown::_complete);

/// Bars the way until the hero has played some fly trap to sleep.
struct FluteTutorialBlockerHandler : Saver, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Messenger::AddListener<NFlyTrapStartSleep, &FluteTutorialBlockerHandler::OnFlyTrapStartSleep>(this);
        co_return;
    }

    void OnFlyTrapStartSleep()
    {
        // The message isn't asked which trap it was, so the first one counts. Later ones change
        // nothing.
        _completed = true;
        if (_obstacle)
            _obstacle->object().SetActive(false);
    }

    void OnLoaded() override
    {
        // The obstacle is set either way by the flag, but the colliders are only ever switched
        // off: in an unfinished game they stay as the level has them.
        if (_obstacle)
            _obstacle->object().SetActive(!_completed);
        for (SphereCollider* each : _colliders)
            if (each && _completed)
                each->SetEnabled(false);
    }

    std::vector<Ref<SphereCollider>> _colliders; // they go only when the game is loaded again
    Ref<NavigationObstacle> _obstacle;
    bool _completed = false;
};

COMPONENT(FluteTutorialBlockerHandler)
    .base<Saver>()
    .field("colliders", &FluteTutorialBlockerHandler::_colliders)
    .field("obstacle", &FluteTutorialBlockerHandler::_obstacle)
    .saved("completed", &FluteTutorialBlockerHandler::_completed);
