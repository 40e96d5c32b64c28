#pragma once

#include "core/utils/ObjectPool.h"
#include "engine/tween/TweenSlot.h"
#include "ui/buttons/StandardRadioButton.h"

#include <optional>
#include <string>

class DialogueSettings;
class FieldReader;
class RicherTextfield;

/// One answer. Its `index` is that of the answer.
class DialogueOptionButton : public StandardRadioButton {
public:
    RicherTextfield* textfield() const { return _txtLabel; }
    /// Clicks mean nothing for a moment: they are meant for the line before.
    void WaitForReader();

protected:
    void OnClick() override;

private:
    friend struct Description<DialogueOptionButton>;

    Ref<RicherTextfield> _txtLabel;
    double _clickableAt = 0;
};

/// The answers from which the player can choose one, as buttons below its object, with a mark beside the one that is
/// lit.
class DialogueOptionList : public Component {
public:
    Event<int> onClickOption; // once each time they are shown

    /// Lights the first one unless told not to.
    void SetData(const DialogueSettings& dialogue, bool lightsFirst = true);
    /// None without answers.
    DialogueOptionButton* first() const;
    /// Puts the mark beside the first one.
    void ResetArrow();

    void OnCreate() override;

private:
    friend struct Description<DialogueOptionList>;

    void Check(FieldReader& reader) const;
    bool isItsOwnButton() const;
    void OnOptionInstantiated(DialogueOptionButton& button);
    void OnClick(StandardButton& button);
    void OnHighlighted(StandardButton& button, bool isHighlighted);
    void OnSelected(StandardButton& button, bool isSelected);
    void ConnectOptions();
    void PositionArrow(StandardButton& button, bool isAnimating);

    Ref<DialogueOptionButton> _btnOptionTemplate;
    Ref<RectTransform> _optionArrow;

    std::optional<ObjectPool<DialogueOptionButton>> _btnOptionsPool;
    TweenSlot _arrowTween;
    bool _hasChosen = false;
};
