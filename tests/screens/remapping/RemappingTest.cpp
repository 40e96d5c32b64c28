/*
 * Checks the replacing of controls, first through Rebinding alone and then through the whole
 * InputRemapper screen. Presses are fed in as device input, Rebinding reports a Result, and the
 * tests read the binding's effective path from the controls that InputManager shares. A control
 * that is already in use is reported as taken and changes hands only on Swap. The screen tests go
 * on to follow a replacement into the button's label, the stored settings and a reload of the
 * scene. The last test checks the controls file itself for bindings that the remapping needs.
 */
#include "core/messages/ScreenMessages.h"
#include "engine/World.h"
#include "engine/canvas/EventSystem.h"
#include "engine/input/InputDevice.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"
#include "engine/text/Label.h"
#include "input/GameControls.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "input/navigation/CustomSelectable.h"
#include "input/prompts/PromptPaths.h"
#include "screens/remapping/InputRemapper.h"
#include "text/settings/SettingsManager.h"
#include "ui/buttons/StandardButton.h"

using Result = Rebinding::Result;

class RemappingTest : public World {
protected:
    RemappingTest() { Files::SetContent(CONTENT_DIR); }

    static std::string PathOf(const std::string& action, bool isKey, const char* path = "")
    {
        // An action with several bindings needs the path to tell them apart. The search goes by
        // the authored path and the answer is the effective one, so after a swap
        // "<Keyboard>/upArrow" still finds its binding and may yield "<Keyboard>/downArrow".
        return RemappableControl{action.c_str(), path, path}
            .Find(InputManager::instance()->input()->asset, isKey)
            .binding()
            .effectivePath();
    }

    static void Press(const char* path)
    {
        InputFeed::Press(path);
        Frames();
        InputFeed::Release(path);
        // The result is not there the moment the key goes down, so a little time is played before
        // the caller looks at it.
        Play(0.12f);
    }
};

class RebindingTest : public RemappingTest {
protected:
    RebindingTest()
    {
        rebinding.onResult.Add(nullptr, [this](Result given) { result = given; });
    }

    /// Waits for a control in place of an action's.
    void Start(const char* action, bool isKey, const char* path = "")
    {
        // Cleared so that a result left from an earlier wait cannot pass for this one's.
        result = {};
        rebinding.Start(RemappableControl{action, path, path}.Find(controls.asset, isKey));
    }

    // Refers to the same controls that PathOf reads, and stands before the rebinding because that
    // is constructed from its asset.
    NewControls& controls = *InputManager::instance()->input();
    Rebinding rebinding{controls.asset};
    // Stays empty until the rebinding reports something.
    std::optional<Result> result;
};

TEST_F(RebindingTest, TheNextPressBecomesTheControl)
{
    struct Case {
        const char* action;
        const char* pressed;
        Result result;
        const char* path; // afterwards
    };
    // Only Bound changes a path. The right shift is stored as plain "<Keyboard>/shift", without
    // its side. Interact keeps "<Keyboard>/s" through every other outcome, so its cases do not
    // depend on one another.
    const Case keys[] = {
        {"Roaming/Jump", "<Keyboard>/j", Result::Bound, "<Keyboard>/j"},
        {"Roaming/Sprint", "<Keyboard>/rightShift", Result::Bound, "<Keyboard>/shift"},
        {"Roaming/Interact", "<Keyboard>/escape", Result::Cancelled, "<Keyboard>/s"},
        {"Roaming/Interact", "<Keyboard>/enter", Result::Refused, "<Keyboard>/s"},
        {"Roaming/Interact", "<Keyboard>/f5", Result::Refused, "<Keyboard>/s"},
        {"Roaming/Interact", "<Keyboard>/numpad4", Result::Refused, "<Keyboard>/s"}, // looks around
        {"Roaming/Interact", "<Keyboard>/d", Result::Taken, "<Keyboard>/s"},
    };
    const Case buttons[] = {
        {"Roaming/Jump", "<Gamepad>/leftShoulder", Result::Bound, "<Gamepad>/leftShoulder"},
        {"Roaming/Interact", "<Gamepad>/buttonEast", Result::Refused, "<Gamepad>/buttonWest"},
        {"Roaming/Interact", "<Gamepad>/start", Result::Refused, "<Gamepad>/buttonWest"},
        {"Roaming/Movement", "<Gamepad>/dpad/up", Result::Refused, "<Gamepad>/leftStick"},
    };
    // The two arrays differ in length and so in type; wrapping both in a span gives the
    // conditional one common type.
    for (bool isKey : {true, false})
        for (const Case& each : isKey ? std::span<const Case>(keys) : std::span<const Case>(buttons)) {
            Start(each.action, isKey);
            Press(each.pressed);
            EXPECT_EQ(result, each.result) << each.action << " " << each.pressed;
            EXPECT_EQ(PathOf(each.action, isKey), each.path) << each.pressed;
            // A taken control leaves the choice between Swap and Cancel open, so the wait is ended
            // before the next case starts.
            rebinding.Cancel();
        }
}

