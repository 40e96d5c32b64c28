/*
 * Binds the maps and actions of one shared input asset to typed members, so callers use a member
 * where they would otherwise look up a text name. Each map class names its map in its constructor,
 * then finds its actions in member initialisers, and each find also records which callback method
 * belongs to that action. Adding or removing a callbacks object walks those records to hook or
 * unhook it. A missing map or action throws during construction, so a finished object has its
 * references bound. The asset must outlive these objects, because they hold only pointers and
 * references into it.
 */
#pragma once

#include "engine/input/InputAction.h"

#include <algorithm>
#include <stdexcept>

/// One map of the game's controls, with its actions by name. `Callbacks` has a method for each action.
template <class Callbacks>
class ControlMap {
public:
    // The check in the body runs before the initialisers of the derived class's members. `Find`
    // can therefore use `_map` without testing it again.
    ControlMap(const InputActions& asset, std::string_view name) : _map(asset.FindMap(name))
    {
        if (!_map)
            throw std::invalid_argument("the controls have no map \"" + std::string(name) + "\"");
    }
    // A copy would list the same callbacks over the same actions. Removing one through either
    // object would unhook it while the other still listed it.
    ControlMap(const ControlMap&) = delete;

    // The constness of this object doesn't pass to the map: a const `ControlMap` still hands out a
    // map that can be changed.
    ActionMap& Get() const { return *_map; }
    operator ActionMap&() const { return *_map; }
    // Passes to the map alone. Callbacks stay listed and hooked while the map is disabled, so
    // enabling it again needs no second `AddCallbacks`.
    void Enable() { _map->Enable(); }
    void Disable() { _map->Disable(); }
    bool enabled() const { return _map->enabled(); }

    /// It hears all phases of all actions. Adding it twice changes nothing.
    void AddCallbacks(Callbacks* instance)
    {
        // Null is ignored. Without the search, a second call would hook the same instance and
        // method to each phase again, while one `RemoveCallbacks` erases all its list entries at
        // once.
        if (!instance || std::find(_callbacks.begin(), _callbacks.end(), instance) != _callbacks.end())
            return;
        _callbacks.push_back(instance);
        // The three phases of an action lead to the same method, so the listener has to look at
        // `event.phase` to tell them apart. For the nine actions of `RoamingActions`, one listener
        // makes 9 x 3 = 27 subscriptions.
        for (const Entry& entry : _entries)
            for (auto* phase : {&entry.action->started, &entry.action->performed, &entry.action->canceled})
                phase->Add(instance, entry.method);
    }

    void RemoveCallbacks(Callbacks* instance)
    {
        // `std::erase` returns how many entries it took out. Zero means that this instance isn't
        // listed, so there is nothing to unhook.
        if (std::erase(_callbacks, instance) == 0)
            return;
        // Must mirror the loop in `AddCallbacks`, with the same entries and phases; a phase
        // handled in only one of the two would leave a subscription behind or remove one that was
        // never made.
        for (const Entry& entry : _entries)
            for (auto* phase : {&entry.action->started, &entry.action->performed, &entry.action->canceled})
                phase->Remove(instance, entry.method);
    }

    /// In place of all others.
    void SetCallbacks(Callbacks* instance)
    {
        // Runs over a copy, because `RemoveCallbacks` erases from `_callbacks` and would
        // invalidate the iterators of a loop over the member itself.
        for (Callbacks* each : std::vector<Ref<Callbacks>>(_callbacks))
            RemoveCallbacks(each);
        // An instance that was already listed has been removed above and is hooked afresh here.
        // With null, nothing is added and the map is left without callbacks.
        AddCallbacks(instance);
    }

protected:
    using Method = void (Callbacks::*)(const ActionEvent&);

    // Meant for the member initialisers of derived classes: it gives the reference to bind and
    // notes the callback method in the same step. An action found after a listener was added would
    // not be hooked for that listener.
    InputAction& Find(std::string_view name, Method method)
    {
        InputAction* action = _map->Find(name);
        if (!action)
            throw std::invalid_argument("the controls have no action \"" + std::string(name) + "\"");
        // Recorded only after the null check, since `AddCallbacks` and `RemoveCallbacks`
        // dereference `entry.action` without one.
        _entries.push_back({action, method});
        return *action;
    }

private:
    // Ties an action to the method that hears it, so that hooking and unhooking can be one loop
    // for all maps.
    struct Entry {
        InputAction* action;
        Method method;
    };

    // Not owned, and not null once the constructor is through.
    ActionMap* _map;
    // Filled in the order in which the derived class declares its actions. It lives in the base so
    // that it exists before their initialisers run.
    std::vector<Entry> _entries;
    // What is hooked at present; it serves the duplicate check and lets `SetCallbacks` find whom
    // to remove.
    std::vector<Ref<Callbacks>> _callbacks;
};

