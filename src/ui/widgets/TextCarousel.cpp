/*
 * Steps through a list of texts and keeps two positions: the option shown and the one last
 * confirmed. A pointer's click steps and confirms at once. With other devices, selecting an arrow
 * starts listening to its scroll action, and each scroll steps and then raises the arrow's click
 * event. Leaving an arrow starts a short wait, after which the confirmed option returns unless the
 * shown one is to be kept. Every change of the index ends in a refresh that puts the text back at
 * rest, and only then does a slide begin.
 */
#include "ui/widgets/TextCarousel.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(TextCarousel)
    .base<Selectable>()
    .needs("btnArrowLeft", &TextCarousel::_btnArrowLeft)
    .needs("btnArrowRight", &TextCarousel::_btnArrowRight)
    .needs("txtOption", &TextCarousel::_txtOption)
    .field("txtMoveDistance", &TextCarousel::_txtMoveDistance)
    .field("useClickedIndex", &TextCarousel::useClickedIndex);

static bool IsPointerInHand()
{
    // Asked anew at each click, so a change of device counts from the next press on.
    return IsPointer(Messenger::Ask<QConsoleType>().controllerType);
}

void TextCarousel::OnCreate()
{
    for (bool isLeft : {true, false}) {
        StandardButton* arrow = isLeft ? _btnArrowLeft : _btnArrowRight;
        arrow->onClickDirect.Add(this, [this, isLeft](StandardButton&) { OnClickArrow(isLeft); });
        // An arrow without this component can still be clicked, but it never starts to listen for
        // scrolling.
        if (auto* selectable = arrow->Get<SelectableNotifying>()) {
            selectable->onSelected.Add(this, [this, isLeft](Transform&) { OnSelectArrow(isLeft); });
            selectable->onDeselected.Add(this, [this, isLeft](Transform&) { OnDeselectArrow(isLeft); });
        }
    }
}

void TextCarousel::OnEnable()
{
    Selectable::OnEnable();
    MeasureRest();
}

void TextCarousel::OnDisable()
{
    Selectable::OnDisable();
    // This also stops a pending wait, so a disabled carousel doesn't jump back to the confirmed
    // option later.
    RemoveListeners();
}

void TextCarousel::SetInteractable(bool interactable)
{
    for (StandardButton* arrow : {_btnArrowLeft.get(), _btnArrowRight.get()})
        arrow->SetInteractable(interactable);
    Selectable::SetInteractable(interactable);
}

// ---- Options ----

void TextCarousel::AddOptions(std::vector<std::string> options)
{
    _options = std::move(options);
    // The confirmed index is clamped for display only. With 3 confirmed and two new options, index
    // 1 is shown while 3 stays remembered for a longer list.
    SetIndexWithoutNotify(_clickedIndex >= 0 ? _clickedIndex : _index);
}

void TextCarousel::ClearOptions()
{
    _options.clear();
    // The confirmed index is left alone, so options added afterwards can bring it back.
    SetIndexWithoutNotify(0);
}

void TextCarousel::SetIndex(int index, bool invokeChange, bool setClickedIndex)
{
    // Listeners run before the index is stored: they must use the argument, as index() still
    // returns the previous option.
    if (invokeChange)
        onIndexChanged(index);
    SetIndexWithoutNotify(index);
    if (setClickedIndex)
        UpdateClickedIndex();
}

void TextCarousel::SetIndexWithoutNotify(int index)
{
    // The upper bound is applied first, so that an empty list, whose last index is -1, still gives
    // 0.
    _index = std::max(0, std::min(index, int(_options.size()) - 1));
    RefreshShownValue();
}

void TextCarousel::SetStepValue(int step, bool increaseClickedIndex)
{
    // The flag is lowered again by the refresh inside SetIndex. It therefore turns away a step
    // requested by a listener of onIndexChanged, but not a quick second step during the slide.
    if (_isStepping || _options.empty())
        return;
    // A slide still under way is completed first, so that the new one starts from rest.
    _sideTween.Finish();
    _isStepping = true;
    int count = int(_options.size()), index = _index + step;
    // Wraps around: with three options, a step of 1 from index 2 gives 3 and so 0, and a step of
    // -1 from 0 gives 2. A larger step past an end also lands on the opposite end, without
    // carrying the remainder.
    SetIndex(index < 0 ? count - 1 : index >= count ? 0 : index, true, false);
    if (increaseClickedIndex) {
        if (useClickedIndex)
            UpdateClickedIndex();
        _justClicked = true;
    }
    RectTransform& text = _txtOption->rectTransform();
    // The new text slides away from rest and is put back on completion. With rest at 0 and a
    // distance of 40, a step of -1 slides it to -40.
    Vector2 goal(_anchoredPosX + float(step * _txtMoveDistance), text.anchoredPosition().y);
    _sideTween = Tween::Value(&text, &RectTransform::anchoredPosition, &RectTransform::SetAnchoredPosition,
                              goal, 0.15f)
                     .SetEase(Ease::InOutExpo)
                     .SetRealTime()
                     .OnComplete(this, &TextCarousel::RefreshShownValue);
}

// ---- The arrows ----

