#include "screens/feedback/OrvanelUserFeedback.h"

#include <ctime>

OrvanelUserFeedback::OrvanelUserFeedback(std::string message, std::string name, std::string email,
                                         FeedbackType type, FeedbackCategory category, bool isLocationBased,
                                         std::exception_ptr inner)
    : _name(std::move(name)), _email(std::move(email)), _type(type), _category(category),
      _isLocationBased(isLocationBased), _message(std::move(message) + ". "), _inner(std::move(inner))
{
}

std::string OrvanelUserFeedback::TypeEmoji() const
{
    switch (_type) {
    case FeedbackType::Blocker:
        return "\u274C";
    case FeedbackType::Major:
        return "\u203C\uFE0F";
    case FeedbackType::Minor:
        return "\u2757\uFE0F\uFE0F";
    case FeedbackType::Trivial:
        return "\u2755";
    case FeedbackType::Suggestion:
        return "\u2754";
    default:
        return "";
    }
}

std::string OrvanelUserFeedback::CateogryEmoji() const
{
    switch (_category) {
    case FeedbackCategory::Code:
        return "\uFE0F\uFE0F\U0001F9D1\u200D\U0001F4BB";
    case FeedbackCategory::Art:
        return "\U0001F3A8";
    case FeedbackCategory::Design:
        return "\U0001F3AE";
    case FeedbackCategory::Story:
        return "\u270D\uFE0F";
    case FeedbackCategory::Audio:
        return "\U0001F508\uFE0F";
    default:
        return "";
    }
}

std::string OrvanelUserFeedback::StackTrace() const
{
    char date[100];
    std::time_t now = std::time(nullptr);
    std::strftime(date, sizeof date, "%c", std::localtime(&now));
    return "{ User Feedback  by " + _email + " at " + date + " }";
}
