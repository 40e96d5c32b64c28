/*
 * Turns the data of a state into tweens, or into immediate changes, on rectangles and graphics. A
 * caller picks the data with GetStateData and hands it to TriggerState, which ends what still runs
 * on each element, sets colour or alpha itself and leaves the geometry to PlaceElement. Geometry
 * is worked out from the captured originals and not from the current values, so states that are
 * repeated or broken off halfway don't add up.
 */
#include "ui/tweens/TweenSettings.h"

#include "engine/object/Describe.h"

#include <stdexcept>

ENUM_NAMES(TweenSupportedType, {TweenSupportedType::Nothing, "Nothing"},
           {TweenSupportedType::Colour, "Colour"}, {TweenSupportedType::Fade, "Fade"},
           {TweenSupportedType::AnchorPosition, "AnchorPosition"},
           {TweenSupportedType::SizeDelta, "SizeDelta"},
           {TweenSupportedType::LocalEularAngles, "LocalEularAngles"},
           {TweenSupportedType::LocalScale, "LocalScale"}, {TweenSupportedType::Everything, "Everything"})

RECORD(TweenParametersData)
    .field("duration", &TweenParametersData::duration)
    .field("delay", &TweenParametersData::delay)
    .field("ease", &TweenParametersData::ease)
    .field("easeCurve", &TweenParametersData::easeCurve);

// A custom timing counts only while its flag is set. Otherwise the accessors hand out the shared
// timing, and the custom values are kept without effect.
RECORD(TweenData)
    .field("colour", &TweenData::colour)
    .field("fade", &TweenData::fade)
    .field("anchorPosition", &TweenData::anchorPosition)
    .field("sizeDelta", &TweenData::sizeDelta)
    .field("localEularAngles", &TweenData::localEularAngles)
    .field("localScale", &TweenData::localScale)
    .field("sharedParamsData", &TweenData::sharedParamsData)
    .field("colourHasParamsData", &TweenData::colourHasParamsData)
    .field("colourCustomParamsData", &TweenData::colourCustomParamsData)
    .field("fadeHasParamsData", &TweenData::fadeHasParamsData)
    .field("fadeCustomParamsData", &TweenData::fadeCustomParamsData)
    .field("anchorPositionHasParamsData", &TweenData::anchorPositionHasParamsData)
    .field("anchorPositionCustomParamsData", &TweenData::anchorPositionCustomParamsData)
    .field("sizeDeltaHasParamsData", &TweenData::sizeDeltaHasParamsData)
    .field("sizeDeltaCustomParamsData", &TweenData::sizeDeltaCustomParamsData)
    .field("localEularAnglesHasParamsData", &TweenData::localEularAnglesHasParamsData)
    .field("localEularAnglesCustomParamsData", &TweenData::localEularAnglesCustomParamsData)
    .field("localScaleHasParamsData", &TweenData::localScaleHasParamsData)
    .field("localScaleCustomParamsData", &TweenData::localScaleCustomParamsData);

// The subclasses take this field in through their base, so both kinds of settings store which
// properties they move.
ASSET(TweenSettings).field("animationTypes", &TweenSettings::animationTypes);

ASSET(PanelTweenSettings)
    .base<TweenSettings>()
    .field("showData", &PanelTweenSettings::showData)
    .field("hideData", &PanelTweenSettings::hideData);

ASSET(ButtonTweenSettings)
    .base<TweenSettings>()
    .field("normalData", &ButtonTweenSettings::normalData)
    .field("highlightData", &ButtonTweenSettings::highlightData)
    .field("pressedData", &ButtonTweenSettings::pressedData)
    .field("selectedData", &ButtonTweenSettings::selectedData)
    .field("disabledData", &ButtonTweenSettings::disabledData)
    .field("clickedData", &ButtonTweenSettings::clickedData);

