/*
 * Fills the bag with a pooled slot for each item to be shown, and displays the texts of the
 * selected one. Initialise makes the pool, so it must run before the first show; FillList then
 * returns the old slots and spawns new ones at each show. A slot keeps its item's name and
 * description and hands them to the panel on selection, when the panel also restricts the main
 * tabs; deselection resets them.
 */
#include "screens/tabs/InventoryPanel.h"

#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "input/navigation/CustomSelectable.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"
#include "screens/tabs/MainTabs.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/localisation/LocalisationTextLabel.h"
#include "ui/buttons/StandardButton.h"
#include "ui/layout/ScrollByNavigate.h"

COMPONENT(InventorySlot)
    .needs("icon", &InventorySlot::_icon)
    .needs("txtCounter", &InventorySlot::_txtCounter)
    .needs("frame", &InventorySlot::_frame)
    .needs("btn", &InventorySlot::_btn);

COMPONENT(InventoryPanel)
    .base<TabBasePanel>()
    .needs("scrollItems", &InventoryPanel::_scrollItems)
    .needs("title", &InventoryPanel::_title)
    .needs("description", &InventoryPanel::_description)
    .needs("itemTemplate", &InventoryPanel::_itemTemplate);

// ---- An item ----

void InventorySlot::OnCreate()
{
    _frame->SetActive(false);
    _btn->onClickDirect.Add(this, [](StandardButton& button) {
        button.SetSelected(true);
        button.selectable().Select();
    });
}

bool InventorySlot::UpdateContent(const ItemId& item, int count, InventoryPanel& panel)
{
    const ItemInventoryData& data = item.inventoryData();
    // Checked before anything is written; the false answer makes FillList return the slot to the
    // pool.
    if (!data.sprite)
        return false;
    // OnSelect and OnDeselect use this unchecked, so a slot must have been filled before the
    // player can reach it.
    _panel = &panel;
    _icon->SetSprite(data.sprite);
    _txtCounter->SetText(std::to_string(count));
    _itemName = data.title.text();
    _itemDescription = data.description.text();
    return true;
}

void InventorySlot::OnSelect()
{
    _frame->SetActive(true);
    _panel->SetText(_itemName, _itemDescription);
    _panel->OnAnyItemSelected();
    Messenger::Dispatch(NButtonSelected{});
}

void InventorySlot::OnDeselect()
{
    _frame->SetActive(false);
    _panel->OnAnyItemDeselected();
}

// ---- The bag ----

void InventoryPanel::Initialise()
{
    // A second run would replace the pool and listen to onLoad twice.
    if (isInitialised())
        return;
    TabBasePanel::Initialise();
    SceneObject& list = _scrollItems->content()->object();
    // Goes through a copy, since destroying a child changes the list itself. It comes before the
    // pool is filled, or the pool's own slots would be destroyed too.
    for (SceneObject* example : std::vector(list.children()))
        DestroyNow(example);
    _itemPool.emplace(list, *_itemTemplate, 5);
    _itemPool->Fill();
    PersistentDataManager::onLoad().Add(this, &InventoryPanel::ForgetItem);
}

void InventoryPanel::OnShowStart()
{
    TabBasePanel::OnShowStart();
    FillList();
}

void InventoryPanel::FillList()
{
    // Asks for the active slots anew in each round, as every Despawn changes them.
    while (!_itemPool->actives().empty())
        _itemPool->Despawn(*_itemPool->actives().back());
    int place = 0;
    InventorySaveDataManager::ForeachItem([&](ItemId* item, int count) {
        if (!item->inventoryData().showInInventory)
            return;
        InventorySlot& slot = _itemPool->Spawn();
        slot.button().Initialise();
        slot.button().SetInteractable(true);
        // Spawned slots may stand anywhere in the list, so each is moved to its item's place: the
        // first item shown gets 0, the next 1.
        slot.object().SetSiblingIndex(place++);
        if (!slot.UpdateContent(*item, count, *this))
            _itemPool->Despawn(slot);
    });
    if (auto* scrolling = _scrollItems->Get<ScrollByNavigate>())
        scrolling->AddListeners();
}

void InventoryPanel::OnShowComplete()
{
    TabBasePanel::OnShowComplete();
    Messenger::Dispatch(NLastPanelOpen{.panel = this});
    // Ends what an earlier show may have left, so that one click on the close button isn't
    // answered twice.
    _whileShown.End();
    if (_btnClose)
        _whileShown.To(_btnClose->onClickDirect, this, &InventoryPanel::OnClickClose);
}

void InventoryPanel::OnHideStart()
{
    _whileShown.End();
    TabBasePanel::OnHideStart();
}

void InventoryPanel::OnClickClose(StandardButton&)
{
    Close();
}

/// Once each time that it is shown.
void InventoryPanel::Close()
{
    // Comes first, so that further clicks on the close button during the closing don't cancel
    // again.
    _whileShown.End();
    UIController::instance()->OnCancel(false);
}

// The text for the label's own localisation key, or an empty one when the label has no such
// component.
static std::string AuthoredText(const Label& label)
{
    auto* authored = label.Get<LocalisationTextLabel>();
    return authored ? LocalisationSettings::GetTextValue(authored->key(), true) : "";
}

/// It was another game's.
void InventoryPanel::ForgetItem()
{
    // Puts back the labels' own texts, so that the item last selected before loading is no longer
    // described.
    SetText(AuthoredText(*_title), AuthoredText(*_description));
}

void InventoryPanel::SetText(const std::string& itemName, const std::string& itemDescription)
{
    _title->SetText(itemName);
    _description->SetText(itemDescription);
}

void InventoryPanel::OnAnyItemSelected()
{
    // The panel may stand without a bar of tabs. With one, the other tabs are closed to a gamepad
    // while the player is at an item.
    if (mainTabs())
        mainTabs()->SetOnlyOneInteractable(*this);
}

void InventoryPanel::OnAnyItemDeselected()
{
    ResetTabs();
}
