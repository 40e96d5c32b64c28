/*
 * Adds announcements of selection to the controls and, on top of them, fading through a canvas
 * group. Each override calls its base first, so the listeners have been told before the alpha
 * changes. The fading controls look up their canvas group on creation and simply don't fade
 * without one.
 */
#include "ui/widgets/SelectableNotifying.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "input/navigation/InputDeviceDetector.h"

COMPONENT(SelectableNotifying).base<CustomSelectable>();

COMPONENT(SelectableFadeInOut)
    .base<SelectableNotifying>()
    .field("alphaFaded", &SelectableFadeInOut::_alphaFaded);

COMPONENT(SelectableFady).base<SelectableNotifying>().field("alphaFaded", &SelectableFady::_alphaFaded);

void SelectableNotifying::OnSelect()
{
    CustomSelectable::OnSelect();
    if (!interactable() || !object().activeInHierarchy())
        return;
    // Direct listeners hear of it before the message goes out. A control that is disabled or
    // hidden has returned above and announces neither.
    onSelected(transform());
    Messenger::Dispatch(NControlSelected{.selectable = this});
}

void SelectableNotifying::OnDeselect()
{
    CustomSelectable::OnDeselect();
    if (interactable() && object().activeInHierarchy())
        onDeselected(transform());
}

// ---- Those that fade ----

void SelectableFadeInOut::OnCreate()
{
    SelectableNotifying::OnCreate();
    _cG = Get<CanvasGroup>();
}

void SelectableFadeInOut::OnSelect()
{
    SelectableNotifying::OnSelect();
    if (_cG)
        _cG->SetAlpha(1);
}

void SelectableFadeInOut::OnDeselect()
{
    SelectableNotifying::OnDeselect();
    if (_cG)
        _cG->SetAlpha(_alphaFaded);
}

void SelectableFady::OnCreate()
{
    SelectableNotifying::OnCreate();
    _cG = Get<CanvasGroup>();
}

void SelectableFady::SetAsFaded(float alpha)
{
    // The default of -1 stands for the configured alpha, while 0 is a real value and hides the
    // entry fully.
    if (_cG)
        _cG->SetAlpha(alpha <= -1 ? _alphaFaded : alpha);
}

void SelectableFady::OnSelect()
{
    SelectableNotifying::OnSelect();
    SetAsFaded(1);
}

void SelectableFady::OnDeselect()
{
    SelectableNotifying::OnDeselect();
    if (InputDeviceDetector::currentType() != ControllerType::Mouse)
        SetAsFaded();
}
