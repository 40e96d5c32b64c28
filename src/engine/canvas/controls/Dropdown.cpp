/*
 * Shows a list with one cloned item for each option and puts it away again on a choice, a cancel,
 * a click on the curtain or when the control is disabled. Open moves the authored list to a
 * temporary object in front; Close destroys the clones, takes the list back and destroys that
 * object. Choosing closes first and then sets the value, so listeners find the list closed.
 */
#include "engine/canvas/controls/Dropdown.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/controls/Button.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"

#include <algorithm>

COMPONENT(Dropdown)
    .base<Selectable>()
    .field("options", &Dropdown::_options)
    .field("value", &Dropdown::_value)
    .field("caption", &Dropdown::_caption)
    .field("list", &Dropdown::_list)
    .field("item", &Dropdown::_item);

/// Takes the cancel action for the dropdown while one of its items is selected.
class DropdownItem : public Component, public ICancelHandler {
public:
    Ref<Dropdown> dropdown;

    void OnCancel() override
    {
        if (dropdown)
            dropdown->Close();
    }
};

void Dropdown::OnCreate()
{
    ShowCaption();
}

void Dropdown::OnDisable()
{
    // An open list hangs elsewhere on the canvas and would not vanish with this object.
    Close();
    Selectable::OnDisable();
}

void Dropdown::OnPointerClick(const PointerEvent& event)
{
    if (event.isMain())
        Open();
}

void Dropdown::ShowCaption()
{
    // An authored value may lie outside the options; the caption is then empty.
    if (_caption)
        _caption->SetText(_value >= 0 && _value < int(_options.size()) ? _options[size_t(_value)] : "");
}

void Dropdown::SetOptions(std::vector<std::string> options)
{
    Close();
    _options = std::move(options);
    // A value of 4 with three options becomes 2, and without options it is 0. Listeners are not
    // told of this.
    _value = std::clamp(_value, 0, std::max(0, int(_options.size()) - 1));
    ShowCaption();
}

void Dropdown::SetValue(int value)
{
    value = std::clamp(value, 0, std::max(0, int(_options.size()) - 1));
    if (value == _value)
        return;
    _value = value;
    ShowCaption();
    onValueChanged(value);
}

void Dropdown::Choose(int value)
{
    Close();
    SetValue(value);
}

void Dropdown::Open()
{
    auto* raycaster = GetInParents<GraphicRaycaster>();
    if (_isOpen || !isUsable() || !_list || !_item || !raycaster)
        return;
    _isOpen = true;

    // The list hangs on a stand-in of this control, in front of everything else on the canvas.
    SceneObject& front = SceneObject::Create("Open list", &object());
    RectTransform& place = RectTransform::Of(front);
    place.SetPivot(RectTransform::Of(object()).pivot());
    place.SetSize(RectTransform::Of(object()).size());
    // Has to follow the pivot and size, which place the object by its anchors: on a control 200
    // wide with pivot 0 that would be 100 to the right. Zero puts it exactly on the control before
    // it changes parents.
    place.transform().SetLocalPosition(Math::zero);
    front.SetParent(&raycaster->object());
    _front = &front;

    SceneObject& curtain = SceneObject::Create("Curtain", &front);
    RectTransform::Of(curtain).SetSize(Vector2(100000)); // all the screen, wherever its middle is
    curtain.Add<Image>().SetColor({0, 0, 0, 0});
    Button& button = curtain.Add<Button>();
    // Keeps the curtain out of the search for neighbours, and a press on it from taking the
    // selection.
    button.SetNavigation({Navigation::Mode::None, nullptr, nullptr, nullptr, nullptr});
    button.onClick.Add(this, &Dropdown::Close);
    // Comes after the curtain so that it lies in front of it.
    _list->SetParent(&front, false);
    _list->SetActive(true);

    for (int i = 0; i < int(_options.size()); ++i) {
        // The clones are inactive like their template, so text and handlers are in place before
        // they are switched on.
        SceneObject& item = Clone(*_item, _item->parent());
        _shown.push_back(&item);
        if (auto* label = item.GetInChildren<Label>(true))
            label->SetText(_options[size_t(i)]);
        if (auto* choice = item.Get<Button>())
            choice->onClick.Add(this, [this, i] { Choose(i); });
        item.Add<DropdownItem>().dropdown = this;
        item.SetActive(true);
        // The selection starts at the current value, so that moves and cancel go to the list.
        if (auto* choice = item.Get<Button>(); choice && i == _value)
            choice->Select();
    }
}

void Dropdown::Close()
{
    // Clearing the flag first makes a further call during the clearing up return at once.
    if (!std::exchange(_isOpen, false))
        return;
    for (const Ref<SceneObject>& each : std::exchange(_shown, {}))
        DestroyNow(each);
    // The list must leave the front object before that is destroyed, or it would go with it. When
    // the dropdown itself is being destroyed, that is left to happen.
    if (_list && !destroyRequested()) {
        _list->SetActive(false);
        _list->SetParent(&object(), false);
    }
    DestroyNow(_front);
    // A dropdown that is being disabled does not take the selection back.
    if (isActiveAndEnabled())
        Select();
}
