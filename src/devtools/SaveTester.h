#pragma once

#include "engine/object/SceneObject.h"

class InputControl;

/// Alt with a digit, or with the key left of 1, loads a test slot while a level is played; with Shift it
/// saves there.
class SaveTester : public Component {
public:
    void OnCreate() override;

private:
    void OnControl(InputControl& control);
};
