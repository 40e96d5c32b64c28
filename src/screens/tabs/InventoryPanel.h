#pragma once

#include "core/utils/ObjectPool.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/event/Listening.h"
#include "screens/tabs/TabBasePanel.h"

#include <optional>
#include <string>

class Image;
class InventoryPanel;
class ItemId;
class Label;
class ScrollView;

/// An item in the bag.
class InventorySlot : public Component, public ISelectHandler, public IDeselectHandler {
public:
    /// Answers false for an item without a picture.
    bool UpdateContent(const ItemId& item, int count, InventoryPanel& panel);
    StandardButton& button() const { return *_btn; }

    void OnCreate() override;
    void OnSelect() override;
    void OnDeselect() override;

private:
    friend struct Description<InventorySlot>;

    Ref<Image> _icon;
    Ref<Label> _txtCounter;
    Ref<SceneObject> _frame; // around the selected one
    Ref<StandardButton> _btn;

    Ref<InventoryPanel> _panel;
    std::string _itemName;
    std::string _itemDescription;
};

/// The bag: what the hero has with him, and what there is to say about it.
class InventoryPanel : public TabBasePanel {
public:
    void SetText(const std::string& itemName, const std::string& itemDescription);
    void OnAnyItemSelected();
    void OnAnyItemDeselected();
    void Close();

    void Initialise() override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<InventoryPanel>;

    void FillList();
    void ForgetItem();

    Ref<ScrollView> _scrollItems;
    Ref<Label> _title;
    Ref<Label> _description;
    Ref<InventorySlot> _itemTemplate;

    std::optional<ObjectPool<InventorySlot>> _itemPool;
    Listening _whileShown;
};
