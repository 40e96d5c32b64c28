/*
 * Sends a component's values to the first control that its path finds, as if a device had written
 * them. Disabling sends zero before it lets go of the device, so the control isn't left pressed.
 * Without a device, as when the path finds nothing, sending does nothing.
 */
#include "engine/input/OnScreenControl.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

COMPONENT(OnScreenControl).field("controlPath", &OnScreenControl::m_ControlPath);

void OnScreenControl::OnEnable()
{
    if (!InputDevices::Current(ControlPath::Layout(m_ControlPath)))
        InputDevices::Add(ControlPath::Layout(m_ControlPath));

    std::vector<InputControl*> found = ControlPath::Find(m_ControlPath);
    if (found.empty())
        return Log::Content(object().path(), "there is no control \"" + m_ControlPath + "\"");
    _control = found.front();
    _device = &_control->device();
}

void OnScreenControl::OnDisable()
{
    SendValueToControl(0);
    _device = nullptr;
}

void OnScreenControl::SendValueToControl(Vector2 value)
{
    if (_device)
        Input::Send(*_control, value);
}