float TweenData::duration() const
{
    // The properties run side by side, so the longest delay plus duration decides, not the sum.
    // With shared timing of 0.5 and no delay, and a fade of its own with delay 0.3 and duration
    // 0.4, the result is max(0.5, 0.7) = 0.7. The shared timing always takes part, and so do
    // properties that the animation types leave out. A delay given to TriggerState isn't included.
    float longest = 0;
    for (const TweenParametersData* each :
         {&sharedParamsData, &colourParamsData(), &fadeParamsData(), &anchorPositionParamsData(),
          &sizeDeltaParamsData(), &localEularAnglesParamsData(), &localScaleParamsData()})
        longest = std::max(longest, each->delay + each->duration);
    return longest;
}

// Copies the values as they are at this moment, so it has to be built before any state has moved
// the element; otherwise the moved place would be taken for the authored one.
TweenElementOriginalStateData::TweenElementOriginalStateData(RectTransform& target)
    : target(&target), anchorPosition(target.anchoredPosition()), sizeDelta(target.sizeDelta()),
      localEulerAngles(target.transform().localEuler()), localScale(target.transform().localScale())
{
}

// ---- Moving to a state ----

static void SetTweenParams(Tween tween, const TweenParametersData& params, float delay)
{
    // The caller's delay is added to the authored one: 0.2 in the data and 0.5 from the caller
    // make the tween wait for 0.7.
    tween.SetDelay(params.delay + delay).SetEase(params.ease, params.easeCurve).SetRealTime();
}

void TweenSettings::TriggerState(const std::vector<Ref<RectTransform>>& elements,
                                 const std::vector<TweenElementOriginalStateData>& originals,
                                 bool isAnimating, const TweenData& data, float delay) const
{
    // Stops at the end of the shorter list, so elements that were added after the capture are left
    // alone.
    for (size_t i = 0; i < elements.size() && i < originals.size(); ++i) {
        // Skips elements that are gone, and those that no longer match their original because the
        // list was changed after the capture. Without the comparison, an element could be sent to
        // the place of another.
        if (!elements[i] || elements[i] != originals[i].target)
            continue;
        // Needed for immediate changes too: a tween that still runs would overwrite the value just
        // set.
        Tween::KillAll(elements[i]->transform());
        PlaceElement(originals[i], isAnimating, data, delay);
    }
}

void TweenSettings::TriggerState(const std::vector<Ref<Graphic>>& graphics,
                                 const std::vector<TweenElementOriginalStateData>& originals,
                                 bool isAnimating, const TweenData& data, float delay) const
{
    // Runs over all graphics, even beyond the originals, because colour and alpha are absolute and
    // need no original. Only the geometry below depends on one.
    for (size_t i = 0; i < graphics.size(); ++i) {
        if (!graphics[i])
            continue;
        Graphic& graphic = *graphics[i];
        Tween::KillAll(&graphic);
        // The geometry tweens are owned by the transform, so ending those of the graphic alone
        // would leave them running.
        Tween::KillAll(graphic.transform());

        bool isColoured = Has(TweenSupportedType::Colour);
        if (isColoured || Has(TweenSupportedType::Fade)) {
            // Colour wins over fade. If both are set, the alpha comes from the colour and the fade
            // value is ignored, as is its timing. With fade alone, the current red, green and blue
            // are kept and just the alpha is replaced: (1, 0, 0, 1) with a fade of 0.5 ends at (1,
            // 0, 0, 0.5).
            Color end = isColoured ? data.colour : graphic.color();
            const TweenParametersData& params = isColoured ? data.colourParamsData() : data.fadeParamsData();
            if (!isColoured)
                end.a = data.fade;
            if (isAnimating)
                SetTweenParams(Tween::Color(graphic, end, params.duration), params, delay);
            else
                graphic.SetColor(end);
        }
        // The same pairing rule as for rectangles: without a matching original there is nothing to
        // measure from, and the geometry stays as it is.
        if (i < originals.size() && &graphic.rectTransform() == originals[i].target)
            PlaceElement(originals[i], isAnimating, data, delay);
    }
}

