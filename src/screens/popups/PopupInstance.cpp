#include "screens/popups/PopupInstance.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Strings.h"
#include "input/InputMessages.h"
#include "levels/screens/UIController.h"
#include "screens/popups/BasePopup.h"
#include "ui/buttons/StandardButton.h"
#include "ui/effects/RevealBgEffect.h"

#include <charconv>

static constexpr float contentFade = 1;
static constexpr float closeButtonFade = 0.25f;

static std::vector<std::string> FieldsOf(const std::string& data)
{
    std::vector<std::string> fields = Split(data, ',');
    std::erase(fields, "");
    return fields;
}

/// None when the second field isn't a number.
static float DelayIn(const std::vector<std::string>& fields)
{
    float delay = 0;
    if (fields.size() < 2)
        return delay;
    const char* end = fields[1].data() + fields[1].size();
    bool isNumber = std::from_chars(fields[1].data(), end, delay).ptr == end;
    return isNumber && std::isfinite(delay) ? std::max(delay, 0.0f) : 0;
}

bool PopupInstance::Show(BasePopup& popup, const std::string& data, PopupTimes times,
                         Delegate<bool> onComplete)
{
    std::vector<std::string> fields = FieldsOf(data);
    bool isUnderstood = !fields.empty() && popup.OnOpen(fields);
    if (!popup.UpdateContent())
        return false;
    std::shared_ptr<PopupInstance> made(new PopupInstance(popup, times, std::move(onComplete)));
    made->Show(isUnderstood ? DelayIn(fields) : 0);
    return true;
}

PopupInstance::PopupInstance(BasePopup& popup, PopupTimes times, Delegate<bool> onComplete)
    : _popup(&popup), _times(times), _onPopupComplete(std::move(onComplete))
{
}

void PopupInstance::Show(float delay)
{
    _popup->btnClose().object().SetActive(false);
    _popup->onShowStartOnceCallback.Add(this, &PopupInstance::OnShowStart);
    _popup->onShowCompleteOnceCallback.Add(this, &PopupInstance::OnShowComplete);
    _popup->onHideCompleteOnceCallback.Add(
        nullptr, [self = shared_from_this()](RootPanel&) { self->OnHideComplete(); });
    if (_times.popupDisplayTime)
        _delayedClosePopup =
            Tween::Call(this, delay + *_times.popupDisplayTime, [this] { _popup->Hide(); }).SetRealTime();
    _popup->Show(delay);
}

/// First the background is painted, then the words appear on it.
void PopupInstance::OnShowStart(RootPanel&)
{
    RevealBgEffect* background = _popup->bgEffect();
    if (!background)
        return;
    if (CanvasGroup* content = _popup->contentCG()) {
        Tween::KillAll(content);
        content->SetAlpha(0);
    }
    background->ShowBg(0, {this, &PopupInstance::RevealContent});
}

void PopupInstance::RevealContent()
{
    if (CanvasGroup* content = _popup->contentCG()) {
        Tween::KillAll(content);
        Tween::Fade(*content, 1, contentFade).SetRealTime();
    }
}

// ---- Closing ----

void PopupInstance::OnShowComplete(RootPanel&)
{
    for (StandardButton* button : {&_popup->btnClose(), _popup->btnCloseContent()})
        if (button)
            _whileShown.To(button->onClickDirect, this, [this](StandardButton&) { Close(); });
    _whileShown.To<NUiInputCancelPerformed, &PopupInstance::OnCancel>(this);
    _delayCanClose = Tween::Call(this, _times.canCloseDelayTime, [this] { AllowClosing(); }).SetRealTime();
}

void PopupInstance::AllowClosing()
{
    _canClose = true;
    SceneObject& button = _popup->btnClose().object();
    button.SetActive(true);
    if (auto* group = button.Get<CanvasGroup>()) {
        group->SetAlpha(0);
        Tween::Fade(*group, 1, closeButtonFade).SetRealTime();
    }
}

/// It closes the screen in front first.
void PopupInstance::OnCancel()
{
    if (!UIController::hasInstance() || !UIController::instance()->isMenuStillOpen())
        Close();
}

void PopupInstance::Close()
{
    if (!_canClose || _popup->isHiding())
        return;
    _whileShown.End();
    _delayedClosePopup.Kill();
    _popup->Hide();
}

void PopupInstance::OnHideComplete()
{
    _whileShown.End();
    _delayCanClose.Kill();
    _delayedClosePopup.Kill();
    Messenger::Dispatch(NPopupClosing{});
    _onPopupComplete(_canClose);
}
