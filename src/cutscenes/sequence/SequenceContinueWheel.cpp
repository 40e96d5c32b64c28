/*
 * Fades a wheel in whenever the component is enabled, except for the first time, and fills it
 * while the submit action is held. Three input messages drive it: a started hold begins the
 * filling, a cancelled one empties the wheel, and a performed one fades it out. The wheel only
 * displays: that the hold is done is told by the message, not by a full wheel. Disabling ends the
 * listening and both tweens.
 */
#include "engine/canvas/CanvasGroup.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/tween/TweenSlot.h"
#include "input/InputMessages.h"
#include "ui/widgets/ProgressWheel.h"

/// Shows, while it is active, how long the player still has to hold the submit action to go on.
class SequenceContinueWheel : public Component {
    friend struct Description<SequenceContinueWheel>;

    void OnEnable() override
    {
        if (std::exchange(_firstEnable, false))
            return;
        _progressWheel->SetFill(0, 0);
        if (!_wheelCg && _progressWheel->object().parent())
            _wheelCg = _progressWheel->object().parent()->Get<CanvasGroup>();
        if (_wheelCg) {
            _wheelCg->SetAlpha(0);
            _fadeTween = Tween::Fade(*_wheelCg, 1, _fadeInTime);
        }
        _whileShown.To<NUiInputSubmitHoldStarted, &SequenceContinueWheel::OnSubmitHoldStart>(this);
        _whileShown.To<NUiInputSubmitHoldCanceled, &SequenceContinueWheel::OnSubmitHoldCanceled>(this);
        _whileShown.To<NUiInputSubmitHoldPerformed, &SequenceContinueWheel::OnSubmitHold>(this);
    }

    void OnDisable() override
    {
        _whileShown.End();
        _progressTween.Kill();
        _fadeTween.Kill();
    }

    void OnSubmitHoldStart()
    {
        // Seconds for a full turn at an even pace: a hold of 0.5 seconds fills a quarter. Real
        // time keeps the wheel turning while game time stands still.
        static constexpr float holdTime = 2;
        Log::Info("OnSubmitHoldStart");
        auto fill = [this](float share) { _progressWheel->SetFill(share, 0); };
        _progressTween = Tween::Between(this, 0.f, 1.f, holdTime, fill).SetEase(Ease::Linear).SetRealTime();
    }

    void OnSubmitHoldCanceled()
    {
        Log::Info("OnSubmitHoldCanceled");
        _progressTween.Kill();
        _progressWheel->SetFill(0, 0);
    }

    void OnSubmitHold()
    {
        Log::Info("OnSubmitHold");
        // Ends the listening before the fade, so that a cancelled hold can no longer empty the
        // wheel while it is still visible.
        _whileShown.End();
        if (_wheelCg)
            _fadeTween = Tween::Fade(*_wheelCg, 0, _fadeOutTime).OnComplete(this, [this] {
                _progressWheel->SetFill(0, 0);
            });
    }

    Ref<ProgressWheel> _progressWheel;
    Ref<CanvasGroup> _wheelCg; // on the wheel's parent unless set
    float _fadeInTime = 0.5f;  // seconds
    float _fadeOutTime = 0.5f;

    bool _firstEnable = true; // it is there from the start, and shown later
    Listening _whileShown;
    TweenSlot _progressTween;
    TweenSlot _fadeTween;
};
COMPONENT(SequenceContinueWheel)
    .needs("progressWheel", &SequenceContinueWheel::_progressWheel)
    .field("wheelCg", &SequenceContinueWheel::_wheelCg)
    .field("fadeInTime", &SequenceContinueWheel::_fadeInTime)
    .field("fadeOutTime", &SequenceContinueWheel::_fadeOutTime);
