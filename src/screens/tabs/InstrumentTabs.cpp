/*
 * Runs the bag's row of instruments and the text about the one shown. A slot reports its tune when
 * it is selected; InstrumentTabs passes that to InstrumentsSet, which keeps the index of the
 * entry, and then writes the title and description of the item it answers with. A click does the
 * same and also changes the hero's tune. Which slots are filled is read anew each time the
 * inventory starts to show.
 */
#include "screens/tabs/InstrumentTabs.h"

#include "core/messages/ScreenMessages.h"
#include "core/messages/TuneMessages.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "input/navigation/CustomSelectable.h"
#include "player/PlayerCharacter.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"
#include "progress/inventory/UIGameplayData.h"
#include "screens/tabs/InventoryPanel.h"
#include "ui/buttons/StandardButton.h"

RECORD(InstrumentInfo).field("tune", &InstrumentInfo::tune).field("itemId", &InstrumentInfo::itemId);

COMPONENT(InstrumentOnSlot)
    .field("tune", &InstrumentOnSlot::_tune)
    .needs("image", &InstrumentOnSlot::_image)
    .needs("frame", &InstrumentOnSlot::_frame)
    .needs("btn", &InstrumentOnSlot::_btn);

COMPONENT(InstrumentsSet).field("dataByTune", &InstrumentsSet::_dataByTune);

COMPONENT(InstrumentTabs)
    .needs("tabHarmonica", &InstrumentTabs::_tabHarmonica)
    .needs("tabFlute", &InstrumentTabs::_tabFlute)
    .needs("tabDrum", &InstrumentTabs::_tabDrum)
    .needs("title", &InstrumentTabs::_title)
    .needs("description", &InstrumentTabs::_description)
    .needs("descriptionObject", &InstrumentTabs::_descriptionObject)
    .needs("instrumentsSet", &InstrumentTabs::_instrumentsSet)
    .needs("uiGameplayData", &InstrumentTabs::_uiGameplayData);

// ---- A place ----

void InstrumentOnSlot::OnCreate()
{
    _frame->SetActive(false);
    // InstrumentTabs adds a second listener to this same event, which sets the hero's tune; this
    // one only sees to the selection.
    _btn->onClickDirect.Add(this, [](StandardButton& button) {
        button.SetSelected(true);
        button.selectable().Select();
    });
}

void InstrumentOnSlot::SetContent(bool show)
{
    // A slot without its instrument loses its picture and has its button disabled, but keeps its
    // place in the row.
    _image->SetActive(show);
    _btn->SetEnabled(show);
}

void InstrumentOnSlot::OnSelect()
{
    _frame->SetActive(true);
    onSelected(_tune);
    Messenger::Dispatch(NButtonSelected{});
}

void InstrumentOnSlot::OnDeselect()
{
    _frame->SetActive(false);
    onDeselected(_tune);
}

// ---- The instrument that is shown ----

bool InstrumentsSet::SetData(Tune tune)
{
    // Sent before the search, so listeners hear of a tune even when it isn't listed and the answer
    // is false.
    Messenger::Dispatch(NInstrumentTabClicked{.tune = tune});
    for (size_t i = 0; i < _dataByTune.size(); ++i)
        if (_dataByTune[i].tune == tune) {
            // The first entry with the tune wins. If it stands second of three, the index becomes
            // 1, and a later unlisted tune leaves it at 1.
            _dataIndex = int(i);
            return true;
        }
    return false;
}

const ItemId* InstrumentsSet::item() const
{
    if (_dataByTune.empty())
        return nullptr;
    // The index is in range: it starts at 0, and SetData only stores places that it has found. If
    // the chosen item isn't in the inventory, the first entry stands in, whether or not the hero
    // has that one.
    const ItemId* chosen = _dataByTune[size_t(_dataIndex)].itemId;
    // It may have been chosen in another game, where the hero had it.
    return InventorySaveDataManager::HasItem(chosen) ? chosen : _dataByTune.front().itemId.get();
}

// ---- The row ----

void InstrumentTabs::OnStart()
{
    if (auto* panel = GetInParents<InventoryPanel>(true))
        panel->onShowStartCallback.Add(this, &InstrumentTabs::OnInventoryShowStart);
    for (InstrumentOnSlot* slot : {_tabHarmonica.get(), _tabFlute.get(), _tabDrum.get()}) {
        slot->onSelected.Add(this, &InstrumentTabs::OnTabSelected);
        slot->button().onClickDirect.Add(this, [this, slot](StandardButton&) { OnClickTab(slot->tune()); });
    }
}

void InstrumentTabs::OnInventoryShowStart(RootPanel&)
{
    _tabHarmonica->SetContent(_uiGameplayData->hasHarmonica());
    _tabFlute->SetContent(_uiGameplayData->hasFlute());
    _tabDrum->SetContent(_uiGameplayData->hasDrum());
    // The text's frame depends on the harmonica alone, not on the other two.
    _descriptionObject->SetActive(_uiGameplayData->hasHarmonica());
    SetContent();
}

void InstrumentTabs::SetContent()
{
    // With an empty list the labels keep what they said before.
    if (const ItemId* item = _instrumentsSet->item()) {
        _title->SetText(item->inventoryData().title.text());
        _description->SetText(item->inventoryData().description.text());
    }
}

void InstrumentTabs::OnTabSelected(Tune tune)
{
    _instrumentsSet->SetData(tune);
    SetContent();
}

void InstrumentTabs::OnClickTab(Tune tune)
{
    // Shows the instrument first, so the text changes even when there is no hero to take it up.
    OnTabSelected(tune);
    if (PlayerCharacter* hero = FindHero())
        hero->SetTune(tune);
}
