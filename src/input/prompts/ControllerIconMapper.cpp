/*
 * Answers which icon template stands for a control. A query or a direct call brings a gamepad
 * control and a key as the game first binds them. If rebinding is allowed, both are first
 * exchanged for what the player has bound: the action map is chosen, its bindings are compared by
 * path, and the effective path is parsed back into a control. Then the device in hand decides
 * between key and gamepad control, and the console picks the gamepad's table. Parsing and
 * conversion are static and need no component, while the lookups need both references.
 */
#include "input/prompts/ControllerIconMapper.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/text/Strings.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "input/prompts/ConsoleDetector.h"
#include "input/prompts/ControllerIconMapSettings.h"

// The lookups use both references without a null check, so these have to be set before the first
// query.
COMPONENT(ControllerIconMapper)
    .needs("iconMapSettings", &ControllerIconMapper::_iconMapSettings)
    .needs("consoleDetector", &ControllerIconMapper::_consoleDetector);

void ControllerIconMapper::OnCreate()
{
    Messenger::AddPersistentListener<QTriggerControllerIconUpdate,
                                     &ControllerIconMapper::OnTriggerIconUpdate>(this);
}

// The answer travels back in the query, which is passed by reference. Its two paths stay as the
// sender wrote them, because the lookup converts copies.
void ControllerIconMapper::OnTriggerIconUpdate(QTriggerControllerIconUpdate& query)
{
    query.consoleType = _consoleDetector->consoleType();
    query.controllerType = _consoleDetector->controllerType();
    query.icon = OnUpdateBindingDisplay(query.controllerPath, query.keyMousePath, query.allowRebinding);
}

SceneObject* ControllerIconMapper::OnUpdateBindingDisplay(ControllerPath controllerPath,
                                                          KeyMousePath keyMousePath,
                                                          bool allowRebinding) const
{
    ConsoleType console = _consoleDetector->consoleType();
    ControllerType controller = _consoleDetector->controllerType();
    if (allowRebinding)
        ConvertToEffectivePath(controllerPath, keyMousePath);
    // Touch takes the gamepad branch, where a console type without a table gives none. Any other
    // device that isn't a gamepad shows the key.
    bool isPC = controller != ControllerType::Gamepad && controller != ControllerType::Touch;
    return isPC ? _iconMapSettings->pc().GetIconPrefab(keyMousePath) : GamepadIcon(console, controllerPath);
}

// Takes the control as it stands, without rebinding, and doesn't look at which kind of controller
// is in use.
SceneObject* ControllerIconMapper::GetControllerIcon(ControllerPath controllerPath) const
{
    return GamepadIcon(_consoleDetector->consoleType(), controllerPath);
}

SceneObject* ControllerIconMapper::GamepadIcon(ConsoleType console, ControllerPath path) const
{
    switch (console) {
    case ConsoleType::Xbox:
        return _iconMapSettings->xbox().GetIconPrefab(path);
    case ConsoleType::Playstation:
        return _iconMapSettings->ps4().GetIconPrefab(path);
    case ConsoleType::Nintendo:
        return _iconMapSettings->nintendoSwitch().GetIconPrefab(path);
    default:
        return nullptr;
    }
}

// ---- Paths of bindings ----

template <class Path, size_t count>
static Path Find(const std::pair<std::string_view, Path> (&table)[count], std::string_view text)
{
    // Only a whole name matches, so "dpad/up" finds its own entry and not "dpad".
    for (const auto& [name, path] : table)
        if (name == text)
            return path;
    return Path::none;
}

ControllerPath ControllerIconMapper::GetControllerPath(std::string_view path)
{
    using enum ControllerPath;
    static constexpr std::pair<std::string_view, ControllerPath> controls[] = {
        {"buttonSouth", buttonSouth},
        {"buttonNorth", buttonNorth},
        {"buttonEast", buttonEast},
        {"buttonWest", buttonWest},
        {"start", startButton},
        {"selectButton", selectButton},
        {"leftTrigger", leftTrigger},
        {"rightTrigger", rightTrigger},
        {"leftShoulder", leftShoulder},
        {"rightShoulder", rightShoulder},
        {"dpad", dpad},
        {"dpad/up", dpadUp},
        {"dpad/down", dpadDown},
        {"dpad/left", dpadLeft},
        {"dpad/right", dpadRight},
        {"leftStick", leftStick},
        {"rightStick", rightStick},
        {"leftStickPress", leftStickPress},
        {"rightStickPress", rightStickPress},
        {"minus", minus},
        {"plus", plus},
        {"sl", sl},
        {"sr", sr},
    };
    // "<Gamepad>/dpad/up" is cut to "dpad/up", which gives dpadUp. A control that isn't in the
    // table gives none.
    return Find(controls, Replaced(std::string(path), "<Gamepad>/", ""));
}