TEST_F(RebindingTest, NobodyHearsThePressAndTheActionIsAsBefore)
{
    // Both states are tried because ending the wait has to restore what it found; simply enabling
    // the action would pass only the first round.
    for (bool wasEnabled : {true, false}) {
        wasEnabled ? controls.Roaming.Jump.Enable() : controls.Roaming.Jump.Disable();
        Start("Roaming/Jump", true);
        // The wait is for a key, so the mouse and gamepad buttons pressed ahead of it are not
        // candidates.
        InputFeed::Press("<Mouse>/rightButton");
        InputFeed::Press("<Gamepad>/leftShoulder");
        InputFeed::Press("<Keyboard>/i");
        Frames();
        // The key is down by now and belongs to another action, as Taken shows below, yet the
        // inventory action does not see it during the wait.
        EXPECT_FALSE(controls.UI.Inventory.isPressed());
        EXPECT_FALSE(controls.Roaming.Jump.enabled());
        Play(0.12f);
        EXPECT_EQ(result, Result::Taken);
        rebinding.Cancel();
        EXPECT_EQ(controls.Roaming.Jump.enabled(), wasEnabled);
        // Released so that the second round has a fresh press; a key that is still held would not
        // go down again.
        InputFeed::Release("<Keyboard>/i");
        Frames();
    }
}

TEST_F(RebindingTest, ATakenControlIsSwapped)
{
    Start("Roaming/Jump", true);
    Press("<Keyboard>/s");
    // Taken alone moves nothing. Swap gives Jump the pressed key and hands Jump's former
    // "<Keyboard>/space" to Interact.
    rebinding.Swap();
    EXPECT_EQ(PathOf("Roaming/Jump", true), "<Keyboard>/s");
    EXPECT_EQ(PathOf("Roaming/Interact", true), "<Keyboard>/space");

    // Both keys belong to the same action here, so the swap has to tell its bindings apart by
    // their authored paths.
    Start("Roaming/Movement", true, "<Keyboard>/upArrow");
    Press("<Keyboard>/downArrow");
    rebinding.Swap();
    EXPECT_EQ(PathOf("Roaming/Movement", true, "<Keyboard>/upArrow"), "<Keyboard>/downArrow");
    EXPECT_EQ(PathOf("Roaming/Movement", true, "<Keyboard>/downArrow"), "<Keyboard>/upArrow");

    // Leaves the map action with a path that names no key. Swapping would then pass that emptiness
    // on to Movement, so both sides keep what they have.
    controls.UI.Map.OverrideBinding(controls.UI.Map.FindBinding({"Keyboard&Mouse", ""}), "<Keyboard>/");
    Start("UI/Map", true);
    Press("<Keyboard>/leftArrow");
    rebinding.Swap();
    EXPECT_EQ(PathOf("Roaming/Movement", true, "<Keyboard>/leftArrow"), "<Keyboard>/leftArrow");
    EXPECT_EQ(PathOf("UI/Map", true), "<Keyboard>/");
}

