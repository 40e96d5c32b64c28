/*
 * Remembers how a list of rectangles or graphics was authored and sends that list to the look of a
 * state held in the settings. Capturing has to come before the first trigger, because the settings
 * pair each element with the original at the same index. Panels read from their stored data which
 * of the two lists is in use, whereas buttons derive it from what their settings animate. Without
 * settings, triggers do nothing and durations are 0.
 */
#include "ui/tweens/TweenCollections.h"

#include "engine/object/Describe.h"

ENUM_NAMES(TweenComponentTypes, {TweenComponentTypes::None, "None"},
           {TweenComponentTypes::RectTransform, "RectTransform"}, {TweenComponentTypes::Graphics, "Graphics"})

RECORD(PanelTweenCollection)
    .field("elements", &PanelTweenCollection::elements)
    .field("graphics", &PanelTweenCollection::graphics)
    .field("settings", &PanelTweenCollection::settings)
    .field("animType", &PanelTweenCollection::_animType);

// The animation type isn't stored here, since Initialise works it out from the settings.
RECORD(ButtonTweenCollection)
    .field("elements", &ButtonTweenCollection::elements)
    .field("graphics", &ButtonTweenCollection::graphics)
    .field("settings", &ButtonTweenCollection::settings);

void TweenCollection::Capture()
{
    _elementsOrgState.clear();
    // Empty entries go first, so that original i belongs to entry i of the list in use. Removing
    // one after the originals are noted would shift the pairs apart.
    std::erase_if(elements, [](const auto& each) { return !each; });
    std::erase_if(graphics, [](const auto& each) { return !each; });
    // The type None takes the graphics branch too, here as well as in Trigger and KillTweens.
    if (_animType == TweenComponentTypes::RectTransform)
        for (const Ref<RectTransform>& each : elements)
            _elementsOrgState.emplace_back(*each);
    else
        for (const Ref<Graphic>& each : graphics)
            _elementsOrgState.emplace_back(each->rectTransform());
}

void TweenCollection::Trigger(const TweenSettings& settings, const TweenData& data, bool isAnimating,
                              float delay)
{
    if (_animType == TweenComponentTypes::RectTransform)
        settings.TriggerState(elements, _elementsOrgState, isAnimating, data, delay);
    else
        settings.TriggerState(graphics, _elementsOrgState, isAnimating, data, delay);
}

// ---- Panels ----

void PanelTweenCollection::TriggerTweens(PanelTweenStates state, bool isAnimating, float delay)
{
    if (settings)
        Trigger(*settings, settings->GetStateData(state), isAnimating, delay);
}

void PanelTweenCollection::KillTweens()
{
    if (!settings)
        return;
    // Movements of a rectangle are owned by its transform, so they are looked up by that and not
    // by the rectangle.
    if (_animType == TweenComponentTypes::RectTransform) {
        for (const Ref<RectTransform>& each : elements)
            if (each)
                Tween::KillAll(each->transform());
    } else {
        for (const Ref<Graphic>& each : graphics)
            if (each)
                Tween::KillAll(each.get());
    }
}

float PanelTweenCollection::GetAnimationDuration(PanelTweenStates state) const
{
    return settings ? settings->GetStateData(state).duration() : 0;
}

// ---- Buttons ----

void ButtonTweenCollection::Initialise()
{
    if (!settings)
        return;
    // Colour and alpha can only be set on a Graphic, so either of them switches the whole button
    // to that list; its geometry is then moved through the rectangles of the graphics.
    bool isColoured = settings->Has(TweenSupportedType::Colour) || settings->Has(TweenSupportedType::Fade);
    _animType = isColoured ? TweenComponentTypes::Graphics : TweenComponentTypes::RectTransform;
    Capture();
}

void ButtonTweenCollection::TriggerTweens(ButtonTweenStates state, bool isAnimating)
{
    // The state starts out empty, so the first call goes through even for Normal. Repeating a
    // state would end its running tweens and start them over.
    if (!settings || state == _state)
        return;
    _state = state;
    Trigger(*settings, settings->GetStateData(state), isAnimating, 0);
}

float ButtonTweenCollection::GetAnimationDuration(ButtonTweenStates state) const
{
    return settings ? settings->GetStateData(state).duration() : 0;
}
