#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "input/NewControls.h"

/// Owns the game's controls and tells the bus what the player does in menus.
class InputManager : public SceneSingleton<InputManager> {
public:
    /// None before `Initialise`.
    NewControls* input() const { return _input.get(); }
    /// Any button of any device, also while player input is off.
    InputAction& anyButton() { return _anyButton; }

    // Walking, interacting and playing; menus always listen. The last call wins.
    static void EnablePlayerInput();
    static void DisablePlayerInput();

    void EnableInputAndBtn();

    void Initialise() override;
    void OnEnable() override;

private:
    /// Sends a message whenever an action reaches that phase.
    template <class Message>
    void Announce(Event<const ActionEvent&>& phase);

    std::unique_ptr<NewControls> _input;
    InputAction _anyButton{"any", "/*/<button>"};
};
