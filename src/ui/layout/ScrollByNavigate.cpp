#include "ui/layout/ScrollByNavigate.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/controls/Slider.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(ScrollByNavigate).needs("scrollRect", &ScrollByNavigate::_scrollRect);

void ScrollByNavigate::AddListeners()
{
    if (!_scrollRect->content())
        return;
    RemoveListeners();
    _scrollRect->SetVerticalNormalizedPosition(1);
    for (SceneObject* row : _scrollRect->content()->object().children())
        for (auto* control : row->GetAllInChildren<ISelectableNotifying>(true)) {
            _whileEnabled.To(control->onSelected, this, &ScrollByNavigate::OnAnyItemSelected);
            _items.push_back({SceneObjectOf(ObjectOf(control)), row});
        }
}

void ScrollByNavigate::RemoveListeners()
{
    _whileEnabled.End();
    _items.clear();
}

void ScrollByNavigate::OnAnyItemSelected(Transform& item)
{
    auto found = std::find_if(_items.begin(), _items.end(),
                              [&](const Item& each) { return each.control == &item.object(); });
    if (found == _items.end() || !found->row || !item.object().activeInHierarchy())
        return;
    ControllerType device = Messenger::Ask<QConsoleType>().controllerType;
    Scrollbar* bar = _scrollRect->verticalScrollbar();
    if (bar && bar->enabled())
        bar->SetInteractable(device == ControllerType::Mouse); // directions never lead there
    if (IsPointer(device))
        return; // the entry would run away from the pointer that is pressing it
    Transform& content = _scrollRect->content()->transform();
    Vector3 place = content.localPosition();
    place.y =
        -(_scrollRect->viewport()->transform().localPosition().y + found->row->transform().localPosition().y);
    _scrollRect->StopMoving();
    content.SetLocalPosition(place);
}