void TextCarousel::OnClickArrow(bool isLeft)
{
    // A pointer confirms whatever useClickedIndex says. For other devices the step has already
    // been made by Scroll, so a press may only confirm.
    if (IsPointerInHand()) {
        SetStepValue(isLeft ? -1 : 1, false);
        UpdateClickedIndex();
        BounceText();
    } else if (useClickedIndex) {
        UpdateClickedIndex();
    }
    _justClicked = true;
    Messenger::Dispatch(NTextCarouselBtn{.isLeftClicked = isLeft});
}

void TextCarousel::OnSelectArrow(bool isLeft)
{
    // The flag is used up here: one selection after a click is skipped, and the next counts again.
    if (std::exchange(_justClicked, false))
        return;
    // On the first visit, what is shown becomes the option to return to.
    if (_clickedIndex == -1)
        UpdateClickedIndex();
    ListenToScroll(isLeft, true);
}

void TextCarousel::OnDeselectArrow(bool isLeft)
{
    _justClicked = false;
    ListenToScroll(isLeft, false);
    // Moving from one arrow to the other also deselects, so whether the player has really left is
    // decided after a wait.
    _waitRoutine.Start(this, WaitCheckSelected());
}

void TextCarousel::Scroll(bool isLeft)
{
    StandardButton& arrow = isLeft ? *_btnArrowLeft : *_btnArrowRight;
    EventSystem* events = EventSystem::current();
    if (!events || events->selected() != &arrow.object())
        return ListenToScroll(isLeft, false); // a click locked the arrow, so that it couldn't tell of its end
    SetStepValue(isLeft ? -1 : 1, false);
    // Raised after the step, so that OnClickArrow confirms the new index and not the old one.
    arrow.onClickDirect(arrow);
}

void TextCarousel::ListenToScroll(bool isLeft, bool isListening)
{
    // Ending the old subscription first keeps at most one for each arrow, however often it is
    // selected. The bool serves as the array index: 0 is right, 1 is left.
    _toScroll[isLeft].End();
    if (!isListening || !InputManager::hasInstance())
        return;
    UIActions& ui = InputManager::instance()->input()->UI;
    InputAction& action = isLeft ? ui.SelectableScrollLeft : ui.SelectableScrollRight;
    _toScroll[isLeft].To(action.performed, this, [this, isLeft](const ActionEvent&) { Scroll(isLeft); });
}

void TextCarousel::RemoveListeners()
{
    ListenToScroll(true, false);
    ListenToScroll(false, false);
    _waitRoutine.Stop();
}

Routine TextCarousel::WaitCheckSelected()
{
    co_await EndOfFrame{};
    // Real time, so the wait also ends while the game is paused.
    co_await RealSeconds{0.1f};
    for (StandardButton* arrow : {_btnArrowLeft.get(), _btnArrowRight.get()})
        if (arrow->isSelected())
            co_return;
    if (!_keepIndex)
        SetIndex(_clickedIndex, true, false);
    onWaitNotSelected(*this);
    // Read again after the event, because a listener may have called SetKeepIndex in the meantime.
    if (_keepIndex)
        RemoveListeners();
}

// ---- The text ----

void TextCarousel::HighlightOption(bool reset)
{
    _scaleTween =
        Tween::Scale(_txtOption->transform(), reset ? 1 : 1.25f, 0.2f).SetEase(Ease::OutQuart).SetRealTime();
}

void TextCarousel::BounceText()
{
    // Killed before the scale is set, or the running tween could write over it. A highlight shares
    // this slot, so its enlargement is dropped too.
    _scaleTween.Kill();
    _txtOption->transform().SetLocalScale(Vector3(1)); // where a bounce that was cut off began
    _scaleTween = Tween::Scale(_txtOption->transform(), 0.8f, 0.05f)
                      .SetLoops(2, true)
                      .SetEase(Ease::OutQuart)
                      .SetRealTime();
}

void TextCarousel::RefreshShownValue()
{
    _txtOption->SetText(_options.empty() ? "----" : _options[_index]);
    ResetTextPositions();
}

void TextCarousel::ResetTextPositions()
{
    // The slide has to end before the position is set, otherwise it would go on moving the text
    // away from rest.
    _sideTween.Finish();
    _isStepping = false;
    MeasureRest();
    RectTransform& text = _txtOption->rectTransform();
    text.SetAnchoredPosition({_anchoredPosX, text.anchoredPosition().y});
}

void TextCarousel::MeasureRest()
{
    // Measured once, since later the text may be in the middle of a slide. Both OnEnable and the
    // first refresh lead here, whichever comes earlier.
    if (!std::exchange(_isRestKnown, true))
        _anchoredPosX = std::abs(_txtOption->rectTransform().anchoredPosition().x);
}

// ---- The carousel itself ----

void TextCarousel::OnSelect()
{
    Selectable::OnSelect();
    onSelect();
}

void TextCarousel::OnDeselect()
{
    Selectable::OnDeselect();
    onDeselect();
}

// Hovering raises the same event as a selection, so listeners can hear it twice and should bear
// that.
void TextCarousel::OnPointerEnter(const PointerEvent& event)
{
    Selectable::OnPointerEnter(event);
    onSelect();
}

void TextCarousel::OnPointerExit(const PointerEvent& event)
{
    Selectable::OnPointerExit(event);
    onDeselect();
}
