#include "screens/menu/SlotsMenu.h"

#include "core/messages/ScreenMessages.h"
#include "core/save/SaveManager.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/menu/MainMenuPanel.h"
#include "text/localisation/LocalisationSettings.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(Slot)
    .needs("txtTitle", &Slot::_txtTitle)
    .needs("txtDate", &Slot::_txtDate)
    .field("newGameText", &Slot::_newGameText)
    .field("savePrefixText", &Slot::_savePrefixText);

COMPONENT(SlotsMenu).needs("saveSlots", &SlotsMenu::_saveSlots).needs("mainMenu", &SlotsMenu::_mainMenu);

// ---- An entry ----

void Slot::OnCreate()
{
    Messenger::AddPersistentListener<NLocalisationChange, &Slot::OnLocalisationChange>(this);
}

StandardButton& Slot::button() const
{
    auto* button = Get<StandardButton>();
    return button ? *button : object().Add<StandardButton>();
}

void Slot::SetIndex(int index, bool hideIfNoData)
{
    _index = index;
    SaveManager::LoadSlotData(index, [&](bool isFound, const Json& data) {
        _hasSaveData = isFound;
        _date = data["saveSlot"]["Date"].AsText();
    });
    _isTaken = PersistentDataManager::HasFile(SaveManager::GetSlotName(index), true);
    object().SetActive(hasSaveData() || !hideIfNoData);
    ShowTexts();
}

void Slot::OnLocalisationChange()
{
    if (isActiveAndEnabled())
        ShowTexts();
}

void Slot::ShowTexts()
{
    _txtTitle->SetText(hasSaveData() ? _savePrefixText.text() + std::to_string(_index + 1)
                                     : _newGameText.text());
    _txtDate->SetText(_date);
    _txtDate->object().SetActive(hasSaveData());
}

// ---- The list ----

void SlotsMenu::SetUpSlots()
{
    for (size_t i = 0; i < _saveSlots.size(); ++i) {
        Slot& slot = *_saveSlots[i];
        slot.SetIndex(int(i), !isNewGameMenu);
        slot.button().Initialise();
        slot.button().SetInteractable(true);
        if (_isAlreadySetUp)
            continue;
        slot.button().onClickDirect.Add(this, &SlotsMenu::OnClickSlot);
        slot.button().onSetSelected.Add(this, &SlotsMenu::OnSelectSlot);
    }
    _isAlreadySetUp = true;
}

int SlotsMenu::firstSlotWithData() const
{
    for (size_t i = 0; i < _saveSlots.size(); ++i)
        if (HasSlotData(int(i)))
            return int(i);
    return -1;
}

bool SlotsMenu::HasSlotData(int index) const
{
    return index >= 0 && index < int(_saveSlots.size()) && _saveSlots[index]->hasSaveData();
}

bool SlotsMenu::isAnyTaken() const
{
    return std::any_of(_saveSlots.begin(), _saveSlots.end(),
                       [](const Ref<Slot>& each) { return each->isTaken(); });
}

/// For a new game the first free one, if any: nobody writes over a tale by just going on.
void SlotsMenu::SetFirstSelectable()
{
    const Slot* first = nullptr;
    for (const Ref<Slot>& each : _saveSlots) {
        each->button().SetSelected(false);
        bool isBetter = !first || (isNewGameMenu && first->isTaken() && !each->isTaken());
        if (each->object().activeSelf() && isBetter)
            first = each.get();
    }
    if (!first)
        return;
    first->button().SetInteractable(true);
    first->button().SetSelected(true);
    if (EventSystem* events = EventSystem::current())
        events->Select(&first->object());
}

void SlotsMenu::OnSelectSlot(StandardButton& button, bool isSelected)
{
    if (!isSelected || _prevSelect == &button)
        return;
    Messenger::Dispatch(NMainMenuBtnSelected{});
    _prevSelect = &button;
}

void SlotsMenu::OnClickSlot(StandardButton& button)
{
    Messenger::Dispatch(NButtonClicked{});
    const Slot& slot = *button.Get<Slot>();
    if (!isNewGameMenu && slot.hasSaveData())
        _mainMenu->ContinueGame(slot.index());
    else if (slot.isTaken())
        AskToOverwrite(slot.index());
    else
        _mainMenu->LoadNewGame(slot.index());
}

void SlotsMenu::AskToOverwrite(int index)
{
    auto* alert = UIController::Find<AlertPanel>();
    if (!alert)
        return; // nothing is replaced unasked
    for (const Ref<Slot>& each : _saveSlots)
        each->button().SetInteractable(false);
    alert->TriggerAlert(AlertTypes::Overwrite_Save_Slot,
                        {this, [this, index] { _mainMenu->LoadNewGame(index); }},
                        {_mainMenu.get(), &MainMenuPanel::HideSlots});
}
