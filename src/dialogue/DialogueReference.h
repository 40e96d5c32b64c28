#pragma once

#include "core/contracts/Contracts.h"
#include "core/messages/CharacterMessages.h"
#include "engine/object/Name.h"
#include "engine/object/SceneObject.h"
#include "presentation/pans/CameraPannerReference.h"

#include <string>
#include <vector>

bool HasDialogue(const std::string& guid);
using DialogueName = Name<"dialogue", HasDialogue>;

/// The objects of a scene that a dialogue needs where it is held.
struct DialogueObjectReferences {
    /// A name that the dialogue's tags use for a camera pan.
    struct CameraPanReference {
        std::string name;
        Ref<CameraPannerReference> cameraPanner;
    };

    /// Something that stands in for a character.
    struct CharacterOverride {
        CharacterIds character = CharacterIds::None;
        Ref<SceneObject> target;
        bool useCharacterHeight = true;       // the bubble floats as high above it as above the character
        bool isForFullscreenCutscene = false; // it is a place on the screen
    };

    std::vector<CameraPanReference> cameraPanners;
    std::vector<CharacterOverride> characterOverrides;
    std::vector<Ref<ITriggerEffect>> optionEffects;            // one for each answer
    std::vector<Ref<ITriggerEffect>> onTriggerDialogueEffects; // when it starts
};

/// How a scene names a dialogue: "Hello", or {"dialogueId": "Hello", "objectReferences": {...}}.
class DialogueReference {
public:
    DialogueReference() = default;
    explicit DialogueReference(std::string guid) : _dialogueId(std::move(guid)) {}

    const std::string& dialogueId() const { return _dialogueId; }
    const DialogueObjectReferences& objectReferences() const { return _objectReferences; }

private:
    friend struct Description<DialogueReference>;

    DialogueName _dialogueId;
    DialogueObjectReferences _objectReferences;
};
