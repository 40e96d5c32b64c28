#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Component.h"
#include "screens/remapping/Rebinding.h"

class RootPanel;
class Selectable;
class StandardButton;
enum class ConsoleType : int;
enum class ControllerType : int;
struct NControllerUpdate;

/// The part of the settings screen where the player replaces controls: for each of `RemappableControls` a
/// button with the key's name and one with the gamepad's icon. What was replaced is kept with the settings.
class InputRemapper : public Component {
public:
    // While the screen is shown.
    void AddListeners();
    void RemoveListeners();
    /// Whether one of its buttons stands there.
    bool IsIn(const SceneObject& row) const;
    /// Leads keyboards and gamepads through the buttons of their own kind.
    void SetNavigation(bool isGamepad);
    /// "key" or "button": what works that binding.
    static std::string GetInputTypeString(const InputAction& action, int index);

    // What the player answers when the control belongs to another action.
    void OnConfirmConflictApply();
    void OnCancelConflictApply();

    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;

private:
    friend struct Description<InputRemapper>;

    void LoadRebinds();
    void SaveRebinds();
    void Rebind(int row, bool isKey, StandardButton& button);
    void OnHideAlert(RootPanel& alert);
    void OnResult(Rebinding::Result result);
    void OnClickReset(StandardButton& button);
    void OnControllerUpdate(NControllerUpdate& message);
    /// Whether the icons suit this device, too. Remembers the family of a gamepad.
    bool KeepIcon(ConsoleType console, ControllerType controller);
    void SetCurrentSelected();
    void UpdateAllOverlay();

    // In the order of the controls. The first child of a gamepad's button holds the icon.
    std::vector<Ref<StandardButton>> _allKeyBtns;
    std::vector<Ref<StandardButton>> _allCtrlBtns;
    Ref<StandardButton> _resetBtn;
    Ref<Selectable> _selectableAbove;         // while the dyslexia-friendly font is offered
    Ref<Selectable> _selectableAboveNonLatin; // while it isn't

    std::unique_ptr<Rebinding> _rebinding; // none without controls
    Ref<StandardButton> _currentBtn;       // that was clicked last
    ConsoleType _prevConsoleType{};        // of the last gamepad
    Ref<Selectable> _oriNonLatinBelowSelectable;
    Listening _whileShown;
    Listening _whileAsking;
};
