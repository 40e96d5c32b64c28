/*
 * Shows the answers to a dialogue as buttons and tells its listeners which one was chosen.
 * OnCreate has to come first, since it makes the pool from which SetData takes a button for each
 * answer. SetData then links the buttons for navigation and lights the first. What the player does
 * comes back through the buttons' events: a highlight selects a button, a selection moves the
 * arrow, and a click sends the button's index.
 */
#include "dialogue/DialogueOptionList.h"

#include "dialogue/DialogueSettings.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "input/navigation/CustomSelectable.h"
#include "text/richer/RicherTextfield.h"

#include <climits>

COMPONENT(DialogueOptionButton)
    .base<StandardRadioButton>()
    .needs("txtLabel", &DialogueOptionButton::_txtLabel);

COMPONENT(DialogueOptionList)
    .needs("btnOptionTemplate", &DialogueOptionList::_btnOptionTemplate)
    .needs("optionArrow", &DialogueOptionList::_optionArrow)
    .check(&DialogueOptionList::Check);

// ---- An answer ----

static constexpr float readingTime = 0.6f; // at least

void DialogueOptionButton::WaitForReader()
{
    // A button shown at 100.0 takes clicks from 100.6 on. SetData calls this at each showing, so a
    // reused button waits again.
    _clickableAt = Time::realNow() + readingTime;
}

void DialogueOptionButton::OnClick()
{
    // An early click is dropped, not kept for later.
    if (Time::realNow() >= _clickableAt)
        StandardRadioButton::OnClick();
}

// ---- All of them ----

/// Each button would be filled with buttons, without end.
bool DialogueOptionList::isItsOwnButton() const
{
    return _btnOptionTemplate && _btnOptionTemplate->object().GetInChildren<DialogueOptionList>(true);
}

void DialogueOptionList::Check(FieldReader& reader) const
{
    if (isItsOwnButton())
        reader.Problem("its btnOptionTemplate is a list of answers itself");
}

void DialogueOptionList::OnCreate()
{
    // Check only reports a list inside its own template, so the pool also has to start with 0
    // buttons here to end the chain.
    _btnOptionsPool.emplace(object(), *_btnOptionTemplate, isItsOwnButton() ? 0 : 10);
    // Added before Fill, so that the buttons made there are set up too.
    _btnOptionsPool->OnInstantiated.Add(this, &DialogueOptionList::OnOptionInstantiated);
    _btnOptionsPool->Fill();
}

void DialogueOptionList::OnOptionInstantiated(DialogueOptionButton& button)
{
    _optionArrow->object().SetSiblingIndex(INT_MAX); // drawn above all buttons
    button.SetGroupId("Options_" + std::to_string(instanceId()));
    button.onClickDirect.Add(this, &DialogueOptionList::OnClick);
    button.onSetHighlighted.Add(this, &DialogueOptionList::OnHighlighted);
    button.onSetSelected.Add(this, &DialogueOptionList::OnSelected);
}

void DialogueOptionList::SetData(const DialogueSettings& dialogue, bool lightsFirst)
{
    _hasChosen = false;
    _optionArrow->object().SetActive(false);
    _btnOptionsPool->Reset();
    for (const MigratedDialogueOptionData* option : dialogue.options()) {
        DialogueOptionButton& button = _btnOptionsPool->Spawn();
        // Spawn has already added the button, so the first one gets 1 - 1 = 0. ReplyTo counts the
        // answers in the same way.
        button.index = int(_btnOptionsPool->actives().size()) - 1;
        button.object().SetSiblingIndex(button.index);
        button.textfield()->SetText(option->GetText(dialogue));
        button.textfield()->RevealAllText();
        button.SetInteractable(true);
        button.SetEnabled(true);
        button.WaitForReader();
    }
    ConnectOptions();
    if (DialogueOptionButton* button = first())
        button->SetSelected(lightsFirst);
}

/// Up and down lead to the next one, and nothing leads away from them.
void DialogueOptionList::ConnectOptions()
{
    using enum NavigationDirections;
    const std::vector<Ref<DialogueOptionButton>>& buttons = _btnOptionsPool->actives();
    for (size_t i = 0; i < buttons.size(); ++i) {
        CustomSelectable& each = buttons[i]->selectable();
        // Starts with all sides closed and opens those with a neighbour: of three buttons, the
        // first keeps Down, the second both and the last Up. A single one keeps none.
        int closed = int(Everything);
        // A reused button may still point to its neighbours from an earlier showing.
        each.ClearFallbacks();
        if (i > 0) {
            each.SetFallback(Up, {&buttons[i - 1]->selectable()});
            closed &= ~int(Up);
        }
        if (i + 1 < buttons.size()) {
            each.SetFallback(Down, {&buttons[i + 1]->selectable()});
            closed &= ~int(Down);
        }
        each.DisableNavigation(NavigationDirections(closed));
    }
}

DialogueOptionButton* DialogueOptionList::first() const
{
    return _btnOptionsPool->actives().empty() ? nullptr : _btnOptionsPool->actives().front().get();
}

// ---- What the player does ----

void DialogueOptionList::OnClick(StandardButton& button)
{
    // The first click finds false and leaves true behind. A second one, even on another answer, is
    // ignored until SetData runs again.
    if (!std::exchange(_hasChosen, true))
        onClickOption(button.index);
}

/// The one under the pointer is lit in place of the last one.
void DialogueOptionList::OnHighlighted(StandardButton& button, bool isHighlighted)
{
    // The end of a highlight changes nothing, so the last one stays lit.
    if (isHighlighted)
        button.SetSelected(true);
}

void DialogueOptionList::OnSelected(StandardButton& button, bool isSelected)
{
    if (isSelected)
        PositionArrow(button, true);
}

// ---- The mark ----

void DialogueOptionList::ResetArrow()
{
    if (DialogueOptionButton* button = first())
        PositionArrow(*button, false);
}

void DialogueOptionList::PositionArrow(StandardButton& button, bool isAnimating)
{
    auto corners = button.rectTransform().worldCorners();
    Vector3 place = _optionArrow->transform().position();
    // Halfway between the two corners: 100 and 140 give 120. The arrow keeps its own x and z.
    place.y = (corners[0].y + corners[1].y) / 2;
    _optionArrow->object().SetActive(true);
    // An older tween would go on pulling the arrow towards its former goal, even after a jump.
    _arrowTween.Kill();
    if (isAnimating)
        _arrowTween = Tween::Move(_optionArrow->transform(), place, 0.2f, Tween::Y)
                          .SetEase(Ease::InOutExpo)
                          .SetRealTime();
    else
        _optionArrow->transform().SetPosition(place);
}
