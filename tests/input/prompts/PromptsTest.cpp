/*
 * Checks that prompts show the icon that fits the device in hand and the player's bindings. The
 * fixture authors icons, sheets and a scene, and copies in the game's controls; a test connects a
 * device, loads the scene and feeds input. Icons are then asked for over the bus, read from the
 * objects shown on the canvas, or looked up directly in the mapper and the icon settings.
 */
#include "core/messages/ScreenMessages.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"
#include "input/GameControls.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/ConsoleDetector.h"
#include "input/prompts/ControllerIconMapSettings.h"
#include "input/prompts/ControllerIconMapper.h"

/// The game's controls, a player with devices, and a few icons.
class PromptsTest : public World {
protected:
    PromptsTest()
    {
        // The icons are uneven on purpose of the tests: Space is on the first sheet, A and J are
        // on the second, and X is on neither although two entries use it. On the PlayStation side,
        // buttonSouth has both a template and a text sprite, while buttonNorth has nothing.
        Author({
            {"art/Space.asset.json", R"({"type": "Sprite"})"},
            {"art/J.asset.json", R"({"type": "Sprite"})"},
            {"art/A.asset.json", R"({"type": "Sprite"})"},
            {"art/X.asset.json", R"({"type": "Sprite"})"},
            {"art/Cross.asset.json", R"({"type": "Sprite"})"},
            {"sheets/Keys.asset.json", R"({"type": "SpriteSheet", "sprites": ["art/Space"]})"},
            {"sheets/More Keys.asset.json", R"({"type": "SpriteSheet", "sprites": ["art/A", "art/J"]})"},
            {"Picture.template.json", R"({"components": {"Image": {}}})"},
            {"Own.template.json", R"({"name": "Own"})"},
            {"Icons.asset.json", R"({"type": "ControllerIconMapSettings", "pictureTemplate": "asset:Picture",
                "keyboardMouseTextIcons": {"spriteAsset": "sheets/Keys", "spriteAsset2": "sheets/More Keys",
                    "keySpace": "art/Space", "keyJ": "art/J", "keyS": "art/X"},
                "xboxText": {"buttonSouth": "art/A", "buttonWest": "art/X"},
                "ps4": {"buttonSouth": "asset:Own"}, "psText": {"buttonSouth": "art/Cross"}})"},
            {"Touch.template.json", R"({"name": "Touch", "components": {"Image": {}}})"},
            {"Prompts.scene.json", R"({"objects": [
                {"name": "Player", "components": {
                    "InputUser": {"actions": "input/New Controls.controls"}, "InputDeviceDetector": {},
                    "ConsoleDetector": {"playerInput": "Player", "iconMapper": "Player"},
                    "ControllerIconMapper": {"consoleDetector": "Player", "iconMapSettings": "Icons"}}},
                {"name": "Canvas", "components": {"Canvas": {}}, "children": [
                    {"name": "Default", "active": false},
                    {"name": "Holder", "components": {"RectTransform": {}}}]},
                {"name": "Prompt", "components": {"ControllerDisplayChooser": {"iconHolder": "Holder",
                    "controlPath": "buttonSouth", "keyMousePath": "keySpace", "mobileIcon": "asset:Touch"}}},
                {"name": "Fixed", "components": {"ControllerDisplayChooser": {
                    "controlPath": "buttonSouth", "useDefaultPCIcon": true, "defaultPCIcon": "Default"}}}]})"},
        });
        // The controls are copied before the input manager is asked for them, and before the scene
        // is loaded, whose InputUser names the same file.
        AddGameControls();
        controls = InputManager::instance()->input();
    }

    static void Start(const char* device)
    {
        // The device is connected before the scene loads, so the player finds it from the start.
        // The frames afterwards give the components time to settle.
        InputFeed::Connect(device);
        Scenes::Load("Prompts");
        Frames(5);
    }

    /// The name of the picture, or of the template without one.
    static std::string Icon(ControllerPath controller, KeyMousePath key)
    {
        auto query =
            Messenger::Ask(QTriggerControllerIconUpdate{.controllerPath = controller, .keyMousePath = key});
        auto* image = query.icon ? query.icon->Get<Image>() : nullptr;
        // A picture is told by its sprite and a template without an Image by its own name; no icon
        // at all gives an empty text.
        return image ? image->sprite()->name() : query.icon ? query.icon->name() : "";
    }

    NewControls* controls;
};

TEST_F(PromptsTest, PromptsFollowTheDeviceInHand)
{
    Start("Keyboard");
    EXPECT_EQ(Messenger::Ask<QConsoleType>().consoleType, ConsoleType::PC);
    EXPECT_EQ(Icon(ControllerPath::buttonSouth, KeyMousePath::keySpace), "Space");

    // Any button will do to change the device: buttonWest is pressed here, but the icon asked for
    // below is that of buttonSouth.
    InputFeed::Press("<XInputController>/buttonWest");
    Frames(2);
    EXPECT_EQ(Messenger::Ask<QConsoleType>().controllerType, ControllerType::Gamepad);
    EXPECT_EQ(Messenger::Ask<QConsoleType>().consoleType, ConsoleType::Xbox);
    EXPECT_EQ(Icon(ControllerPath::buttonSouth, KeyMousePath::keySpace), "A");

    // The q key has no icon in the settings; it only brings the keyboard back in hand.
    InputFeed::Press("<Keyboard>/q");
    Frames(2);
    EXPECT_EQ(Icon(ControllerPath::buttonSouth, KeyMousePath::keySpace), "Space");
    EXPECT_EQ(Icon(ControllerPath::buttonSouth, KeyMousePath::arrowKeys), "");
}

