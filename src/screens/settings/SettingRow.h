#pragma once

#include "engine/event/Event.h"
#include "engine/object/Component.h"
#include "text/settings/SettingsManager.h"

/// Lets the switch or slider of its row set one of the player's settings, which designers choose by its name in
/// the settings file.
class SettingRow : public Component {
public:
    /// The player has changed it.
    Event<> onChanged;

    const AnySetting& setting() const { return _setting; }
    /// Brings the control to what holds now.
    void ShowValue();

    void OnCreate() override;

private:
    friend struct Description<SettingRow>;

    AnySetting _setting;
};
