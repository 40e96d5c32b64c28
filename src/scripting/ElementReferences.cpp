/*
 * Stores the new values first and raises the event last, so listeners read them through the
 * getters. Setting equal values again still raises it.
 */
#include "scripting/ElementReferences.h"

#include "engine/object/Describe.h"

ASSET(ScaleElementReference).base<GuidAsset>();
ASSET(ToggleElementReference).base<GuidAsset>();

void ScaleElementReference::SetValue(Vector3 xtraScale, bool animate, bool reset, bool additive)
{
    _xtraScale = xtraScale;
    _animate = animate;
    _reset = reset;
    _additive = additive;
    OnValueChanged();
}

void ToggleElementReference::SetValue(bool show, bool animate, bool reset)
{
    _show = show;
    _animate = animate;
    _reset = reset;
    OnValueChanged();
}
