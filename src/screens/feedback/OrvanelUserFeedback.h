#pragma once

#include "engine/object/EnumNames.h"

#include <exception>
#include <string>

/// What a player reports to the makers. It can be thrown and caught like any error.
class OrvanelUserFeedback : public std::exception {
public:
    enum class FeedbackType : int { Blocker, Major, Minor, Trivial, Suggestion };
    enum class FeedbackCategory : int { Code, Art, Design, Story, Audio, Other, Unknown };

    OrvanelUserFeedback() = default;
    OrvanelUserFeedback(std::string message, std::string name, std::string email, FeedbackType type,
                        FeedbackCategory category, bool isLocationBased, std::exception_ptr inner = {});

    const std::string& Name() const { return _name; }
    const std::string& Email() const { return _email; }
    FeedbackType Type() const { return _type; }
    FeedbackCategory Category() const { return _category; }
    /// It is about the place where the player stands.
    bool IsLocationBased() const { return _isLocationBased; }
    const std::exception_ptr& InnerException() const { return _inner; }

    std::string TypeEmoji() const;
    std::string CateogryEmoji() const;

    /// What the player wrote, and a full stop.
    const std::string& Message() const { return _message; }
    const char* what() const noexcept override { return _message.c_str(); }
    /// Who sends it, at this very moment.
    std::string StackTrace() const;

private:
    std::string _name;
    std::string _email;
    FeedbackType _type{};
    FeedbackCategory _category{};
    bool _isLocationBased = true;
    std::string _message = ". ";
    std::exception_ptr _inner;
};

ENUM_NAMES(OrvanelUserFeedback::FeedbackType, {OrvanelUserFeedback::FeedbackType::Blocker, "Blocker"},
           {OrvanelUserFeedback::FeedbackType::Major, "Major"},
           {OrvanelUserFeedback::FeedbackType::Minor, "Minor"},
           {OrvanelUserFeedback::FeedbackType::Trivial, "Trivial"},
           {OrvanelUserFeedback::FeedbackType::Suggestion, "Suggestion"})
ENUM_NAMES(OrvanelUserFeedback::FeedbackCategory, {OrvanelUserFeedback::FeedbackCategory::Code, "Code"},
           {OrvanelUserFeedback::FeedbackCategory::Art, "Art"},
           {OrvanelUserFeedback::FeedbackCategory::Design, "Design"},
           {OrvanelUserFeedback::FeedbackCategory::Story, "Story"},
           {OrvanelUserFeedback::FeedbackCategory::Audio, "Audio"},
           {OrvanelUserFeedback::FeedbackCategory::Other, "Other"},
           {OrvanelUserFeedback::FeedbackCategory::Unknown, "Unknown"})
