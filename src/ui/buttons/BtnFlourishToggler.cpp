/*
 * Fades the flourishes, underline and label of a button, and stretches the line for a moment. Each
 * fade first kills the tweens on its target, so the latest call wins. The stretch is kept apart in
 * `_selectTween`, because it has to be finished and not just dropped.
 */
#include "ui/buttons/BtnFlourishToggler.h"

#include "core/utils/ColourExtender.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"

COMPONENT(BtnFlourishToggler)
    .field("flourishLeft", &BtnFlourishToggler::_flourishLeft)
    .field("flourishRight", &BtnFlourishToggler::_flourishRight)
    .field("underline", &BtnFlourishToggler::_underline)
    .field("label", &BtnFlourishToggler::_label);

COMPONENT(FlourishRef)
    .field("flourishLeft", &FlourishRef::_flourishLeft)
    .field("flourishRight", &FlourishRef::_flourishRight);

template <class T>
static void FadeTo(T* thing, float alpha, float dur)
{
    if (!thing)
        return;
    Tween::KillAll(thing);
    Tween::Fade(*thing, alpha, dur).SetRealTime();
}

void BtnFlourishToggler::ToggleFlourish(bool show, float dur, bool hideText, bool showUnderline)
{
    // The left flourish decides for all: if it is missing or inactive, nothing fades and
    // `_isToggled` keeps its value.
    if (!_flourishLeft || !_flourishLeft->object().activeInHierarchy())
        return;
    _isToggled = show;
    // `show` serves as the alpha: true becomes 1 and false 0.
    FadeTo(_flourishLeft.get(), show, dur);
    FadeTo(_flourishRight.get(), show, dur);
    if (_underline) {
        _underline->object().SetActive(showUnderline);
        _selectTween.Finish();
        if (showUnderline)
            FadeTo(_underline.get(), show, dur);
    }
    SetLabelAlpha(show ? 1 : hideText ? 0 : 0.5f, dur, true);
}

void BtnFlourishToggler::SetLabelAlpha(float alpha, float dur, bool isAnimated)
{
    if (!_label)
        return;
    if (isAnimated)
        return FadeTo(_label.get(), alpha, dur);
    Tween::KillAll(_label.get());
    ColourExtender::SetAlpha(*_label, alpha);
}

void BtnFlourishToggler::UnderlineTween()
{
    if (!_underline)
        return;
    // A stretch begun at a width of 1.1 would take that for the line's resting width and come back
    // to it, so the running one is finished first.
    _selectTween.Finish();
    _selectTween = Stretch(_underline->transform());
}

void BtnFlourishToggler::OnDisable()
{
    // The stretch is finished so that the line gets its width back; the fades are only stopped.
    _selectTween.Finish();
    for (CanvasGroup* each : {_flourishLeft.get(), _flourishRight.get(), _underline.get()})
        if (each)
            Tween::KillAll(each);
    if (_label)
        Tween::KillAll(_label.get());
    _isToggled = false;
}

Tween BtnFlourishToggler::Stretch(Transform& line)
{
    return Tween::Scale(line, Vector3(1.2f), 0.1f, Tween::X).SetLoops(2, true).SetRealTime();
}
