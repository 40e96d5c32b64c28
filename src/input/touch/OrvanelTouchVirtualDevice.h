#pragma once

#include "engine/input/InputDevice.h"

/// The on-screen controls write into this device, and the touch bindings read it, so that touch plays through
/// the same actions as a gamepad. The first on-screen control that is enabled adds it.
///
/// Its record has 12 bytes: the buttons' bits, then the stick's x and y.
class OrvanelTouchVirtualDevice : public InputDevice {
public:
    enum class OrvanelVirtualButtons {
        Interact = 0,
        PlayMusic = 1,
        Jump = 2,
        NextInstrument = 4,
        Harmonic = 8,
        Flute = 16,
        Drum = 32,
        Quit = 64,
        Run = 128
    };

    /// The one that was used last; none before the first is added.
    static OrvanelTouchVirtualDevice* current();

    InputControl& buttonInteract() const { return *_buttonInteract; }
    InputControl& buttonPlayMusic() const { return *_buttonPlayMusic; }
    InputControl& buttonJump() const { return *_buttonJump; }
    InputControl& buttonNextInstrument() const { return *_buttonNextInstrument; }
    InputControl& virtualJoystick() const { return *_virtualJoystick; }

    /// One of the first four buttons; others are an error.
    InputControl& operator[](OrvanelVirtualButtons button) const;

protected:
    void FinishSetup() override;

private:
    InputControl* _buttonInteract = nullptr;
    InputControl* _buttonPlayMusic = nullptr;
    InputControl* _buttonJump = nullptr;
    InputControl* _buttonNextInstrument = nullptr;
    InputControl* _virtualJoystick = nullptr;
};
