#pragma once

#include "engine/object/Component.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

/// Messages of the platform that lie over the whole game, one at a time: notes that go by themselves, and questions
/// that wait for an answer. A subclass shows them.
class PlatformSystemMessengerBase : public Component {
public:
    /// For so many real seconds. While the same note is up it only stays longer.
    void ShowOverlay(const std::string& message, float duration);
    void ShowConfirm(const std::string& message, const std::string& confirmButtonText,
                     std::function<void()> callback);
    /// Answers true for the positive button.
    void ShowPrompt(const std::string& message, const std::string& positiveButtonText,
                    const std::string& negativeButtonText, std::function<void(bool)> callback);
    /// Takes it off the screen, unanswered. One that waits comes all the same.
    void Discard(const std::string& message);
    virtual bool IsShowingMessage() const { return _active.has_value(); }

    void OnLateUpdate() override;

protected:
    using Button = std::function<void()>;

    // For whoever shows them. The buttons have to be called once.
    virtual void OnShowOverlay(const std::string& message) = 0;
    virtual void OnDiscardOverlay() = 0;
    virtual void OnShowConfirm(const std::string& message, const std::string& buttonText, Button button) = 0;
    virtual void OnShowPrompt(const std::string& message, const std::string& positiveButtonText,
                              const std::string& negativeButtonText, Button positive, Button negative) = 0;
    virtual void OnDiscardMessage(const std::string& message) = 0;
    virtual bool IsReadyToShowMessage() const { return true; }

    void OnPrimaryButtonClick() { Answer(&Message::primary); }
    void OnSecondaryButtonClick() { Answer(&Message::secondary); }

private:
    enum class MessageType { Overlay, Confirm, Prompt };

    struct Message {
        MessageType type;
        std::string message;
        float duration = 0; // that is left
        std::string primaryText, secondaryText;
        Button primary, secondary;

        bool IsOverlay(const std::string& text) const
        {
            return type == MessageType::Overlay && message == text;
        }
    };

    void Answer(Button Message::*button);

    std::optional<Message> _active;
    std::deque<Message> _messages; // that wait
};
