#pragma once

#include "ui/panels/RootPanel.h"

#include <string>
#include <vector>

class Label;

enum class AlertTypes {
    None,
    Overwrite_Save_Slot,
    Set_Resolution,
    Quit,
    Internet_Lost,
    Save_Failure,
    Load_Failure,
    Internet_Required,
    Internet_Recommended,
    Rebind
};

/// The keys of an alert's texts.
namespace AllertTypeLocalisedTextUsage {
std::string GetTitleKey(AlertTypes type);
std::string GetBodyKey(AlertTypes type);
std::string GetConfirmKey(AlertTypes type);
std::string GetCancelKey(AlertTypes type);

/// All that an alert can need, for translators.
std::vector<std::string> GetUsedLocalisationKeys();
} // namespace AllertTypeLocalisedTextUsage

/// Asks the player something, or says that something went wrong. One at a time.
class AlertPanel : public RootPanel {
public:
    AlertTypes currentAlertType() const { return _currentAlertType; }

    /// Shows the alert, in place of one that is shown already; lesser ones are refused while an important
    /// one is. Texts that are left empty are those of the type. Closing it otherwise calls neither action.
    void TriggerAlert(AlertTypes type, Delegate<> onConfirm = {}, Delegate<> onCancel = {},
                      const std::string& title = "", const std::string& body = "",
                      const std::string& confirm = "", const std::string& cancel = "");

    bool coversHud() const override { return true; }

    void Initialise() override;

protected:
    void OnShowComplete() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<AlertPanel>;

    bool losesSomething() const;
    void OnClickConfirm(StandardButton&);
    void OnClickCancel(StandardButton&) { Answer(_onCancel); }
    void Answer(Delegate<> action);
    void SelectDefaultButton();
    Routine SelectDefaultButtonSoon();

    Ref<Label> _txtTitle;
    Ref<Label> _txtBody;
    Ref<StandardButton> _btnConfirm;
    Ref<Label> _txtConfirm;
    Ref<StandardButton> _btnCancel;
    Ref<Label> _txtCancel;

    Delegate<> _onConfirm;
    Delegate<> _onCancel;
    AlertTypes _currentAlertType = AlertTypes::None;
    bool _isCloseTriggered = false;
    double _askedAt = 0;
};
