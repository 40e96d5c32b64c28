/*
 * Shows one dot of the ring and lets it be used over and over. Init resets it, Place moves it from
 * frame to frame, and BounceFadeOut or StopAndHide ends its use by raising onGone, on which its
 * owner takes it back.
 */
#include "tunes/minigame/MusicDotSpinner.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "input/prompts/IconHolder.h"

COMPONENT(MusicDotSpinner)
    .needs("outLine", &MusicDotSpinner::_outLine)
    .needs("bg", &MusicDotSpinner::_bg)
    .needs("iconHolder", &MusicDotSpinner::_iconHolder)
    .needs("cG", &MusicDotSpinner::_cG);

void MusicDotSpinner::Init(Color color, bool showOutline)
{
    Tween::KillAll(transform());
    Tween::KillAll(_cG.get());
    _color = color;
    TintBg(false);
    _outLine->SetActive(showOutline);
    _iconHolder->SetActive(showOutline);
    _cG->SetAlpha(1);
    transform().SetLocalScale(Vector3(0));
    object().SetActive(true);
    // Last among its siblings, so it is drawn over the dots set up before it; AddNote relies on
    // that order.
    object().SetSiblingIndex(INT_MAX);
}

void MusicDotSpinner::SetIcon(const SceneObject* icon)
{
    if (icon)
        FillIconHolder(*_iconHolder, icon);
}

void MusicDotSpinner::TintBg(bool doTint)
{
    _bg->SetColor(doTint ? Color() : _color);
}

void MusicDotSpinner::Place(Vector2 point, float scale)
{
    transform().SetLocalPosition(Vector3(point, 0));
    transform().SetLocalScale(Vector3(scale));
}

void MusicDotSpinner::BounceFadeOut(Vector3 place)
{
    transform().SetPosition(place);
    Tween::Scale(transform(), 1.3f, 0.4f).SetEase(Ease::InBack, 8);
    FadeOut(0.6f, 0.5f);
}

void MusicDotSpinner::StopAndHide(bool tween)
{
    Tween::KillAll(transform());
    // Without a fade onGone is raised inside this call, so a caller that loops over live dots
    // needs a copy of the list.
    if (tween)
        FadeOut(0.2f, 0);
    else
        onGone(*this);
}

void MusicDotSpinner::FadeOut(float duration, float delay)
{
    Tween::KillAll(_cG.get());
    Tween::Fade(*_cG, 0, duration).SetDelay(delay).OnComplete(this, [this] { onGone(*this); });
}
