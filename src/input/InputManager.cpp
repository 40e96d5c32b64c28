#include "input/InputManager.h"

#include "engine/object/Describe.h"
#include "input/InputMessages.h"

COMPONENT(InputManager);

template <class Message>
void InputManager::Announce(Event<const ActionEvent&>& phase)
{
    phase.Add(this, [](const ActionEvent&) { Messenger::Dispatch(Message{}); });
}

void InputManager::Initialise()
{
    if (_input)
        return;
    SceneSingleton::Initialise();

    _input = std::make_unique<NewControls>();
    UIActions& ui = _input->UI;
    Announce<NUiInputClickPerformed>(ui.Click.performed);
    Announce<NUiInputCancelPerformed>(ui.Cancel.performed);
    Announce<NUiInputCancelHoldStarted>(ui.CancelByHold.started);
    Announce<NUiInputCancelHoldCanceled>(ui.CancelByHold.canceled);
    Announce<NUiInputCancelHoldPerformed>(ui.CancelByHold.performed);
    Announce<NUiInputSubmitHoldStarted>(ui.SubmitByHold.started);
    Announce<NUiInputSubmitHoldCanceled>(ui.SubmitByHold.canceled);
    Announce<NUiInputSubmitHoldPerformed>(ui.SubmitByHold.performed);
    Announce<NUiInputAnyPerformed>(_anyButton.performed);
}

void InputManager::OnEnable()
{
    if (_input)
        EnableInputAndBtn();
}

void InputManager::EnableInputAndBtn()
{
    _input->Enable();
    _anyButton.Enable();
}

void InputManager::EnablePlayerInput()
{
    if (InputManager* manager = instance()) {
        manager->_input->Roaming.Enable();
        manager->_input->Harmonica.Enable();
    }
}

void InputManager::DisablePlayerInput()
{
    if (InputManager* manager = instance()) {
        manager->_input->Roaming.Disable();
        manager->_input->Harmonica.Disable();
    }
}