TEST_F(PromptsTest, AShownIconChangesWithTheDevice)
{
    Start("Keyboard");
    auto shown = [] {
        // With one icon in the holder its name is returned, otherwise the number of icons. An old
        // icon left beside the new one would thus show up as "2" in the failed comparison.
        const std::vector<SceneObject*>& icons = Scenes::FindObject("Canvas/Holder")->children();
        return icons.size() == 1 ? icons.front()->name() : std::to_string(icons.size());
    };
    SceneObject* fixed = Scenes::FindObject("Canvas")->Find("Default");
    EXPECT_EQ(shown(), "keySpace(Clone)");
    EXPECT_TRUE(fixed->activeSelf());

    InputFeed::Press("<XInputController>/buttonWest");
    Frames(2);
    EXPECT_EQ(shown(), "buttonSouth(Clone)");
    EXPECT_FALSE(fixed->activeSelf());

    InputFeed::TouchAt(1, {10, 10});
    Frames(2);
    EXPECT_EQ(shown(), "Touch(Clone)");
    // The default icon gives way only to the gamepad: it is back for touch as well as for the
    // keyboard.
    EXPECT_TRUE(fixed->activeSelf());
}

TEST_F(PromptsTest, ATemplateOfItsOwnStandsBeforeThePicture)
{
    Start("DualShockGamepad");
    EXPECT_EQ(Messenger::Ask<QConsoleType>().consoleType, ConsoleType::Playstation);
    // The settings also hold the sprite Cross for this button, so "Own" shows that the template is
    // preferred.
    EXPECT_EQ(Icon(ControllerPath::buttonSouth, KeyMousePath::keySpace), "Own");
    EXPECT_EQ(Icon(ControllerPath::buttonNorth, KeyMousePath::keySpace), "");
}

TEST_F(PromptsTest, PromptsFollowWhatThePlayerBinds)
{
    Start("Keyboard");
    controls->Roaming.Jump.OverrideBinding(controls->Roaming.Jump.FindBinding({"Keyboard&Mouse", ""}),
                                           "<Keyboard>/j");
    // The prompt is still asked for by the key it was designed with, Space, and the answer follows
    // the action that now lies on J.
    EXPECT_EQ(Icon(ControllerPath::none, KeyMousePath::keySpace), "J");

    // Swapped: each shows the other's control, not its own again.
    for (auto [action, path] : {std::pair(&controls->Roaming.Jump, "<Gamepad>/buttonWest"),
                                {&controls->Roaming.Interact, "<Gamepad>/buttonSouth"}})
        action->OverrideBinding(action->FindBinding({"Gamepad", ""}), path);
    for (auto [designed, effective] : {std::pair(ControllerPath::buttonSouth, ControllerPath::buttonWest),
                                       {ControllerPath::buttonWest, ControllerPath::buttonSouth}}) {
        // The conversion changes its arguments in place, so it works on a copy. It must follow the
        // bindings just once: buttonSouth becomes buttonWest, and a second pass would lead back to
        // buttonSouth.
        ControllerPath path = designed;
        KeyMousePath key = KeyMousePath::none;
        ControllerIconMapper::ConvertToEffectivePath(path, key);
        EXPECT_EQ(path, effective);
    }
}

TEST_F(PromptsTest, PathsOfBindingsHaveTheirIcons)
{
    using enum KeyMousePath;
    // Keys may share an icon: the numpad's 7 gives num7, and the right shift gives the common
    // keyShift. The 1 of the main row, ctrl, a mouse button and a path that ends after the slash
    // all come out as none rather than as an error.
    const std::pair<const char*, KeyMousePath> keys[] = {{"<Keyboard>/a", keyA},
                                                         {"<Keyboard>/z", keyZ},
                                                         {"<Keyboard>/numpad7", num7},
                                                         {"<Keyboard>/1", none},
                                                         {"<Keyboard>/rightShift", keyShift},
                                                         {"<Keyboard>/ctrl", none},
                                                         {"<Mouse>/leftButton", none},
                                                         {"<Keyboard>/", none}};
    for (auto [path, key] : keys)
        EXPECT_EQ(ControllerIconMapper::GetKeyMousePath(path), key) << path;
    EXPECT_EQ(ControllerIconMapper::GetControllerPath("<Gamepad>/dpad/up"), ControllerPath::dpadUp);
    EXPECT_EQ(ControllerIconMapper::GetControllerPath("<Gamepad>/start"), ControllerPath::startButton);
    // The lookup goes by the name in the binding path, not by that of the enumerator: "start" is
    // found as startButton, but "startButton" is not.
    EXPECT_EQ(ControllerIconMapper::GetControllerPath("<Gamepad>/startButton"), ControllerPath::none);
}

TEST_F(PromptsTest, TextsFindIconsOnTheirSheets)
{
    auto& icons = *Assets::Load<ControllerIconMapSettings>("Icons");
    std::string sheet;
    EXPECT_EQ(icons.pcText().GetIconId(KeyMousePath::keySpace, sheet), 0);
    // The sheet comes back with equals sign and quotes, in the form a sprite tag needs.
    EXPECT_EQ(sheet, "=\"Keys\"");
    EXPECT_EQ(icons.pcText().GetIconId(KeyMousePath::keyJ, sheet), 1);
    // J is the second sprite of the second sheet; the index counts within that sheet, not across
    // both.
    EXPECT_EQ(sheet, "=\"More Keys\"");
    EXPECT_EQ(icons.pcText().GetIconId(KeyMousePath::none, sheet), -1);
    // A miss also writes the sheet, setting it back to the first one instead of leaving "More
    // Keys" from the call before.
    EXPECT_EQ(sheet, "=\"Keys\"");
    // This key does have a sprite, X, but it lies on neither sheet, which counts as a miss too.
    EXPECT_EQ(icons.pcText().GetIconId(KeyMousePath::keyS), -1);
}
