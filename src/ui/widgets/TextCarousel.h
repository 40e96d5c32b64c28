#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/TweenSlot.h"

#include <string>

class Label;
class StandardButton;
struct ActionEvent;

/// One option of several, between two arrows. Pointers click the arrows; keyboards and gamepads stand on an
/// arrow and scroll. The option that was confirmed last is remembered: where scrolling alone doesn't confirm,
/// it comes back when the player leaves the arrows.
class TextCarousel : public Selectable {
public:
    Event<int> onIndexChanged;
    Event<> onSelect; // the carousel itself, by selection or pointer
    Event<> onDeselect;
    Event<TextCarousel&> onWaitNotSelected; // the player has left the arrows

    /// Whether a press of an arrow confirms what is shown. Else the owner does, with `UpdateClickedIndex`.
    bool useClickedIndex = true;

    int index() const { return _index; }
    const std::vector<std::string>& options() const { return _options; }
    Label* txtOption() const { return _txtOption; }
    StandardButton* btnArrowLeft() const { return _btnArrowLeft; }
    StandardButton* btnArrowRight() const { return _btnArrowRight; }
    /// In place of the base's: with both arrows.
    void SetInteractable(bool interactable);

    /// Shows the confirmed one, if any.
    void AddOptions(std::vector<std::string> options);
    void ClearOptions();
    void SetIndex(int index, bool invokeChange, bool setClickedIndex);
    void SetIndexWithoutNotify(int index);
    void UpdateClickedIndex() { _clickedIndex = _index; }
    /// What is shown stays when the player leaves the arrows.
    void SetKeepIndex(bool keep) { _keepIndex = keep; }

    /// One step, around the ends.
    void SetStepValue(int step, bool increaseClickedIndex);
    /// Larger letters while the player is at it.
    void HighlightOption(bool reset = false);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

private:
    friend struct Description<TextCarousel>;

    void OnClickArrow(bool isLeft);
    void OnSelectArrow(bool isLeft);
    void OnDeselectArrow(bool isLeft);
    void Scroll(bool isLeft);
    void ListenToScroll(bool isLeft, bool isListening);
    void RemoveListeners();
    Routine WaitCheckSelected();

    void BounceText();
    void RefreshShownValue();
    void ResetTextPositions();
    void MeasureRest();

    Ref<StandardButton> _btnArrowLeft;
    Ref<StandardButton> _btnArrowRight;
    Ref<Label> _txtOption;
    int _txtMoveDistance = 40; // that the text slides with each step

    int _index = 0;
    std::vector<std::string> _options;
    int _clickedIndex = -1; // none yet
    bool _keepIndex = false;
    bool _justClicked = false; // the arrow is about to be selected again
    bool _isStepping = false;
    float _anchoredPosX = 0; // of the text at rest
    bool _isRestKnown = false;
    Listening _toScroll[2];  // to the right, to the left
    RoutineSlot _waitRoutine;
    TweenSlot _scaleTween;
    TweenSlot _sideTween;
};
