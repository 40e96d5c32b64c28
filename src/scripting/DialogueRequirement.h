#pragma once

#include <memory>
#include <vector>

/// A question about the state of the game that a designer asks in place: `{"type": "InventoryCount", "itemId":
/// "items/Pear", "minCount": 3}`. Dialogues, interactables and cutscenes hold lists of them.
class DialogueRequirement {
public:
    virtual ~DialogueRequirement() = default;
    virtual bool isSatisfied() const = 0;
};

using DialogueRequirements = std::vector<std::unique_ptr<DialogueRequirement>>;

/// Entries that are not set don't count.
bool IsAllSatisfied(const DialogueRequirements& requirements);
