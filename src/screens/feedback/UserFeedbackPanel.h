#pragma once

#include "engine/run/RoutineSlot.h"
#include "engine/web/WebRequest.h"
#include "text/localisation/LocalisedText.h"
#include "ui/panels/RootPanel.h"

class Dropdown;
class InputField;
class Toggle;

/// Where the player writes to the makers, while the game stands still. A letter that doesn't get through stays here
/// until it does.
class UserFeedbackPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }

    // The two buttons.
    void SubmitTicket();
    void CancelTicket();

    void Initialise() override;
    void Show(float delay = 0) override;
    bool TryTriggerCancelAction() override;

protected:
    void OnShowComplete() override;
    void OnHideComplete() override;

private:
    friend struct Description<UserFeedbackPanel>;

    void RememberData();
    void DoSubmit();
    Routine Send(WebRequest::Form letter);
    /// Not while the player walks, or writes the next one.
    bool CanTell() const;

    Ref<InputField> _name;
    Ref<InputField> _email;
    Ref<InputField> _message;
    Ref<Dropdown> _type;
    Ref<Dropdown> _category;
    Ref<Toggle> _locationSpecificToggle;
    bool _shouldSubmitAfterHide = false;

    std::vector<TextKey> _types; // how each one is called, in their order
    std::vector<TextKey> _categories;
    std::string _address;     // of the server that takes the letters
    Ref<SceneObject> _wayHere; // isn't there while there is no address
    RoutineSlot _sending;
};
