#pragma once

#include "ui/buttons/StandardButton.h"

#include <string>

/// One of a group in which the last clicked one is selected.
class StandardRadioButton : public StandardButton {
public:
    const std::string& groupId() const { return _groupId; }
    void SetGroupId(std::string id);

    void Initialise() override;
    void SetSelected(bool isSelected, bool isTogglingInput = false) override;

protected:
    void OnClick() override;

private:
    friend struct Description<StandardRadioButton>;

    std::string _groupId = "RadioButton";
};
