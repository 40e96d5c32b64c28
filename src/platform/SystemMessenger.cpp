#include "platform/SystemMessenger.h"

#include "engine/run/Time.h"

#include <algorithm>

void PlatformSystemMessengerBase::ShowOverlay(const std::string& message, float duration)
{
    if (_active && _active->IsOverlay(message))
        _active->duration = duration;
    else if (std::none_of(_messages.begin(), _messages.end(),
                          [&](const Message& each) { return each.IsOverlay(message); }))
        _messages.push_back({MessageType::Overlay, message, duration});
}

void PlatformSystemMessengerBase::ShowConfirm(const std::string& message,
                                              const std::string& confirmButtonText,
                                              std::function<void()> callback)
{
    _messages.push_back({MessageType::Confirm, message, 0, confirmButtonText, "", std::move(callback)});
}

void PlatformSystemMessengerBase::ShowPrompt(const std::string& message,
                                             const std::string& positiveButtonText,
                                             const std::string& negativeButtonText,
                                             std::function<void(bool)> callback)
{
    Button positive, negative;
    if (callback) {
        positive = [callback] { callback(true); };
        negative = [callback] { callback(false); };
    }
    _messages.push_back(
        {MessageType::Prompt, message, 0, positiveButtonText, negativeButtonText, positive, negative});
}

void PlatformSystemMessengerBase::Discard(const std::string& message)
{
    if (!_active || _active->message != message)
        return;
    _active.reset();
    OnDiscardMessage(message);
}

/// The callback may ask for the next message, or discard this one.
void PlatformSystemMessengerBase::Answer(Button Message::*button)
{
    if (!_active)
        return;
    Button callback = (*_active).*button;
    _active.reset();
    if (callback)
        callback();
}

void PlatformSystemMessengerBase::OnLateUpdate()
{
    if (_active && _active->type == MessageType::Overlay) {
        if (_active->duration > 0) {
            _active->duration -= Time::realDelta();
        } else {
            _active.reset();
            OnDiscardOverlay();
        }
    }
    if (_active || _messages.empty() || !IsReadyToShowMessage())
        return;
    _active = std::move(_messages.front());
    _messages.pop_front();

    Button primary = [this] { OnPrimaryButtonClick(); }, secondary = [this] { OnSecondaryButtonClick(); };
    Message shown = *_active; // it may be answered at once
    if (shown.type == MessageType::Overlay)
        OnShowOverlay(shown.message);
    else if (shown.type == MessageType::Confirm)
        OnShowConfirm(shown.message, shown.primaryText, primary);
    else
        OnShowPrompt(shown.message, shown.primaryText, shown.secondaryText, primary, secondary);
}
