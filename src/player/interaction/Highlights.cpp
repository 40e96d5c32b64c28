/*
 * Turns on and off what marks an object as chosen: the highlights of another object, values of a
 * material, or a floating button. Everything goes through SetHighlight, which the visualizer calls
 * with false on the old target before true on the new one. The prompt positions share one button
 * per kind, so each remembers in _isShown whether it put the button up.
 */
#include "player/interaction/Highlights.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "player/interaction/ButtonPrompt.h"

COMPONENT(HighlightRellay).field("target", &HighlightRellay::_target);
RECORD(MaterialHighlight::FloatProperty)
    .field("name", &MaterialHighlight::FloatProperty::name)
    .field("ofValue", &MaterialHighlight::FloatProperty::ofValue)
    .field("onValue", &MaterialHighlight::FloatProperty::onValue);
RECORD(MaterialHighlight::ColorProperty)
    .field("name", &MaterialHighlight::ColorProperty::name)
    .field("ofValue", &MaterialHighlight::ColorProperty::ofValue)
    .field("onValue", &MaterialHighlight::ColorProperty::onValue);
COMPONENT(MaterialHighlight)
    .field("renderer", &MaterialHighlight::_renderer)
    .field("floatProperties", &MaterialHighlight::_floatProperties)
    .field("colorProperties", &MaterialHighlight::_colorProperties);
COMPONENT(InteractionPromptPosition);
COMPONENT(JumpPromptPosition);

void HighlightRellay::SetHighlight(bool active)
{
    // The target is searched at the first call only: highlights added to it later are not lit, and
    // those that have gone are skipped below.
    if (!_highlights) {
        _highlights.emplace();
        if (_target)
            for (IHighlight* each : _target->GetAllInChildren<IHighlight>())
                if (!dynamic_cast<HighlightRellay*>(each)) // they might go round in a circle
                    _highlights->push_back(each);
    }
    for (const Ref<IHighlight>& each : *_highlights)
        if (each)
            each->SetHighlight(active);
}

void MaterialHighlight::SetHighlight(bool active)
{
    if (!_renderer)
        return;
    ShaderValues& values = _renderer->OwnMaterial().values;
    for (const FloatProperty& each : _floatProperties)
        if (values.Has(each.name))
            values.SetFloat(each.name, active ? each.onValue : each.ofValue);
    for (const ColorProperty& each : _colorProperties)
        if (values.Has(each.name))
            values.SetColor(each.name, active ? each.onValue : each.ofValue);
}

// ---- Where buttons float ----

/// Larger where the camera shows more.
static float PromptScale()
{
    const Camera* camera = Camera::main();
    // A field of view of 8 gives 1; 9 or more, or no main camera, gives 1.4.
    return camera && camera->fieldOfView < 9 ? 1 : 1.4f;
}

// Once this has been told false, a later OnDisable does nothing, so it can't take the button from
// the object that shows it now.
void InteractionPromptPosition::SetHighlight(bool active)
{
    if (active) {
        ButtonPrompt::SetScale(PromptScale());
        ButtonPrompt::Show(object(), ButtonPromptStates::Interact);
    } else if (_isShown) { // else it may be another's now
        ButtonPrompt::Hide();
    }
    _isShown = active;
}

void JumpPromptPosition::SetHighlight(bool active)
{
    if (active) {
        JumpButtonPrompt::SetScale(PromptScale());
        JumpButtonPrompt::Show(object());
    } else if (_isShown) {
        JumpButtonPrompt::Hide();
    }
    _isShown = active;
}
