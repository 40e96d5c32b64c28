/*
 * Links objects placed in a level with the status of quest tasks, in both directions. The
 * questions look the status up when asked, through StatusOf or IsDone, and store no answer of
 * their own. The deeds change it through QuestManager::SetQuestTaskStatus when the hero enters a
 * volume, when the level starts or when a trigger effect fires. The two sides never call each
 * other and meet only in the task's status.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/StoryMessages.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "progress/quests/TaskCompletion.h"
#include "scripting/DialogueRequirement.h"

// What a level asks of quests, and what it does to them. Code never asks for these, so they have no header.

static QuestTaskStatus StatusOf(const QuestAndTaskReference& task)
{
    return QuestSaveDataManager::GetQuestTaskStatus(task);
}

// ---- Questions ----

/// How far a quest's task is.
struct QuestStatus : DialogueRequirement {
    // The inversion is a plain comparison of two bools: with _status Completed and _invert set, a
    // completed task gives true != true, so false, and a task at any other status passes.
    bool isSatisfied() const override { return (StatusOf(_quest) == _status) != _invert; }

    QuestAndTaskReference _quest;
    QuestTaskStatus _status = QuestTaskStatus::Locked;
    bool _invert = false;
};

RECORD(QuestStatus)
    .base<DialogueRequirement>()
    .field("quest", &QuestStatus::_quest)
    .field("status", &QuestStatus::_status)
    .field("invert", &QuestStatus::_invert);

struct QuestInteractionRequirement : Component, IInteractionRequirement {
    bool isSatisfied() const override { return IsDone(_questRef); }

    QuestAndTaskReference _questRef;
};

COMPONENT(QuestInteractionRequirement).field("questRef", &QuestInteractionRequirement::_questRef);

/// The same for those who want to hear when it changes.
struct QuestChangedNotifier : Component, ICriticalAwake, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return IsDone(_taskReference) != _invertSatisfied; }
    Event<>& onChanged() override { return _onChanged; }

    void CriticalAwake() override
    {
        // A change sent before this listener exists costs only a notice, not a wrong answer, since
        // isSatisfied asks IsDone anew at each call.
        Messenger::AddListener<NQuestTaskStatusChanged, &QuestChangedNotifier::OnTaskChanged>(this);
    }

    void OnTaskChanged(NQuestTaskStatusChanged& message)
    {
        // The message carries quest and task apart, so they are joined into one reference to
        // compare; message.quest must not be null. Any status message for that task gets through,
        // even if isSatisfied still gives the same answer, so listeners have to ask again.
        if (QuestAndTaskReference{message.quest->guid(), message.taskGuid} == _taskReference)
            _onChanged();
    }

    QuestAndTaskReference _taskReference;
    bool _invertSatisfied = false;
    Event<> _onChanged;
};

COMPONENT(QuestChangedNotifier)
    .field("taskReference", &QuestChangedNotifier::_taskReference)
    .field("invertSatisfied", &QuestChangedNotifier::_invertSatisfied);

// ---- Deeds ----

/// Each time that the hero comes.
struct QuestTaskTrigger : HeroVolume<> {
    void OnHeroEnter() override { QuestManager::SetQuestTaskStatus(_taskReference, _status, false); }

    QuestAndTaskReference _taskReference;
    // Left unset in the level, this makes the volume set the task to Locked.
    QuestTaskStatus _status = QuestTaskStatus::Locked;
};

COMPONENT(QuestTaskTrigger)
    .field("taskReference", &QuestTaskTrigger::_taskReference)
    .field("status", &QuestTaskTrigger::_status);

/// As the level begins, without a word on the screen.
struct SetQuestStatusOnStart : Component, IOrvanelBehaviour {
    struct QuestElement {
        QuestAndTaskReference task;
        QuestTaskStatus status = QuestTaskStatus::Locked;
    };

    Routine ManualStart() override
    {
        // The elements are applied in list order with no wait between them; an empty list changes
        // nothing.
        for (const QuestElement& each : _quests)
            QuestManager::SetQuestTaskStatus(each.task, each.status, true);
        // Nothing is waited for, but this makes the function a coroutine, which is what gives the
        // caller its Routine.
        co_return;
    }

    std::vector<QuestElement> _quests;
};

RECORD(SetQuestStatusOnStart::QuestElement)
    .field("task", &SetQuestStatusOnStart::QuestElement::task)
    .field("status", &SetQuestStatusOnStart::QuestElement::status);
COMPONENT(SetQuestStatusOnStart).field("quests", &SetQuestStatusOnStart::_quests);

struct CompleteQuestTaskTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        QuestManager::SetQuestTaskStatus(_questTask, QuestTaskStatus::Completed, false);
    }
    // A reset leaves the quest alone: the completed task is not taken back.
    void ResetToState(bool) override {}

    QuestAndTaskReference _questTask;
};

COMPONENT(CompleteQuestTaskTriggerEffect)
    .field("questTask", &CompleteQuestTaskTriggerEffect::_questTask)
    .call("Trigger", &CompleteQuestTaskTriggerEffect::Trigger);
