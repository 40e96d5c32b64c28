/*
 * Connects the switch or slider of a row with one setting. The setting is read from its name into
 * a pointer to either a toggle or an amount; OnCreate passes the player's changes on to it, and
 * ShowValue goes the other way.
 */
#include "screens/settings/SettingRow.h"

#include "engine/canvas/controls/Slider.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "ui/buttons/StandardToggleButton.h"

namespace Value {
template <>
struct Kind<AnySetting> : Plain<AnySetting> {
    static constexpr const char* form = "name of a setting";
    static void Read(const Json& json, AnySetting& value, FieldReader& reader)
    {
        value = SettingsManager::Find(json.AsText());
        // An unknown name leaves both pointers null, which is reported here while reading.
        if (!value.toggle && !value.amount)
            reader.Problem("there is no setting \"" + json.AsText() + "\" that a row could show");
    }
    static Json Write(const AnySetting& value)
    {
        return value.toggle ? value.toggle->key : value.amount ? value.amount->key : "";
    }
};
} // namespace Value

COMPONENT(SettingRow).field("setting", &SettingRow::_setting);

void SettingRow::OnCreate()
{
    auto* button = GetInChildren<StandardToggleButton>(true);
    auto* slider = GetInChildren<Slider>(true);
    // The kind of setting decides, not the control alone: a toggle whose row has only a slider
    // matches neither branch and is logged.
    if (_setting.toggle && button)
        button->onClickDirect.Add(this, [this, button](StandardButton&) {
            *_setting.toggle = button->isOn();
            onChanged();
        });
    else if (_setting.amount && slider)
        slider->onValueChanged.Add(this, [this](float value) {
            *_setting.amount = value;
            onChanged();
        });
    else
        Log::Content(object().path(), "SettingRow needs a switch or a slider that suits its setting");
}

void SettingRow::ShowValue()
{
    if (auto* button = GetInChildren<StandardToggleButton>(true); button && _setting.toggle)
        button->ToggleGraphic(*_setting.toggle);
    if (auto* slider = GetInChildren<Slider>(true); slider && _setting.amount)
        slider->SetValue(*_setting.amount);
}
