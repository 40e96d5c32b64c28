#include "screens/feedback/UserFeedbackPanel.h"

#include "core/utils/FindHero.h"
#include "engine/canvas/controls/Button.h"
#include "engine/canvas/controls/Dropdown.h"
#include "engine/canvas/controls/InputField.h"
#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "engine/object/Scene.h"
#include "engine/run/Answer.h"
#include "engine/run/Preferences.h"
#include "engine/run/Time.h"
#include "engine/text/Strings.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/feedback/OrvanelUserFeedback.h"
#include "text/localisation/LocalisationSettings.h"

COMPONENT(UserFeedbackPanel)
    .base<RootPanel>()
    .needs("name", &UserFeedbackPanel::_name)
    .needs("email", &UserFeedbackPanel::_email)
    .needs("message", &UserFeedbackPanel::_message)
    .needs("type", &UserFeedbackPanel::_type)
    .needs("category", &UserFeedbackPanel::_category)
    .needs("locationSpecificToggle", &UserFeedbackPanel::_locationSpecificToggle)
    .field("types", &UserFeedbackPanel::_types)
    .field("categories", &UserFeedbackPanel::_categories)
    .field("address", &UserFeedbackPanel::_address)
    .field("wayHere", &UserFeedbackPanel::_wayHere)
    .call("SubmitTicket", &UserFeedbackPanel::SubmitTicket)
    .call("CancelTicket", &UserFeedbackPanel::CancelTicket);

static constexpr const char* nameKey = "SubmitterName";
static constexpr const char* emailKey = "SubmitterEmail";
static constexpr const char* unsentKey = "UnsentFeedback";
static constexpr float longestAnswer = 15; // seconds

static void FillIfBlank(InputField& field, const char* key)
{
    if (IsBlank(field.text()))
        field.SetText(Preferences::GetText(key));
}

static void Remember(const InputField& field, const char* key)
{
    if (!IsBlank(field.text()))
        Preferences::SetText(key, field.text());
}

static void ShowOptions(Dropdown& list, const std::vector<TextKey>& keys)
{
    std::vector<std::string> options;
    for (const TextKey& key : keys)
        options.push_back(LocalisationSettings::GetTextValue(key, true));
    list.SetOptions(std::move(options));
    list.SetValue(0);
}

// ---- Coming and going ----

void UserFeedbackPanel::Initialise()
{
    if (isInitialised())
        return;
    FillIfBlank(*_name, nameKey);
    FillIfBlank(*_email, emailKey);
    _name->selectsAllOnFocus = _email->selectsAllOnFocus = true; // but no key may wipe out a whole letter
    if (_wayHere)
        _wayHere->SetActive(!_address.empty());
    RootPanel::Initialise();
}

void UserFeedbackPanel::Show(float delay)
{
    Time::SetScale(0);
    RootPanel::Show(delay);
    _message->SetText(Preferences::GetText(unsentKey));
    ShowOptions(*_type, _types);
    ShowOptions(*_category, _categories);
    _locationSpecificToggle->SetIsOn(true);
}

void UserFeedbackPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    InputField& first = IsBlank(_name->text()) ? *_name : IsBlank(_email->text()) ? *_email : *_message;
    first.BeginWriting();
}

void UserFeedbackPanel::OnHideComplete()
{
    Time::SetScale(GameManager::isPaused() ? 0 : 1);
    RootPanel::OnHideComplete();
    if (std::exchange(_shouldSubmitAfterHide, false))
        DoSubmit();
}

/// What lies open in the form closes first.
bool UserFeedbackPanel::TryTriggerCancelAction()
{
    bool isWriting = _name->isWriting() || _email->isWriting() || _message->isWriting();
    if (isWriting || _type->isOpen() || _category->isOpen())
        return false;
    RememberData();
    return RootPanel::TryTriggerCancelAction();
}

// ---- The letter ----

void UserFeedbackPanel::SubmitTicket()
{
    _shouldSubmitAfterHide = true;
    Hide();
    RememberData();
}

void UserFeedbackPanel::CancelTicket()
{
    _shouldSubmitAfterHide = false;
    RememberData();
    Hide();
}

void UserFeedbackPanel::RememberData()
{
    Remember(*_name, nameKey);
    Remember(*_email, emailKey);
}

/// Where the hero stands.
static std::string Place()
{
    Scene* scene = LevelManager::hasInstance() ? LevelManager::instance()->curentCenterScene() : nullptr;
    Vector3 position = HeroPosition();
    return (scene ? scene->name() : "") + " " + std::to_string(position.x) + " " +
           std::to_string(position.y) + " " + std::to_string(position.z);
}

void UserFeedbackPanel::DoSubmit()
{
    OrvanelUserFeedback feedback(
        _message->text(), _name->text(), _email->text(), OrvanelUserFeedback::FeedbackType(_type->value()),
        OrvanelUserFeedback::FeedbackCategory(_category->value()), _locationSpecificToggle->isOn());
    Preferences::SetText(unsentKey, _message->text());
    _sending.Start(this,
                   Send({{"title", feedback.TypeEmoji() + feedback.CateogryEmoji() + feedback.StackTrace()},
                         {"message", feedback.Message()},
                         {"name", feedback.Name()},
                         {"email", feedback.Email()},
                         {"type", NameOf(feedback.Type())},
                         {"category", NameOf(feedback.Category())},
                         {"place", feedback.IsLocationBased() ? Place() : ""}}));
}

Routine UserFeedbackPanel::Send(WebRequest::Form letter)
{
    Answer<WebResponse> answer;
    WebRequest::Post(_address, letter, answer, longestAnswer);
    bool hasArrived = (co_await answer).success();
    if (hasArrived)
        Preferences::SetText(unsentKey, "");
    co_await Until{[this] { return CanTell(); }};

    auto* alert = UIController::Find<AlertPanel>();
    auto text = [](const char* key) { return LocalisationSettings::GetTextValue(key, true); };
    if (alert && hasArrived)
        alert->TriggerAlert(AlertTypes::Internet_Required, {}, {}, text("PANEL_FEEDBACK_SENT_TITLE"),
                            text("PANEL_FEEDBACK_SENT_BODY"), text("PANEL_FEEDBACK_SENT_CONFIRM"));
    else if (alert)
        alert->TriggerAlert(AlertTypes::Internet_Recommended,
                            {this, [this, letter] { _sending.Start(this, Send(letter)); }}, {},
                            text("PANEL_FEEDBACK_UNSENT_TITLE"), text("PANEL_FEEDBACK_UNSENT_BODY"),
                            text("PANEL_FEEDBACK_UNSENT_CONFIRM"), text("PANEL_FEEDBACK_UNSENT_CANCEL"));
}

bool UserFeedbackPanel::CanTell() const
{
    return GameManager::isPaused() && !isSeen();
}