KeyMousePath ControllerIconMapper::GetKeyMousePath(std::string_view path)
{
    using enum KeyMousePath;
    // Both shift keys and the plain "shift" share one path, so a binding to any of them counts as
    // keyShift.
    static constexpr std::pair<std::string_view, KeyMousePath> keys[] = {
        {"space", keySpace},      {"upArrow", keyUp},    {"downArrow", keyDown}, {"leftArrow", keyLeft},
        {"rightArrow", keyRight}, {"leftAlt", keyAlt},   {"shift", keyShift},    {"leftShift", keyShift},
        {"rightShift", keyShift}, {"leftCtrl", keyCtrl}, {"escape", keyEsc},     {"f1", keyF1},
        {"enter", keyEnter},
    };
    static constexpr std::string_view numpad = "numpad";

    std::string key = Replaced(std::string(path), "<Keyboard>/", "");
    std::string name; // letters and digits are called after what they write
    // The letter "a" becomes "keyA", and "numpad3", one character longer than the prefix, becomes
    // "num3". For anything else, such as "escape", the name stays empty and the table below
    // decides.
    if (key.size() == 1 && key[0] >= 'a' && key[0] <= 'z')
        name = std::string("key") + char(key[0] - 'a' + 'A');
    else if (key.size() == numpad.size() + 1 && key.starts_with(numpad))
        name = std::string("num") + key.back();
    for (const auto& [each, eachName] : EnumNames<KeyMousePath>::all)
        if (name == eachName)
            return each;
    return Find(keys, key);
}

/// The map of the action that the game binds to a control at first; none where the player can't change it.
static const char* MapOf(ControllerPath controllerPath, KeyMousePath keyMousePath)
{
    // The key is looked at first, and the gamepad control counts only when the key is none. With
    // both given, the key's map is searched for both; a key without a case here gives no map, and
    // then neither is converted.
    switch (keyMousePath) {
    case KeyMousePath::none:
        break;
    case KeyMousePath::keySpace:
    case KeyMousePath::keyS:
    case KeyMousePath::keyShift:
    case KeyMousePath::keyUp:
    case KeyMousePath::keyDown:
    case KeyMousePath::keyLeft:
    case KeyMousePath::keyRight:
        return "Roaming";
    case KeyMousePath::keyA:
    case KeyMousePath::keyD:
        return "Harmonica";
    case KeyMousePath::keyI:
    case KeyMousePath::keyQ:
    case KeyMousePath::keyM:
    case KeyMousePath::keyEsc:
        return "UI";
    default:
        return nullptr;
    }
    switch (controllerPath) {
    case ControllerPath::buttonSouth:
    case ControllerPath::buttonWest:
    case ControllerPath::leftTrigger:
        return "Roaming";
    case ControllerPath::rightTrigger:
    case ControllerPath::buttonNorth:
        return "Harmonica";
    case ControllerPath::dpadLeft:
    case ControllerPath::dpadUp:
    case ControllerPath::dpadRight:
    case ControllerPath::startButton:
        return "UI";
    default:
        return nullptr;
    }
}

void ControllerIconMapper::ConvertToEffectivePath(ControllerPath& controllerPath, KeyMousePath& keyMousePath)
{
    const char* mapName = MapOf(controllerPath, keyMousePath);
    // Without a map or an input manager both paths stay as they came, so the icon is that of the
    // first binding.
    InputManager* manager = mapName ? InputManager::instance() : nullptr;
    if (!manager)
        return;

    // Each is replaced once: the new control may be the first one of another action.
    bool isControllerKnown = controllerPath == ControllerPath::none;
    // A path of none counts as settled from the start. Otherwise the first binding to a control
    // that the tables don't list, which also parses to none, would match it and put a control
    // where none was asked for.
    bool isKeyKnown = keyMousePath == KeyMousePath::none;
    // The strings in MapOf have to be names of maps in the input asset, because the result is used
    // directly. Renaming a map there means changing them too.
    for (const auto& action : manager->input()->asset.FindMap(mapName)->actions())
        for (const InputBinding& binding : action->bindings()) {
            if (!isControllerKnown && binding.path.find("Gamepad") != std::string::npos &&
                GetControllerPath(binding.path) == controllerPath) {
                // The match is on the authored path, the result comes from the effective one. Say
                // the player has swapped buttonSouth and buttonEast: south becomes east here, and
                // without the flag the binding authored as east would turn it back to south.
                controllerPath = GetControllerPath(binding.effectivePath());
                isControllerKnown = true;
            }
            if (!isKeyKnown && binding.path.find("Keyboard") != std::string::npos &&
                GetKeyMousePath(binding.path) == keyMousePath) {
                keyMousePath = GetKeyMousePath(binding.effectivePath());
                isKeyKnown = true;
            }
        }
}
