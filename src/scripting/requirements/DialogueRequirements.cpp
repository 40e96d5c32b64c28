/*
 * Answers yes-or-no questions for dialogues, with each type giving its answer through isSatisfied
 * and holding nothing but its settings. Two types combine other questions; most of the rest ask a
 * scene object, a saved fact, the hero's level or the inventory afresh at each call. Questions
 * about a state compare it with a wanted status, and those about a number compare it with a
 * minimum and can turn the result round. A missing scene object or fact gives no, whichever answer
 * was wanted.
 */
#include "core/contracts/ComponentSetTrigger.h"
#include "core/save/SavedBoolReference.h"
#include "engine/object/Describe.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "scripting/DialogueRequirement.h"

// The questions that designers can ask in place, by their "type". Code never asks for them, so they have no header.
// Others stand beside what they ask about.

// ---- Of other questions ----

/// All of several questions.
struct AndRequirementList : DialogueRequirement {
    // The entries are themselves dialogue requirements, so lists of both kinds can be nested.
    bool isSatisfied() const override { return IsAllSatisfied(_and); }

    DialogueRequirements _and;
};
RECORD(AndRequirementList).base<DialogueRequirement>().field("and", &AndRequirementList::_and);

/// At least one of several.
struct OrRequirementList : DialogueRequirement {
    bool isSatisfied() const override
    {
        // An empty entry counts as not satisfied, and so does a list with no entries at all. The
        // search stops at the first question that holds.
        return std::any_of(_or.begin(), _or.end(),
                           [](const auto& each) { return each && each->isSatisfied(); });
    }

    DialogueRequirements _or;
};
RECORD(OrRequirementList).base<DialogueRequirement>().field("or", &OrRequirementList::_or);

/// Holds as it is, or never when it is inverted.
struct WasJustInDialogueRequirement : DialogueRequirement {
    // Asks nothing of any dialogue: the answer depends on the flag alone.
    bool isSatisfied() const override { return !_invert; }

    bool _invert = false;
};
RECORD(WasJustInDialogueRequirement)
    .base<DialogueRequirement>()
    .field("invert", &WasJustInDialogueRequirement::_invert);

// ---- Of the state of something ----

/// Whether something in the scene is complete.
struct CompletableRequirement : DialogueRequirement {
    enum class Status { NotCompleted, Completed };

    bool isSatisfied() const override
    {
        // Comparing with the wanted status covers both directions. When NotCompleted is wanted, an
        // incomplete object gives false == false and so a yes. Without an object the answer is no
        // even then, as there is nothing to ask.
        return _tuneReqactor && _tuneReqactor->isComplete() == (_status == Status::Completed);
    }

    Ref<ICompleteStateProvider> _tuneReqactor;
    // By default this asks that the thing is still incomplete; DialogueTrackerRequirement starts
    // from the opposite.
    Status _status = Status::NotCompleted;
};
ENUM_NAMES(CompletableRequirement::Status, {CompletableRequirement::Status::NotCompleted, "NotCompleted"},
           {CompletableRequirement::Status::Completed, "Completed"})
RECORD(CompletableRequirement)
    .base<DialogueRequirement>()
    .field("tuneReqactor", &CompletableRequirement::_tuneReqactor)
    .field("status", &CompletableRequirement::_status);

/// Whether a fact is true, such as one that a dialogue leaves behind.
struct DialogueTrackerRequirement : DialogueRequirement {
    enum class Status { NotCompleted, Completed };

    bool isSatisfied() const override
    {
        // The fact's truth is matched against the status: a fact that is false satisfies
        // NotCompleted and fails Completed. A missing tracker fails both.
        return _dialogueCompleteTracker &&
               _dialogueCompleteTracker->isSatisfied() == (_status == Status::Completed);
    }

    Ref<SavedBoolReference> _dialogueCompleteTracker;
    Status _status = Status::Completed;
};
ENUM_NAMES(DialogueTrackerRequirement::Status,
           {DialogueTrackerRequirement::Status::NotCompleted, "NotCompleted"},
           {DialogueTrackerRequirement::Status::Completed, "Completed"})
RECORD(DialogueTrackerRequirement)
    .base<DialogueRequirement>()
    .field("dialogueCompleteTracker", &DialogueTrackerRequirement::_dialogueCompleteTracker)
    .field("status", &DialogueTrackerRequirement::_status);

/// Whether a condition of the scene holds.
struct InteractionRequirement : DialogueRequirement {
    enum class Status { NotSatisfied, Satisfied };