// A new action needs a method here and a `Find` member in `RoamingActions`. As the methods are
// pure, each concrete listener must then implement it too.
class IRoamingActions {
public:
    virtual ~IRoamingActions() = default;
    virtual void OnMovement(const ActionEvent& event) = 0;
    virtual void OnView(const ActionEvent& event) = 0;
    virtual void OnResetView(const ActionEvent& event) = 0;
    virtual void OnInteract(const ActionEvent& event) = 0;
    virtual void OnJump(const ActionEvent& event) = 0;
    virtual void OnClick(const ActionEvent& event) = 0;
    virtual void OnClickPosition(const ActionEvent& event) = 0;
    virtual void OnTeleportModifier(const ActionEvent& event) = 0;
    virtual void OnSprint(const ActionEvent& event) = 0;
};

/// Walking about.
class RoamingActions : public ControlMap<IRoamingActions> {
public:
    explicit RoamingActions(const InputActions& asset) : ControlMap(asset, "Roaming") {}

    // These initialisers run after the base constructor, in order of declaration. The first name
    // that the map lacks throws, and the later ones aren't looked up.
    InputAction& Movement = Find("Movement", &IRoamingActions::OnMovement);
    InputAction& View = Find("View", &IRoamingActions::OnView);
    InputAction& ResetView = Find("ResetView", &IRoamingActions::OnResetView);
    InputAction& Interact = Find("Interact", &IRoamingActions::OnInteract);
    InputAction& Jump = Find("Jump", &IRoamingActions::OnJump);
    InputAction& Click = Find("Click", &IRoamingActions::OnClick);
    InputAction& ClickPosition = Find("ClickPosition", &IRoamingActions::OnClickPosition);
    InputAction& TeleportModifier = Find("TeleportModifier", &IRoamingActions::OnTeleportModifier);
    InputAction& Sprint = Find("Sprint", &IRoamingActions::OnSprint);
};

class IHarmonicaActions {
public:
    virtual ~IHarmonicaActions() = default;
    virtual void OnHarmonica(const ActionEvent& event) = 0;
    virtual void OnFlute(const ActionEvent& event) = 0;
    virtual void OnDrum(const ActionEvent& event) = 0;
    virtual void OnPlay(const ActionEvent& event) = 0;
    virtual void OnNextInstrument(const ActionEvent& event) = 0;
};

/// Choosing and playing the instruments.
class HarmonicaActions : public ControlMap<IHarmonicaActions> {
public:
    explicit HarmonicaActions(const InputActions& asset) : ControlMap(asset, "Harmonica") {}

    InputAction& Harmonica = Find("Harmonica", &IHarmonicaActions::OnHarmonica);
    InputAction& Flute = Find("Flute", &IHarmonicaActions::OnFlute);
    InputAction& Drum = Find("Drum", &IHarmonicaActions::OnDrum);
    InputAction& Play = Find("Play", &IHarmonicaActions::OnPlay);
    // The text must match the asset, not the member: here the action's name has a space.
    InputAction& NextInstrument = Find("Next Instrument", &IHarmonicaActions::OnNextInstrument);
};

class IUIActions {
public:
    virtual ~IUIActions() = default;
    virtual void OnNavigate(const ActionEvent& event) = 0;
    virtual void OnSubmit(const ActionEvent& event) = 0;
    virtual void OnCancel(const ActionEvent& event) = 0;
    virtual void OnPoint(const ActionEvent& event) = 0;
    // `IRoamingActions` has a method of the same name and signature. A class that implements both
    // interfaces with one `OnClick` hears the clicks of both maps in it.
    virtual void OnClick(const ActionEvent& event) = 0;
    virtual void OnScrollWheel(const ActionEvent& event) = 0;
    virtual void OnMiddleClick(const ActionEvent& event) = 0;
    virtual void OnRightClick(const ActionEvent& event) = 0;
    virtual void OnTrackedDevicePosition(const ActionEvent& event) = 0;
    virtual void OnTrackedDeviceOrientation(const ActionEvent& event) = 0;
    virtual void OnDebugMenu(const ActionEvent& event) = 0;
    virtual void OnUserFeedback(const ActionEvent& event) = 0;
    virtual void OnRestartDemo(const ActionEvent& event) = 0;
    virtual void OnCriticalDialogueNext(const ActionEvent& event) = 0;
    virtual void OnSkipDialogue(const ActionEvent& event) = 0;
    virtual void OnTriggerPause(const ActionEvent& event) = 0;
    virtual void OnSubmitByHold(const ActionEvent& event) = 0;
    virtual void OnCancelByHold(const ActionEvent& event) = 0;
    virtual void OnQuestlog(const ActionEvent& event) = 0;
    virtual void OnInventory(const ActionEvent& event) = 0;
    virtual void OnMap(const ActionEvent& event) = 0;
    virtual void OnMainTabs(const ActionEvent& event) = 0;
    virtual void OnSelectableScrollLeft(const ActionEvent& event) = 0;
    virtual void OnSelectableScrollRight(const ActionEvent& event) = 0;
};

