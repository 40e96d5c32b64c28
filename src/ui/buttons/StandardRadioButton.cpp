/*
 * Keeps lists of radio buttons by group id, so that selecting one deselects the rest. A click runs
 * the usual click of the base and then SetSelected, which walks the group.
 */
#include "ui/buttons/StandardRadioButton.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "input/navigation/CustomSelectable.h"

#include <map>

COMPONENT(StandardRadioButton).base<StandardButton>().field("groupId", &StandardRadioButton::_groupId);

static PerRun<std::map<std::string, std::vector<Ref<StandardRadioButton>>>> groups;

void StandardRadioButton::Initialise()
{
    if (isInitialised())
        return;
    StandardButton::Initialise();
    _isAutoEnablingAfterClick = false;
    if (!_groupId.empty())
        SetGroupId(_groupId);
    SetSelected(isSelected());
}

void StandardRadioButton::SetGroupId(std::string id)
{
    _groupId = std::move(id);
    (*groups)[_groupId].push_back(this);
}

void StandardRadioButton::SetSelected(bool isSelected, bool)
{
    StandardButton::SetSelected(isSelected);
    if (!isSelected)
        return;
    std::vector<Ref<StandardRadioButton>>& group = (*groups)[_groupId];
    std::erase_if(group, [](const auto& each) { return !each; });
    // Walks a copy, since the handlers that each call sets off may add to the group. The calls
    // pass false and return early above, so they don't walk it again.
    for (const Ref<StandardRadioButton>& each : std::vector(group.rbegin(), group.rend()))
        if (each && each != this)
            each->SetSelected(false, true);
}

void StandardRadioButton::OnClick()
{
    if (!selectable().interactable())
        return;
    StandardButton::OnClick();
    // Comes after the base click, so that the Selected look replaces Clicked.
    SetSelected(true);
}
