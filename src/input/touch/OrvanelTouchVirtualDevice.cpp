/*
 * Registers the layout of the touch HUD's device and gives quick access to its main controls. The
 * layout has to be defined before a device is made from it, and the setup then finds the controls
 * by name.
 */
#include "input/touch/OrvanelTouchVirtualDevice.h"

#include <stdexcept>

// Initialising this reference does the registering, so it has to stay although nothing reads it.
// The stick starts at byte 4, behind the buttons' bits, and its x and y fill the other 8 of the 12
// bytes.
[[maybe_unused]] static const DeviceLayout& layout =
    DeviceLayout::Define("OrvanelTouchVirtualDevice", "Orvanel Touch")
        .Class<OrvanelTouchVirtualDevice>()
        .Record("ORVN", 12)
        .Button("buttonPlayMusic", "Play Music", "Play", 1)
        .Button("buttonInteract", "Interact", "Interact", 0)
        .Button("buttonNextInstrument", "Next Instrument", "Instrument", 4)
        .Button("Harmonica", "Harmonica", "Harmonica", 8)
        .Button("buttonJump", "Jump/Climb", "Jump", 2)
        .Button("flute", "Flute", "Flute", 16)
        .Button("Drum", "Drum", "Drum", 5)
        .Button("Quit", "Quit", "Quit", 6)
        .Button("run", "Run", "Run", 7)
        .Stick("virtualJoystick", "Virtual Joystick", "VS", 4);

OrvanelTouchVirtualDevice* OrvanelTouchVirtualDevice::current()
{
    return static_cast<OrvanelTouchVirtualDevice*>(InputDevices::Current("OrvanelTouchVirtualDevice"));
}

void OrvanelTouchVirtualDevice::FinishSetup()
{
    // These names have to match the layout's, and the accessors dereference the results.
    _buttonInteract = Find("buttonInteract");
    _buttonPlayMusic = Find("buttonPlayMusic");
    _buttonJump = Find("buttonJump");
    _buttonNextInstrument = Find("buttonNextInstrument");
    _virtualJoystick = Find("virtualJoystick");
}

InputControl& OrvanelTouchVirtualDevice::operator[](OrvanelVirtualButtons button) const
{
    switch (button) {
    case OrvanelVirtualButtons::Interact:
        return buttonInteract();
    case OrvanelVirtualButtons::PlayMusic:
        return buttonPlayMusic();
    case OrvanelVirtualButtons::Jump:
        return buttonJump();
    case OrvanelVirtualButtons::NextInstrument:
        return buttonNextInstrument();
    default:
        throw std::invalid_argument("button");
    }
}
