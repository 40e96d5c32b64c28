#include "screens/remapping/InputRemapper.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/input/ControlPath.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/RichText.h"
#include "engine/tween/Tween.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "input/navigation/CustomSelectable.h"
#include "input/prompts/ConsoleDetector.h"
#include "input/prompts/ControllerIconMapper.h"
#include "input/prompts/IconHolder.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"
#include "ui/buttons/StandardButton.h"
#include "ui/fonts/FontManager.h"

COMPONENT(InputRemapper)
    .field("allKeyBtns", &InputRemapper::_allKeyBtns)
    .field("allCtrlBtns", &InputRemapper::_allCtrlBtns)
    .field("resetBtn", &InputRemapper::_resetBtn)
    .field("selectableAbove", &InputRemapper::_selectableAbove)
    .field("selectableAboveNonLatin", &InputRemapper::_selectableAboveNonLatin);

static constexpr float alertHideDelay = 0.2f;

static InputActions& Controls()
{
    return InputManager::instance()->input()->asset;
}

// ---- Setting up ----

void InputRemapper::OnCreate()
{
    auto connect = [this](StandardButton* button, auto onClick) {
        if (!button)
            return;
        button->onClickDirect.Add(this, onClick);
        button->onSetSelected.Add(this, [](StandardButton& button, bool isSelected) {
            if (auto* group = button.Get<CanvasGroup>())
                group->SetAlpha(isSelected ? 1 : 0.6f);
        });
    };
    for (int row = 0; row < int(_allKeyBtns.size()); ++row)
        connect(_allKeyBtns[row], [this, row](StandardButton& button) { Rebind(row, true, button); });
    for (int row = 0; row < int(_allCtrlBtns.size()); ++row)
        connect(_allCtrlBtns[row], [this, row](StandardButton& button) { Rebind(row, false, button); });
    connect(_resetBtn, [this](StandardButton& button) { OnClickReset(button); });
    if (_selectableAboveNonLatin)
        _oriNonLatinBelowSelectable = _selectableAboveNonLatin->navigation().down;
}

void InputRemapper::OnStart()
{
    size_t count = RemappableControls().size();
    if (_allKeyBtns.size() != count || _allCtrlBtns.size() != count)
        return Log::Content(object().path(),
                            "InputRemapper needs " + std::to_string(count) + " buttons of each kind");
    if (!InputManager::hasInstance())
        return;
    _rebinding = std::make_unique<Rebinding>(Controls());
    _rebinding->onResult.Add(this, &InputRemapper::OnResult);
    LoadRebinds();
}

void InputRemapper::OnDisable()
{
    OnCancelConflictApply();
}

void InputRemapper::LoadRebinds()
{
    Controls().LoadOverrides(SettingsManager::remapInputSettings.value());
    UpdateAllOverlay();
}

void InputRemapper::SaveRebinds()
{
    SettingsManager::remapInputSettings = Controls().SaveOverrides();
    UpdateAllOverlay();

    // The prompts behind the menu show the new buttons, too.
    QConsoleType now = Messenger::Ask<QConsoleType>();
    Messenger::Dispatch(NControllerUpdate{.scheme = ConsoleDetector::iconMapper(),
                                          .consoleType = now.consoleType,
                                          .controllerType = now.controllerType});
}

// ---- Replacing a control ----

void InputRemapper::Rebind(int row, bool isKey, StandardButton& button)
{
    _currentBtn = &button;
    if (!_rebinding)
        return;
    _rebinding->Start(RemappableControls()[row].Find(Controls(), isKey));
    if (auto* alert = UIController::Find<AlertPanel>()) {
        _whileAsking.End();
        _whileAsking.To(alert->onHideCompleteCallback, this, &InputRemapper::OnHideAlert);
        alert->TriggerAlert(AlertTypes::Rebind, {}, {this, &InputRemapper::OnCancelConflictApply});
    }
}

/// Whatever closed it: nothing is waited for, and the player is back at the button.
void InputRemapper::OnHideAlert(RootPanel&)
{
    _whileAsking.End();
    OnCancelConflictApply();
    SetCurrentSelected();
}

void InputRemapper::OnResult(Rebinding::Result result)
{
    auto* alert = UIController::Find<AlertPanel>();
    if (result == Rebinding::Result::Taken) {
        auto text = [](const char* key) { return LocalisationSettings::GetTextValue(key, true); };
        if (alert)
            alert->TriggerAlert(
                AlertTypes::Rebind, {this, &InputRemapper::OnConfirmConflictApply},
                {this, &InputRemapper::OnCancelConflictApply}, text("PANEL_ALERT_SET_RESOLUTION_TITLE"),
                text("PANEL_ALERT_REBIND_CONFLICT_BODY_ALT"), text("PANEL_ALERT_REBIND_BUTTON_CONFIRM"));
        return;
    }
    if (result == Rebinding::Result::Bound)
        SaveRebinds();
    if (alert && alert->isShowing())
        alert->Hide(alertHideDelay);
    else
        SetCurrentSelected();
}

void InputRemapper::OnConfirmConflictApply()
{
    if (!_rebinding)
        return;
    _rebinding->Swap();
    SaveRebinds();
}

void InputRemapper::OnCancelConflictApply()
{
    if (_rebinding)
        _rebinding->Cancel();
}

void InputRemapper::OnClickReset(StandardButton& button)
{
    _currentBtn = &button;
    if (_rebinding) {
        Controls().RemoveOverrides();
        SaveRebinds();
    }
    SetCurrentSelected();
}

