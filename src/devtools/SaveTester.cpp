#include "devtools/SaveTester.h"

#include "core/save/SaveManager.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"

#include <cctype>

COMPONENT(SaveTester);

void SaveTester::OnCreate()
{
    Input::onControl().Add(this, &SaveTester::OnControl);
}

void SaveTester::OnControl(InputControl& control)
{
    InputDevice& keyboard = control.device();
    if (!LevelManager::isReady() || !control.isNewlyPressed() || !keyboard.Is("Keyboard") ||
        !keyboard.Find("alt")->isPressed())
        return;
    bool isDigit = control.name().size() == 1 && std::isdigit(static_cast<unsigned char>(control.name()[0]));
    if (!isDigit && control.name() != "backquote")
        return;
    std::string slot = isDigit ? "testSlot " + control.displayName() : "Editor Slot";
    if (keyboard.Find("shift")->isPressed())
        SaveManager::Save(slot, isDigit);
    else
        SaveManager::LoadFromTestSlot(slot);
}