/// Menus and dialogue.
class UIActions : public ControlMap<IUIActions> {
public:
    explicit UIActions(const InputActions& asset) : ControlMap(asset, "UI") {}

    InputAction& Navigate = Find("Navigate", &IUIActions::OnNavigate);
    InputAction& Submit = Find("Submit", &IUIActions::OnSubmit);
    InputAction& Cancel = Find("Cancel", &IUIActions::OnCancel);
    InputAction& Point = Find("Point", &IUIActions::OnPoint);
    InputAction& Click = Find("Click", &IUIActions::OnClick);
    InputAction& ScrollWheel = Find("ScrollWheel", &IUIActions::OnScrollWheel);
    InputAction& MiddleClick = Find("MiddleClick", &IUIActions::OnMiddleClick);
    InputAction& RightClick = Find("RightClick", &IUIActions::OnRightClick);
    InputAction& TrackedDevicePosition = Find("TrackedDevicePosition", &IUIActions::OnTrackedDevicePosition);
    InputAction& TrackedDeviceOrientation =
        Find("TrackedDeviceOrientation", &IUIActions::OnTrackedDeviceOrientation);
    InputAction& DebugMenu = Find("DebugMenu", &IUIActions::OnDebugMenu);
    InputAction& UserFeedback = Find("UserFeedback", &IUIActions::OnUserFeedback);
    InputAction& RestartDemo = Find("RestartDemo", &IUIActions::OnRestartDemo);
    InputAction& CriticalDialogueNext = Find("CriticalDialogueNext", &IUIActions::OnCriticalDialogueNext);
    InputAction& SkipDialogue = Find("SkipDialogue", &IUIActions::OnSkipDialogue);
    InputAction& TriggerPause = Find("TriggerPause", &IUIActions::OnTriggerPause);
    InputAction& SubmitByHold = Find("SubmitByHold", &IUIActions::OnSubmitByHold);
    InputAction& CancelByHold = Find("CancelByHold", &IUIActions::OnCancelByHold);
    // Another name with a space in the asset, unlike the member and the method.
    InputAction& Questlog = Find("Quest log", &IUIActions::OnQuestlog);
    InputAction& Inventory = Find("Inventory", &IUIActions::OnInventory);
    InputAction& Map = Find("Map", &IUIActions::OnMap);
    InputAction& MainTabs = Find("MainTabs", &IUIActions::OnMainTabs);
    InputAction& SelectableScrollLeft = Find("SelectableScrollLeft", &IUIActions::OnSelectableScrollLeft);
    InputAction& SelectableScrollRight = Find("SelectableScrollRight", &IUIActions::OnSelectableScrollRight);
};

/// The game's one set of controls, read from "input/New Controls". `InputManager` owns it; everybody reads
/// the actions from there, and what the player rebinds holds for all.
class NewControls {
public:
    /// The file's one copy, also before there is an `InputManager`. Fails when it can't be read.
    static InputActions& Definition();

    /// Fails when the file lacks a map or an action.
    NewControls();

    // Must stay declared above the maps. Members are initialised in order of declaration, and the
    // three below take this reference in their initialisers.
    InputActions& asset;

    RoamingActions Roaming{asset};
    HarmonicaActions Harmonica{asset};
    UIActions UI{asset};

    // Goes to the asset as a whole; to switch a single map, use `Enable` and `Disable` of that
    // member.
    void Enable() { asset.Enable(); }
    void Disable() { asset.Disable(); }

    bool Contains(const InputAction& action) const;
    /// By "Map/Action", by name or by id.
    InputAction* FindAction(std::string_view nameOrId, bool throwIfNotFound = false) const;
    /// The index of the first binding that fits, among those of `action`; -1 when there is none.
    int FindBinding(const BindingMask& mask, InputAction*& action) const;

    // Schemes are found by text, so these names must match those in the asset.
    // `InputDeviceDetector` compares the player's current scheme with the same "Gamepad".
    const ControlScheme& GamepadScheme() const { return Scheme("Gamepad"); }
    const ControlScheme& KeyboardMouseScheme() const { return Scheme("Keyboard&Mouse"); }
    const ControlScheme& TouchScheme() const { return Scheme("Touch"); }
    const ControlScheme& JoystickScheme() const { return Scheme("Joystick"); }

private:
    const ControlScheme& Scheme(std::string_view name) const;
};
