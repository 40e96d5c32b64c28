/*
 * Answers whether something in a level may happen, going by other conditions, the inventory, the
 * screen or a distance. The list and the distance keep an answer worked out beforehand and raise
 * their event when it flips; the rest reckon it at the moment they are asked. The events carry no
 * answer, so whoever hears one has to ask isSatisfied() again.
 */
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "levels/screens/UIController.h"
#include "progress/inventory/InventorySaveDataManager.h"

// Conditions that designers place in a level. Code never asks for these components, so they have no header.

/// Satisfied while all, or so many, of its requirements are; does something each time it becomes so.
struct PartialRequirementList : Component, ICriticalAwake, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _isSatisfied; }
    Event<>& onChanged() override { return _onChanged; }

    void CriticalAwake() override
    {
        // Comes before listening, to find the starting state. As _isSatisfied begins as false, a
        // list that is already fulfilled here tells of it and triggers its effects at once.
        CheckStatus();
        for (const auto& each : _requirements)
            if (each)
                each->onChanged().Add(this, &PartialRequirementList::CheckStatus);
    }

    // Counts everything anew at each call, so a requirement that tells without having changed does
    // no harm.
    void CheckStatus()
    {
        auto count = std::count_if(_requirements.begin(), _requirements.end(),
                                   [](const auto& each) { return each && each->isSatisfied(); });
        // Two satisfied out of three will do for a count of 2, but not with _all, which ignores
        // the count. A count of 0 is reached even by an empty list.
        bool isSatisfied = _all ? IsAllSatisfied(_requirements) : count >= _requiredCount;
        if (_isSatisfied == isSatisfied)
            return;
        // Stored before the event, so that a listener who asks back gets the new answer.
        _isSatisfied = isSatisfied;
        _onChanged();
        // Reads the member again: if a listener has meanwhile brought about the opposite, the
        // effects stay out.
        if (_isSatisfied)
            TriggerAll(_effects);
    }

    bool _all = false;
    int _requiredCount = 0; // unless it needs all
    std::vector<Ref<INotifyingInteractionRequirement>> _requirements;
    std::vector<Ref<ITriggerEffect>> _effects;
    bool _isSatisfied = false;
    Event<> _onChanged;
};
COMPONENT(PartialRequirementList)
    .field("all", &PartialRequirementList::_all)
    .field("requiredCount", &PartialRequirementList::_requiredCount)
    .field("requirements", &PartialRequirementList::_requirements)
    .field("effects", &PartialRequirementList::_effects);

struct InventoryInteractionRequirement : Component, ICriticalAwake, INotifyingInteractionRequirement {
    bool isSatisfied() const override
    {
        return InventorySaveDataManager::HasItem(_itemId) &&
               InventorySaveDataManager::Count(_itemId) >= _requiredAmount;
    }
    Event<>& onChanged() override { return _onChanged; }

    void CriticalAwake() override
    {
        Messenger::AddListener<NInventoryItemUpdate, &InventoryInteractionRequirement::OnItemUpdate>(this);
    }

    void OnItemUpdate(NInventoryItemUpdate& message)
    {
        // Also tells when the answer stays the same, as when the count goes from 3 to 4 and 1 is
        // enough.
        if (message.itemId == _itemId)
            _onChanged();
    }

    Ref<ItemId> _itemId;
    int _requiredAmount = 1;
    Event<> _onChanged;
};
COMPONENT(InventoryInteractionRequirement)
    .needs("itemId", &InventoryInteractionRequirement::_itemId)
    .field("requiredAmount", &InventoryInteractionRequirement::_requiredAmount);

/// Satisfied while no dialogue fills the screen.
struct NotInDialogueRequirement : Component, IInteractionRequirement {
    // Has no event, so it can't stand in a PartialRequirementList.
    bool isSatisfied() const override { return !UIController::isInCriticalDialogue(); }
};
COMPONENT(NotInDialogueRequirement);

/// Satisfied while something is nearer than a distance, or else while it isn't.
struct ObjectDistanceRequirement : Component, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _satisfied; }
    Event<>& onChanged() override { return _onChanged; }

    void OnLateUpdate() override
    {
        // The last comparison turns the result over. At 3 with a limit of 5, it is satisfied
        // unless _greater is set; at exactly 5, only if it is set. Without an object it is
        // unsatisfied either way.
        bool isSatisfied = _object && (glm::distance(_object->transform().position(),
                                                     transform().position()) < _distance) != _greater;
        if (std::exchange(_satisfied, isSatisfied) != isSatisfied)
            _onChanged();
    }

    Ref<SceneObject> _object;
    float _distance = 0;
    bool _greater = false;
    bool _satisfied = false;
    Event<> _onChanged;
};
COMPONENT(ObjectDistanceRequirement)
    .needs("object", &ObjectDistanceRequirement::_object)
    .field("distance", &ObjectDistanceRequirement::_distance)
    .field("greater", &ObjectDistanceRequirement::_greater);

/// The opposite of another; satisfied without one.
struct InvertInteractionRequirement : Component, IInteractionRequirement {
    bool isSatisfied() const override { return !_requirement || !_requirement->isSatisfied(); }

    Ref<IInteractionRequirement> _requirement;
};
COMPONENT(InvertInteractionRequirement).field("requirement", &InvertInteractionRequirement::_requirement);

/// The same for those who want to hear when it changes.
struct InvertNotifyingInteractionRequirement : Component, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return !_requirement || !_requirement->isSatisfied(); }
    // Lends out the other's own event, since both flip together.
    Event<>& onChanged() override { return _requirement ? _requirement->onChanged() : _never; }

    Ref<INotifyingInteractionRequirement> _requirement;
    Event<> _never;
};
COMPONENT(InvertNotifyingInteractionRequirement)
    .field("requirement", &InvertNotifyingInteractionRequirement::_requirement);
