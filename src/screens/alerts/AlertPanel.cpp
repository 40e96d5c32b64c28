#include "screens/alerts/AlertPanel.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "input/navigation/CustomSelectable.h"
#include "text/localisation/LocalisationSettings.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(AlertPanel)
    .base<RootPanel>()
    .needs("txtTitle", &AlertPanel::_txtTitle)
    .needs("txtBody", &AlertPanel::_txtBody)
    .needs("btnConfirm", &AlertPanel::_btnConfirm)
    .needs("txtConfirm", &AlertPanel::_txtConfirm)
    .needs("btnCancel", &AlertPanel::_btnCancel)
    .needs("txtCancel", &AlertPanel::_txtCancel);

// ---- Keys ----

static constexpr const char* typeNames[] = {
    "NONE",         "OVERWRITE_SAVE_SLOT", "SET_RESOLUTION",       "QUIT",  "INTERNET_LOST", "SAVE_FAILURE",
    "LOAD_FAILURE", "INTERNET_REQUIRED",   "INTERNET_RECOMMENDED", "REBIND"};

static std::string Key(AlertTypes type, const char* ending)
{
    return std::string("PANEL_ALERT_") + typeNames[int(type)] + ending;
}

std::string AllertTypeLocalisedTextUsage::GetTitleKey(AlertTypes type)
{
    return Key(type, "_TITLE");
}

std::string AllertTypeLocalisedTextUsage::GetBodyKey(AlertTypes type)
{
    return Key(type, "_BODY");
}

std::string AllertTypeLocalisedTextUsage::GetConfirmKey(AlertTypes type)
{
    return Key(type, "_BUTTON_CONFIRM");
}

std::string AllertTypeLocalisedTextUsage::GetCancelKey(AlertTypes type)
{
    return Key(type, "_BUTTON_CANCEL");
}

std::vector<std::string> AllertTypeLocalisedTextUsage::GetUsedLocalisationKeys()
{
    std::vector<std::string> keys;
    for (int type = 1; type < int(std::size(typeNames)); ++type)
        for (auto key : {GetTitleKey, GetBodyKey, GetConfirmKey, GetCancelKey})
            keys.push_back(key(AlertTypes(type)));
    return keys;
}

// ---- Raising one ----

static void SetText(Label* label, const std::string& given, const std::string& key)
{
    label->SetText(given.empty() ? LocalisationSettings::GetTextValue(key, true) : given);
}

/// A button without any text isn't there.
static void SetButton(StandardButton* button, Label* label, const std::string& given, const std::string& key)
{
    bool hasText = !given.empty() || LocalisationSettings::HasKey(key);
    if (hasText)
        SetText(label, given, key);
    button->object().SetActive(hasText);
}

static bool IsAboutInternet(AlertTypes type)
{
    return type == AlertTypes::Internet_Recommended || type == AlertTypes::Internet_Required;
}

/// Whether an alert that is shown has to stay although another one comes.
static bool Outranks(AlertTypes shown, AlertTypes next)
{
    bool isFailure = shown == AlertTypes::Save_Failure || shown == AlertTypes::Load_Failure;
    return IsAboutInternet(shown) || (isFailure && !IsAboutInternet(next));
}

void AlertPanel::TriggerAlert(AlertTypes type, Delegate<> onConfirm, Delegate<> onCancel,
                              const std::string& title, const std::string& body, const std::string& confirm,
                              const std::string& cancel)
{
    using namespace AllertTypeLocalisedTextUsage;
    using enum AlertTypes;
    if (type == None || (isShowing() && Outranks(_currentAlertType, type)))
        return;

    _onConfirm = std::move(onConfirm);
    _onCancel = std::move(onCancel);
    _currentAlertType = type;
    _askedAt = Time::realNow();
    SetText(_txtTitle, title, GetTitleKey(type));
    SetText(_txtBody, body, GetBodyKey(type));
    // Some share the plain yes and no.
    SetButton(_btnConfirm, _txtConfirm, confirm,
              GetConfirmKey(type == Set_Resolution ? Overwrite_Save_Slot : type));
    SetButton(_btnCancel, _txtCancel, cancel,
              GetCancelKey(type == Set_Resolution || type == Rebind ? Overwrite_Save_Slot : type));
    if (type == Rebind && confirm.empty())
        _btnConfirm->object().SetActive(false); // there is nothing to confirm yet

    if (!isShowing())
        return Show();
    StopRoutines();
    Start(SelectDefaultButtonSoon());
}

Routine AlertPanel::SelectDefaultButtonSoon()
{
    co_await RealSeconds{0.2f};
    SelectDefaultButton();
}

void AlertPanel::SelectDefaultButton()
{
    bool isConfirm = _btnConfirm->object().activeSelf() && !losesSomething();
    StandardButton* button = isConfirm ? _btnConfirm : _btnCancel;
    button->SetEnabled(true);
    button->selectable().Select();
}

// ---- Its answer ----

void AlertPanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    _btnConfirm->onClickDirect.Add(this, &AlertPanel::OnClickConfirm);
    _btnCancel->onClickDirect.Add(this, &AlertPanel::OnClickCancel);
}

void AlertPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    _isCloseTriggered = false;
    SelectDefaultButton();
}

bool AlertPanel::losesSomething() const
{
    return _currentAlertType == AlertTypes::Overwrite_Save_Slot;
}

/// Nobody has read the question so soon: it is the second half of a double click on what raised it.
void AlertPanel::OnClickConfirm(StandardButton&)
{
    constexpr double readingTime = 0.6;
    if (!losesSomething() || Time::realNow() - _askedAt > readingTime)
        Answer(_onConfirm);
}

void AlertPanel::Answer(Delegate<> action)
{
    if (_currentAlertType == AlertTypes::Load_Failure) {
        action();
        Hide();
    } else {
        Hide(); // first, so that the action can raise the next alert
        action();
    }
}

/// Only the alert goes; the screen below it stays.
void AlertPanel::OnClickClose(StandardButton&)
{
    if (std::exchange(_isCloseTriggered, true))
        return;
    Messenger::Dispatch(NClosePanel{.panel = this});
    Hide();
}
