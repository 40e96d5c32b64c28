#pragma once

#include "engine/event/Event.h"
#include "engine/object/Component.h"

#include <vector>

class DialogueSettings;
class Label;
class MigratedDialogueEntryData;
class RectTransform;
class RicherTextButton;
class RicherTextfield;
enum class CharacterIds : int;

/// On which side of a list of lines a portrait stands.
enum class DialogueDirection { Left, Right };

// Dialogues as a list, one row below the other.
namespace Dialogue {

class DialogueEntry : public Component {
public:
    Event<> onShowTextComplete;

    void SetData(const MigratedDialogueEntryData& data, DialogueSettings& dialogue);
    void SetDirection(DialogueDirection direction);
    RicherTextfield& textfield() const { return *_textfield; }

    void OnCreate() override;

private:
    friend struct Description<DialogueEntry>;

    Ref<RectTransform> _characterHolder;
    Ref<Label> _characterNameBubble;
    Ref<RicherTextfield> _textfield;
};

/// The answers. There are as many buttons as it was built with.
class DialogueOptions : public Component {
public:
    Event<int> onClickOption;

    void SetData(CharacterIds character, const DialogueSettings& dialogue);
    void SetDirection(DialogueDirection direction);

    void OnCreate() override;

private:
    friend struct Description<DialogueOptions>;

    Ref<RectTransform> _characterHolder;
    Ref<Label> _characterName;
    std::vector<Ref<RicherTextButton>> _btnOptions;
};

} // namespace Dialogue
