#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"
#include "tunes/Tune.h"

#include <array>
#include <vector>

class InventoryPanel;
class ItemId;
class Label;
class RootPanel;
class StandardButton;
class UIGameplayData;

/// Which item plays a tune.
struct InstrumentInfo {
    Tune tune{};
    Ref<ItemId> itemId;
};

/// A place in the bag for one certain instrument, empty until the hero has it.
class InstrumentOnSlot : public Component, public ISelectHandler, public IDeselectHandler {
public:
    Event<Tune> onSelected;
    Event<Tune> onDeselected;

    Tune tune() const { return _tune; }
    StandardButton& button() const { return *_btn; }
    void SetContent(bool show);

    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;

private:
    friend struct Description<InstrumentOnSlot>;

    Tune _tune{};
    Ref<SceneObject> _image;
    Ref<SceneObject> _frame; // around the selected one
    Ref<StandardButton> _btn;
};

/// The instruments that there are, and which of them is shown.
class InstrumentsSet : public Component {
public:
    /// One that isn't listed changes nothing.
    bool SetData(Tune tune);
    /// None when the list is empty.
    const ItemId* item() const;

private:
    friend struct Description<InstrumentsSet>;

    std::vector<InstrumentInfo> _dataByTune;
    int _dataIndex = 0;
};

/// The bag's row of instruments. The selected one tells of itself, a clicked one comes into the hero's hand.
class InstrumentTabs : public Component {
public:
    void SetContent();

    void OnStart() override;

private:
    friend struct Description<InstrumentTabs>;

    void OnTabSelected(Tune tune);
    void OnClickTab(Tune tune);
    void OnInventoryShowStart(RootPanel& panel);

    Ref<InstrumentOnSlot> _tabHarmonica;
    Ref<InstrumentOnSlot> _tabFlute;
    Ref<InstrumentOnSlot> _tabDrum;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<SceneObject> _descriptionObject; // the frame around the two
    Ref<InstrumentsSet> _instrumentsSet;
    Ref<UIGameplayData> _uiGameplayData;
};