void InputRemapper::SetCurrentSelected()
{
    if (!_currentBtn)
        return;
    _currentBtn->SetEnabled(true);
    _currentBtn->selectable().Select();
    Transform& transform = _currentBtn->transform();
    Tween::InTurn({Tween::Scale(transform, 1.6f, 0.2f), Tween::Scale(transform, 1.3f, 0.2f)}).SetRealTime();
}

// ---- What the buttons show ----

void InputRemapper::UpdateAllOverlay()
{
    // Without the gamepad its icons stay.
    bool isThere = _prevConsoleType != ConsoleType::None &&
                   Messenger::Ask<QConsoleType>().consoleType == _prevConsoleType;
    ControllerIconMapper* icons = isThere ? ConsoleDetector::iconMapper() : nullptr;
    for (size_t row = 0; row < RemappableControls().size(); ++row) {
        const RemappableControl& control = RemappableControls()[row];
        std::string key = control.Find(Controls(), true).binding().effectivePath();
        auto* label = _allKeyBtns[row] ? _allKeyBtns[row]->GetInChildren<RichText>(true) : nullptr;
        if (label)
            label->SetText(key.ends_with('/') ? "<color=red>Not set</color>" : ControlPath::Readable(key));

        if (!_allCtrlBtns[row] || !icons)
            continue;
        std::string button = control.Find(Controls(), false).binding().effectivePath();
        const std::vector<SceneObject*>& children = _allCtrlBtns[row]->object().children();
        if (!children.empty())
            FillIconHolder(*children.front(),
                           icons->GetControllerIcon(ControllerIconMapper::GetControllerPath(button)));
    }
}

void InputRemapper::AddListeners()
{
    _whileShown.To<NControllerUpdate, &InputRemapper::OnControllerUpdate>(this);
    QConsoleType now = Messenger::Ask<QConsoleType>();
    NControllerUpdate update{.consoleType = now.consoleType, .controllerType = now.controllerType};
    OnControllerUpdate(update);
}

void InputRemapper::RemoveListeners()
{
    _whileShown.End();
}

bool InputRemapper::IsIn(const SceneObject& row) const
{
    auto isThere = [&](const StandardButton* each) { return each && each->object().IsBelow(row); };
    return isThere(_resetBtn) || std::any_of(_allKeyBtns.begin(), _allKeyBtns.end(), isThere);
}

std::string InputRemapper::GetInputTypeString(const InputAction& action, int index)
{
    return ControlPath::Layout(action.bindings()[index].effectivePath()) == "Keyboard" ? "key" : "button";
}

bool InputRemapper::KeepIcon(ConsoleType console, ControllerType controller)
{
    if (console == ConsoleType::None || console == _prevConsoleType)
        return true;
    if (controller == ControllerType::Gamepad)
        _prevConsoleType = console;
    return false;
}

void InputRemapper::OnControllerUpdate(NControllerUpdate& message)
{
    if (!object().activeInHierarchy() || !_rebinding)
        return;
    bool isGamepad = message.controllerType == ControllerType::Gamepad && InputDevices::Current("Gamepad");
    bool isNewFamily = isGamepad && !KeepIcon(message.consoleType, message.controllerType);
    for (StandardButton* button : _allCtrlBtns)
        if (button)
            button->object().SetActive(_prevConsoleType != ConsoleType::None);
    SetNavigation(isGamepad);
    UpdateAllOverlay();
    if (!isNewFamily || !_rebinding->isRunning())
        return;
    _rebinding->Cancel();
    if (auto* alert = UIController::Find<AlertPanel>())
        alert->Hide(alertHideDelay);
}

static void Lead(Selectable* from, Ref<Selectable> Navigation::*direction, Selectable* to)
{
    if (!from)
        return;
    Navigation navigation = from->navigation();
    navigation.*direction = to;
    from->SetNavigation(navigation);
}

static void SetReachable(const std::vector<Ref<StandardButton>>& buttons, bool isReachable)
{
    for (StandardButton* button : buttons) {
        if (!button)
            continue;
        Navigation navigation = button->selectable().navigation();
        navigation.mode = isReachable ? Navigation::Mode::Automatic : Navigation::Mode::None;
        button->selectable().SetNavigation(navigation);
    }
}

void InputRemapper::SetNavigation(bool isGamepad)
{
    SetReachable(_allCtrlBtns, isGamepad);
    SetReachable(_allKeyBtns, !isGamepad);
    const std::vector<Ref<StandardButton>>& buttons = isGamepad ? _allCtrlBtns : _allKeyBtns;
    const std::vector<Ref<StandardButton>>& others = isGamepad ? _allKeyBtns : _allCtrlBtns;
    EventSystem* events = EventSystem::current();
    for (size_t row = 0; row < buttons.size() && row < others.size(); ++row)
        if (buttons[row] && buttons[row]->isActiveAndEnabled() && others[row] && events &&
            events->selected() == &others[row]->object())
            buttons[row]->selectable().Select(); // no direction leads away from the others
    if (buttons.empty() || !buttons.front() || !buttons.back())
        return;
    Selectable* first = &buttons.front()->selectable();
    bool hasFontOption = DyslexicFontSwapper::showDyslexicOption();
    Selectable* above = hasFontOption ? _selectableAbove : _selectableAboveNonLatin;
    if (hasFontOption)
        Lead(_selectableAboveNonLatin, &Navigation::down, _oriNonLatinBelowSelectable);
    Lead(above, &Navigation::down, first);
    Lead(first, &Navigation::up, above);
    if (_resetBtn)
        Lead(&_resetBtn->selectable(), &Navigation::up, &buttons.back()->selectable());
}
