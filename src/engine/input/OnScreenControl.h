#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <string>

class InputControl;
class InputDevice;

/// Base of what the player touches on the screen in place of a real control. While enabled it writes to the
/// control of its path, on a device that is added when there is none.
class OnScreenControl : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    void SendValueToControl(Vector2 value);
    void SendValueToControl(float value) { SendValueToControl(Vector2(value, 0)); }

private:
    friend struct Description<OnScreenControl>;

    std::string m_ControlPath;
    Ref<InputDevice> _device;
    InputControl* _control = nullptr; // of that device
};