TEST_F(RemappingTest, WhatIsReplacedIsShownAndKept)
{
    std::string keys, pads, objects;
    // Builds twelve rows, K0 to K11 for keys and P0 to P11 for the gamepad. The name lists get a
    // comma before each entry but the first, giving "K0","K1"; each object ends in a comma
    // instead, because the Reset button follows them. Only the K buttons carry a label.
    for (int row = 0; row < 12; ++row) {
        std::string number = std::to_string(row);
        keys += (row ? ",\"K" : "\"K") + number + "\"";
        pads += (row ? ",\"P" : "\"P") + number + "\"";
        objects += R"({"name": "K)" + number +
                   R"(", "components": {"CustomSelectable": {}, "StandardButton": {}},
                       "children": [{"components": {"Label": {}}}]},)"
                   R"({"name": "P)" +
                   number + R"(", "components": {"CustomSelectable": {}, "StandardButton": {}}},)";
    }
    std::string scene = R"({"objects": [{"name": "Events", "components": {"EventSystem": {}}},
        {"name": "Canvas", "components": {"Canvas": {}}, "children": [)" +
                        objects +
                        R"({"name": "Reset", "components": {"CustomSelectable": {}, "StandardButton": {}}}]},
        {"name": "Above", "components": {"CustomSelectable": {}}},
        {"name": "Remapper", "components": {"InputRemapper": {"resetBtn": "Reset", "selectableAboveNonLatin": "Above", "allKeyBtns": [)" +
                        keys + R"(], "allCtrlBtns": [)" + pads + "]}}}]}";
    Author({{"Remapping.scene.json", scene.c_str()}});
    AddGameControls();
    InputManager::instance();
    SettingsManager::Initialise();
    Scenes::Load("Remapping");
    Frames(5);

    auto click = [](const char* name) {
        auto* button = Scenes::FindObject(name)->Get<StandardButton>();
        // Made interactable first, so the click does not depend on the state in which the screen
        // left the button.
        button->SetInteractable(true);
        button->InvokeClick();
        Frames();
    };
    auto label = [] { return Scenes::FindObject("Canvas/K0")->GetInChildren<Label>()->text(); };
    // The first row is Roaming/Jump, which has the space bar until it is replaced.
    EXPECT_EQ(label(), "Space");
    click("Canvas/K0");
    Press("<Keyboard>/j");
    EXPECT_EQ(label(), "J");
    // Copied now because the reset further down empties the setting, and the end of the test puts
    // this text back.
    std::string stored = SettingsManager::remapInputSettings;
    EXPECT_NE(stored.find("<Keyboard>/j"), std::string::npos);

    auto& remapper = *Scenes::Get<InputRemapper>();
    remapper.AddListeners();
    auto control = [](const char* name) { return Scenes::FindObject(name)->Get<Selectable>(); };
    EXPECT_EQ(control("Above")->navigation().down, control("Canvas/K0"));
    // The selection is put on the fourth key row so that the change of device can be seen to keep
    // the row: K3 becomes P3.
    control("Canvas/K3")->Select();
    InputDevices::Add("XInputController");
    Messenger::Dispatch(
        NControllerUpdate{.consoleType = ConsoleType::Xbox, .controllerType = ControllerType::Gamepad});
    // After the change the neighbours lead to the gamepad buttons: down from Above to P0, back up
    // again, and up from Reset to the last row, P11.
    EXPECT_EQ(control("Above")->navigation().down, control("Canvas/P0"));
    EXPECT_EQ(EventSystem::current()->selected(), Scenes::FindObject("Canvas/P3"));
    EXPECT_EQ(control("Canvas/P0")->navigation().up, control("Above"));
    EXPECT_EQ(control("Canvas/Reset")->navigation().up, control("Canvas/P11"));

    click("Canvas/Reset");
    EXPECT_EQ(label(), "Space");
    EXPECT_EQ(SettingsManager::remapInputSettings.value(), "");

    // Stands in for a later start with kept settings: loading the scene again applies the stored
    // text, and Jump is back on "<Keyboard>/j".
    SettingsManager::remapInputSettings = stored;
    Scenes::Load("Remapping");
    Frames(5);
    EXPECT_EQ(PathOf("Roaming/Jump", true), "<Keyboard>/j");
}

TEST_F(RemappingTest, ControlsWithoutAKeyToReplaceAreFoundBeforeTheGameBegins)
{
    // The authored controls have to pass as they are, otherwise the altered page below would prove
    // nothing.
    EXPECT_EQ(FindProblemOfControls(), "");

    std::string page = Files::Read(Files::content() / "input/New Controls.controls").value();
    // Changes the first occurrence only. The path must be in the page, since replace throws when
    // find gives npos.
    page.replace(page.find("<Keyboard>/upArrow"), strlen("<Keyboard>/upArrow"), "<Keyboard>/pageUp");
    PerRunBase::ResetAll();
    Author({{"input/New Controls.controls", page.c_str()}});
    // The problem names both the action and the missing path, not the key that took its place.
    EXPECT_EQ(FindProblemOfControls(), "\"Roaming/Movement\" needs a binding for <Keyboard>/upArrow");
}