void TweenSettings::PlaceElement(const TweenElementOriginalStateData& original, bool isAnimating,
                                 const TweenData& data, float delay) const
{
    // Both callers have compared the target with a living element before they come here, so it
    // isn't checked again.
    RectTransform& element = *original.target;
    Transform& transform = element.transform();
    // Offsets are added while the scale is multiplied, so the defaults of 0 and 1 lead back to the
    // authored look. An element authored at (100, 50) with an offset of (0, -20) goes to (100,
    // 30), and an authored scale of 2 with 1.1 becomes 2.2.
    Vector2 position = original.anchorPosition + data.anchorPosition;
    Vector2 size = original.sizeDelta + data.sizeDelta;
    Vector3 angles = original.localEulerAngles + data.localEularAngles;
    Vector3 scale = original.localScale * data.localScale;

    // Handles one property: `move` builds the tween for a given duration, `set` applies the end
    // value at once, and only one of them is called. Properties that aren't among the animation
    // types aren't touched, not even to bring them back to the original.
    auto place = [&](TweenSupportedType type, const TweenParametersData& params, auto move, auto set) {
        // Everything is -1, which has all bits set, so each property passes; Nothing is 0 and lets
        // none through.
        if (!Has(type))
            return;
        if (isAnimating) // all belong to the transform, by which they are found and ended
            SetTweenParams(move(params.duration).SetOwner(transform), params, delay);
        else
            set();
    };
    place(
        TweenSupportedType::AnchorPosition, data.anchorPositionParamsData(),
        [&](float duration) {
            return Tween::Value(&element, &RectTransform::anchoredPosition,
                                &RectTransform::SetAnchoredPosition, position, duration);
        },
        [&] { element.SetAnchoredPosition(position); });
    place(
        TweenSupportedType::SizeDelta, data.sizeDeltaParamsData(),
        [&](float duration) {
            return Tween::Value(&element, &RectTransform::sizeDelta, &RectTransform::SetSizeDelta, size,
                                duration);
        },
        [&] { element.SetSizeDelta(size); });
    place(
        TweenSupportedType::LocalEularAngles, data.localEularAnglesParamsData(),
        [&](float duration) { return Tween::RotateLocal(transform, angles, duration); },
        [&] { transform.SetLocalEuler(angles); });
    place(
        TweenSupportedType::LocalScale, data.localScaleParamsData(),
        [&](float duration) { return Tween::Scale(transform, scale, duration); },
        [&] { transform.SetLocalScale(scale); });
}

// ---- The states ----

[[noreturn]] static void FailUnknown(int state)
{
    // Takes the state as a number, so that panels and buttons can share it. Being marked as never
    // returning, it lets the callers end without a return value.
    throw std::out_of_range("Trying to fetch data for a state that hasn't been implemented: " +
                            std::to_string(state));
}

// The reference leads into this asset, so it must not be kept longer than the settings live.
const TweenData& PanelTweenSettings::GetStateData(PanelTweenStates state) const
{
    switch (state) {
    case PanelTweenStates::Show:
        return showData;
    case PanelTweenStates::Hide:
        return hideData;
    }
    // Reached only by a number that is none of the named states, such as one cast from an integer.
    // As the switch has no default, compilers can warn when a new state is added without a case.
    FailUnknown(int(state));
}

const TweenData& ButtonTweenSettings::GetStateData(ButtonTweenStates state) const
{
    switch (state) {
    case ButtonTweenStates::Normal:
        return normalData;
    case ButtonTweenStates::Highlighted:
        return highlightData;
    case ButtonTweenStates::Pressed:
        return pressedData;
    case ButtonTweenStates::Selected:
        return selectedData;
    case ButtonTweenStates::Disabled:
        return disabledData;
    case ButtonTweenStates::Clicked:
        return clickedData;
    }
    // A new button state needs its own data field, its entry in the description above and a case
    // here; until then, asking for it throws.
    FailUnknown(int(state));
}
