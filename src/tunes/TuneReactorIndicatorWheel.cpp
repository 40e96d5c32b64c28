/*
 * Draws the wheel that shows a tune's progress, the required level, the instrument and the beat.
 * SetVisible brings the whole canvas in or out, with or without a scale tween, while the setters
 * change single parts whether or not the canvas is shown. Progress graphics and level graphics
 * share one place, which ToggleProgressGraphics gives to one or the other. Most parts are optional
 * or may be gone, so the setters check them before use.
 */
#include "tunes/TuneReactorIndicatorWheel.h"

#include "core/messages/TuneMessages.h"
#include "core/utils/CameraUtils.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

using Countdown = TuneReactorIndicatorWheel::Countdown;

RECORD(Countdown).needs("countdown", &Countdown::_countdown).field("minMaxFill", &Countdown::_minMaxFill);

COMPONENT(TuneReactorIndicatorWheel)
    .needs("canvas", &TuneReactorIndicatorWheel::_canvas)
    .field("progressBars", &TuneReactorIndicatorWheel::_progressBars)
    .field("progressBg", &TuneReactorIndicatorWheel::_progressBg)
    .field("beatIndicator", &TuneReactorIndicatorWheel::_beatIndicator)
    .field("drumCircle", &TuneReactorIndicatorWheel::_drumCircle)
    .field("minigameBg", &TuneReactorIndicatorWheel::_minigameBg)
    .needs("levelObject", &TuneReactorIndicatorWheel::_levelObject)
    .needs("levelFill", &TuneReactorIndicatorWheel::_levelFill)
    .needs("levelLabel", &TuneReactorIndicatorWheel::_levelLabel)
    .field("validColor", &TuneReactorIndicatorWheel::_validColor)
    .field("invalidColor", &TuneReactorIndicatorWheel::_invalidColor)
    .needs("instrumentIcon", &TuneReactorIndicatorWheel::_instrumentIcon)
    .field("harmonicaIcon", &TuneReactorIndicatorWheel::_harmonicaIcon)
    .field("fluteIcon", &TuneReactorIndicatorWheel::_fluteIcon)
    .field("drumIcon", &TuneReactorIndicatorWheel::_drumIcon)
    .field("frustumCullingRenderer", &TuneReactorIndicatorWheel::_frustumCullingRenderer);

static constexpr float scaleTime = 0.3f;

void TuneReactorIndicatorWheel::OnCreate()
{
    // Starts hidden, with the level in place of the progress, so the first Show needs no further
    // set-up.
    _canvas->SetEnabled(false);
    ToggleProgressGraphics(false);
}

void TuneReactorIndicatorWheel::OnDisable()
{
    _scaleTween.Finish(); // half grown it would stay so
    StopShaking();
}

// ---- Coming and going ----

void TuneReactorIndicatorWheel::SetVisible(bool visible, bool animate)
{
    if (!_canvas)
        return;
    if (visible)
        Show(animate);
    else
        Hide(animate);
}

void TuneReactorIndicatorWheel::Show(bool animate)
{
    if (_canvas->enabled() && (Math::Same(transform().localScale(), Math::one) || _scaleTween))
        return;
    _scaleTween.Kill();
    _canvas->SetEnabled(true);
    if (animate)
        _scaleTween = Tween::Scale(_canvas->transform(), 1, scaleTime);
    else
        _canvas->transform().SetLocalScale(Math::one);
}

void TuneReactorIndicatorWheel::Hide(bool animate)
{
    if (!_canvas->enabled())
        return;
    _scaleTween.Kill();
    if (!animate)
        return _canvas->SetEnabled(false);
    // Shrinks to nothing in 0.3 seconds. The canvas is switched off on kill and not on completion,
    // so that a shrink which is cut short also ends with it off.
    _scaleTween = Tween::Scale(_canvas->transform(), 0, scaleTime)
                      .OnComplete(this, [this] { ShowBeat(false); })
                      .OnKill(this, [this] {
                          if (_canvas)
                              _canvas->SetEnabled(false);
                      });
}

bool TuneReactorIndicatorWheel::IsVisibleInFrustum() const
{
    // Without a renderer to test, the wheel counts as visible. Otherwise only the centre of the
    // bounds matters, so a large object whose centre is off screen can count as unseen while its
    // edge still shows.
    return !_frustumCullingRenderer ||
           CameraUtils::IsOnScreen(_frustumCullingRenderer->bounds().center, 0.1f);
}

