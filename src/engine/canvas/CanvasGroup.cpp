#include "engine/canvas/CanvasGroup.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/controls/Selectable.h"
#include "engine/object/Describe.h"

COMPONENT(CanvasGroup)
    .property("alpha", &CanvasGroup::alpha, &CanvasGroup::SetAlpha)
    .property("interactable", &CanvasGroup::interactable, &CanvasGroup::SetInteractable)
    .field("blocksRaycasts", &CanvasGroup::_blocksRaycasts);

void CanvasGroup::SetAlpha(float alpha)
{
    if (alpha == _alpha)
        return;
    _alpha = alpha;
    if (isActiveAndEnabled())
        Canvas::RepaintBelow(object());
}

void CanvasGroup::SetInteractable(bool interactable)
{
    if (interactable == _interactable)
        return;
    _interactable = interactable;
    Selectable::RefreshBelow(object());
}

void CanvasGroup::OnEnable()
{
    Canvas::RegroupBelow(object());
    Selectable::RefreshBelow(object());
}

void CanvasGroup::OnDisable()
{
    Canvas::RegroupBelow(object());
    Selectable::RefreshBelow(object());
}

CanvasGroup* CanvasGroup::outer() const
{
    SceneObject* parent = object().parent();
    return parent ? parent->GetInParents<CanvasGroup>(true) : nullptr;
}

float CanvasGroup::totalAlpha() const
{
    float alpha = 1;
    for (const CanvasGroup* each = this; each; each = each->outer())
        if (each->enabled())
            alpha *= Math::Clamp01(each->_alpha);
    return alpha;
}

bool CanvasGroup::isHit() const
{
    for (const CanvasGroup* each = this; each; each = each->outer())
        if (each->enabled() && !each->_blocksRaycasts)
            return false;
    return true;
}

bool CanvasGroup::IsInteractable(const SceneObject& object)
{
    for (const CanvasGroup* each = object.GetInParents<CanvasGroup>(true); each; each = each->outer())
        if (each->enabled() && !each->_interactable)
            return false;
    return true;
}

const CanvasGroup* CanvasGroup::KeeperOf(const SceneObject& object)
{
    const CanvasGroup* group = object.GetInParents<CanvasGroup>(true);
    while (group && !(group->enabled() && group->_isKeepingSelection))
        group = group->outer();
    return group;
}
