#pragma once

#include "core/messages/CharacterMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/canvas/layout/LayoutGroup.h"
#include "engine/event/Delegate.h"

#include <map>

class Character;

enum class DialogueEntryDirections { Left, Right };
ENUM_NAMES(DialogueEntryDirections, {DialogueEntryDirections::Left, "Left"},
           {DialogueEntryDirections::Right, "Right"})

/// A part of the full-screen dialogue that comes and goes as one: somebody's portrait, and what he has to say.
class DialogueBase : public Component {
public:
    /// Not there, at once.
    void Reset();
    void Hide();

protected:
    friend struct Description<DialogueBase>;

    void FadeIn(Delegate<> onStart, Delegate<> onComplete);
    /// Puts up the portrait, in the mood that it was in or in its usual one. None when there isn't any.
    Character* SetCharacterData(CharacterIds character, bool keepsMood);
    /// Gives the background the height that its content needs, as far as there is room, and answers it. Its parts
    /// stand that much farther apart than usual.
    float FitBackground(float extraSpacing = 0);

    CanvasGroup& canvasGroup();
    CanvasGroup& portraits() { return *_characterHolder; }
    DialogueEntryDirections direction() const { return _direction; }

private:
    Ref<VerticalLayoutGroup> _bubbleBackgroundGroup;
    Ref<CanvasGroup> _characterHolder;
    DialogueEntryDirections _direction = DialogueEntryDirections::Right; // on which side of the screen it is

    float _extraSpacing = 0;
    std::map<CharacterIds, Ref<Character>> _charactersPopulated;
};