// ---- What it shows ----

void TuneReactorIndicatorWheel::Countdown::SetFill(float progress)
{
    // Maps the share onto the part of the image that is used: with limits of 0.1 and 0.9, a
    // progress of 0.25 fills 0.3.
    if (_countdown)
        _countdown->SetFillAmount(Math::Lerp(_minMaxFill.x, _minMaxFill.y, progress));
}

void TuneReactorIndicatorWheel::SetProgress(float progress)
{
    for (Countdown& bar : _progressBars)
        bar.SetFill(progress);
    // A share above 0 but not above 0.01 changes nothing here, and neither does a full one; what
    // was shown stays.
    if (progress > 0.01f && progress < 1)
        ToggleProgressGraphics(true);
    else if (progress == 0 && _progressBg)
        _progressBg->SetEnabled(false);
    // Progress only ever takes the beat away, and showing it is left to callers of ShowBeat. At
    // 0.05 the progress graphics are up, but the beat is hidden.
    if (progress <= 0.1f || progress >= 1)
        ShowBeat(false);
}

/// The level has its place when there is no progress to show.
void TuneReactorIndicatorWheel::ToggleProgressGraphics(bool active)
{
    // Without a progress background there is nothing to swap with, so the level graphics stay as
    // they are.
    if (!_progressBg)
        return;
    _progressBg->SetEnabled(active);
    for (Component* each : std::initializer_list<Component*>{_levelObject, _levelFill, _levelLabel})
        if (each)
            each->SetEnabled(!active);
}

void TuneReactorIndicatorWheel::SetRequiredLevel(int requiredLevel)
{
    // Levels count from 0 but are shown from 1, so a required level of 2 reads "3". The text is
    // written only when the number changes.
    if (std::exchange(_requiredLevel, requiredLevel) != requiredLevel && _levelLabel)
        _levelLabel->SetText(std::to_string(requiredLevel + 1));
}

void TuneReactorIndicatorWheel::UpdateLevelBg(int level)
{
    // A level equal to the required one is enough: with 2 required, 1 gets the invalid colour and
    // 2 the valid one. SetRequiredLevel doesn't recolour, so call this after it.
    if (_levelFill)
        _levelFill->SetColor(level < _requiredLevel ? _invalidColor : _validColor);
}

void TuneReactorIndicatorWheel::SetInstrumentIcon(InstrumentType instrument)
{
    if (!_instrumentIcon)
        return;
    // None hides the icon and leaves its last sprite in place.
    _instrumentIcon->SetEnabled(instrument != InstrumentType::None);
    if (instrument == InstrumentType::Harmonica)
        _instrumentIcon->SetSprite(_harmonicaIcon);
    else if (instrument == InstrumentType::Flute)
        _instrumentIcon->SetSprite(_fluteIcon);
    else if (instrument == InstrumentType::Drum)
        _instrumentIcon->SetSprite(_drumIcon);
}

void TuneReactorIndicatorWheel::ShowBeat(bool show)
{
    // The state is compared first, so repeated calls with the same value don't touch the object.
    if (_drumCircle && _drumCircle->activeSelf() != show)
        _drumCircle->SetActive(show);
}

void TuneReactorIndicatorWheel::SetBeatIndicatorScale(float scale)
{
    if (_beatIndicator)
        _beatIndicator->transform().SetLocalScale({scale, scale, 0});
}

void TuneReactorIndicatorWheel::ShowMinigameBg(bool show)
{
    if (_minigameBg)
        _minigameBg->SetEnabled(show);
}

void TuneReactorIndicatorWheel::LowLevelAnim(Delegate<> endCallback, bool force)
{
    // While a shake runs, another call is ignored unless forced. An ignored call neither runs its
    // endCallback nor sends the message.
    if (!_levelObject || (_lowLevelTween && !force))
        return;
    // Puts the level upright first, so that a forced shake doesn't start from the tilt of the one
    // it interrupts.
    StopShaking();
    _lowLevelTween =
        Tween::ShakeRotation(_levelObject->transform(), Vector3(90), 0.6f).OnComplete(this, endCallback);
    Messenger::Dispatch(NPlayingInsufficientLevel{});
}

void TuneReactorIndicatorWheel::StopShaking()
{
    // Killing the tween leaves the object at whatever angle it had reached, so the rotation is set
    // back by hand.
    _lowLevelTween.Kill();
    if (_levelObject)
        _levelObject->transform().SetLocalRotation(Math::identity);
}