    bool isSatisfied() const override
    {
        // With NotSatisfied this turns a scene condition round, so the scene needs no inverted
        // copy of it. A missing condition gives no for either status.
        return _interactionRequirement &&
               _interactionRequirement->isSatisfied() == (_status == Status::Satisfied);
    }

    Ref<IInteractionRequirement> _interactionRequirement;
    Status _status = Status::Satisfied;
};
ENUM_NAMES(InteractionRequirement::Status, {InteractionRequirement::Status::NotSatisfied, "NotSatisfied"},
           {InteractionRequirement::Status::Satisfied, "Satisfied"})
RECORD(InteractionRequirement)
    .base<DialogueRequirement>()
    .field("interactionRequirement", &InteractionRequirement::_interactionRequirement)
    .field("status", &InteractionRequirement::_status);

// ---- Of numbers ----

/// How many are near something.
struct DetectionRadius : DialogueRequirement {
    bool isSatisfied() const override
    {
        // The inequality flips the result when _lessThan is set. With a minimum of 3, a count of 3
        // passes normally and fails with _lessThan, while a count of 2 does the reverse. A missing
        // radius gives no in both cases.
        return _detectionRadius && (float(_detectionRadius->count()) >= _minCount) != _lessThan;
    }

    Ref<IDetectionRadius> _detectionRadius;
    // At the default of 0 a count of zero is already enough, unless _lessThan turns the answer
    // round.
    float _minCount = 0;
    bool _lessThan = false;
};
RECORD(DetectionRadius)
    .base<DialogueRequirement>()
    .field("detectionRadius", &DetectionRadius::_detectionRadius)
    .field("minCount", &DetectionRadius::_minCount)
    .field("lessThan", &DetectionRadius::_lessThan);

/// How inspired the hero is.
struct InspirationLevel : DialogueRequirement {
    bool isSatisfied() const override
    {
        // The level is compared as a float, so a minimum may lie between two levels: with 2.5,
        // level 2 fails and level 3 passes. _lessThan gives the exact opposite, so a level equal
        // to the minimum isn't less.
        return (float(InspirationLevelSettings::CurrentLevel()) >= _minLevel) != _lessThan;
    }

    float _minLevel = 0;
    bool _lessThan = false;
};
RECORD(InspirationLevel)
    .base<DialogueRequirement>()
    .field("minLevel", &InspirationLevel::_minLevel)
    .field("lessThan", &InspirationLevel::_lessThan);

/// How many of an item the hero has.
struct InventoryCount : DialogueRequirement {
    bool isSatisfied() const override
    {
        // With a minimum of 5 and _lessThan set, four items pass and five don't; without the flag
        // it is the other way round.
        return (float(InventorySaveDataManager::Count(_itemId)) >= _minCount) != _lessThan;
    }

    Ref<ItemId> _itemId;
    float _minCount = 0;
    bool _lessThan = false;
};
RECORD(InventoryCount)
    .base<DialogueRequirement>()
    .field("itemId", &InventoryCount::_itemId)
    .field("minCount", &InventoryCount::_minCount)
    .field("lessThan", &InventoryCount::_lessThan);

/// Whether the hero holds all of several items, none of them, or some but not all.
struct InventoryList : DialogueRequirement {
    struct Entry {
        Ref<ItemId> itemId;
        // Owning one is enough unless a larger number is set.
        float minCount = 1;
    };
    enum class Condition { None, Some, All };

    bool isSatisfied() const override
    {
        // Counts the entries that reach their own minimum, not the items themselves: ten of one
        // item still make a single entry held.
        auto held = std::count_if(_items.begin(), _items.end(), [](const Entry& each) {
            return float(InventorySaveDataManager::Count(each.itemId)) >= each.minCount;
        });
        // With three entries of which two are held, neither is true, which means Some. A list
        // without entries makes both true, so None and All hold for it and Some doesn't.
        bool isNone = held == 0, isAll = size_t(held) == _items.size();
        switch (_condition) {
        case Condition::None:
            return isNone;
        case Condition::All:
            return isAll;
        // This is Some. It needs at least two entries, because a single one is either held or not.
        default:
            return !isNone && !isAll;
        }
    }

    std::vector<Entry> _items;
    Condition _condition = Condition::None;
};
ENUM_NAMES(InventoryList::Condition, {InventoryList::Condition::None, "None"},
           {InventoryList::Condition::Some, "Some"}, {InventoryList::Condition::All, "All"})
RECORD(InventoryList::Entry)
    .field("itemId", &InventoryList::Entry::itemId)
    .field("minCount", &InventoryList::Entry::minCount);
RECORD(InventoryList)
    .base<DialogueRequirement>()
    .field("items", &InventoryList::_items)
    .field("condition", &InventoryList::_condition);
