/*
 * Builds an action definition from the JSON text of a ".controls" asset, then finds, switches and
 * rebinds what is in it. The loader hands the text to Parse, which fills each map with its actions
 * first and attaches the bindings second. A binding is stored in its action; the map keeps only a
 * place, the action and an index, in file order. Overrides lie on top of the authored bindings:
 * SaveOverrides turns them into text, and LoadOverrides puts them back by binding id and has Input
 * rebind.
 */
#include "engine/assets/Assets.h"
#include "engine/input/InputAction.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/run/Log.h"

#include <algorithm>

// ---- Maps ----

InputAction* ActionMap::Find(std::string_view name) const
{
    for (const auto& action : _actions)
        if (ControlPath::SameName(action->name(), name))
            return action.get();
    return nullptr;
}

void ActionMap::Enable()
{
    for (const auto& action : _actions)
        action->Enable();
}

void ActionMap::Disable()
{
    for (const auto& action : _actions)
        action->Disable();
}

bool ActionMap::enabled() const
{
    // One enabled action is enough, so a map can count as enabled while some of its actions are
    // off. An empty map is never enabled.
    return std::any_of(_actions.begin(), _actions.end(), [](const auto& each) { return each->enabled(); });
}

// ---- Reading the file ----

static Object* LoadControls(const Files::Path& file, std::string& problem)
{
    std::optional<std::string> text = Files::Read(file);
    if (!text) {
        problem = "can't be read";
        return nullptr;
    }
    // The loader returns a bare pointer, so ownership leaves the unique_ptr here. A failed parse
    // passes on as null, with `problem` already filled.
    return InputActions::Parse(*text, problem).release();
}

static const Assets::Loader loader(".controls", LoadControls);

static InputBinding ReadBinding(const Json& json)
{
    InputBinding binding;
    binding.name = json["name"].AsText();
    binding.id = json["id"].AsText();
    binding.path = json["path"].AsText();
    binding.interactions = json["interactions"].AsText();
    binding.processors = json["processors"].AsText();
    binding.groups = json["groups"].AsText();
    binding.isComposite = json["isComposite"].AsBool();
    binding.isPartOfComposite = json["isPartOfComposite"].AsBool();
    return binding;
}

static ControlScheme ReadScheme(const Json& json)
{
    ControlScheme scheme{json["name"].AsText(), json["bindingGroup"].AsText(), {}};
    for (const Json& device : json["devices"].items())
        scheme.devices.push_back({device["devicePath"].AsText(), device["isOptional"].AsBool()});
    return scheme;
}

std::unique_ptr<InputActions> InputActions::Parse(std::string_view text, std::string& problem)
{
    Json json = Json::Parse(text, &problem);
    if (!json["maps"].isArray()) {
        // The parser's own message goes first; the text about "maps" is only for when the parser
        // had nothing to say.
        if (problem.empty())
            problem = "has no \"maps\"";
        return nullptr;
    }

    auto definition = std::make_unique<InputActions>();
    definition->SetName(json["name"].AsText());
    for (const Json& authored : json["maps"].items()) {
        // Maps and actions are each allocated on their own, so references and pointers to them
        // hold while the vectors grow.
        ActionMap& map = *definition->_maps.emplace_back(std::make_unique<ActionMap>());
        map._name = authored["name"].AsText();
        for (const Json& each : authored["actions"].items()) {
            InputAction& action = *map._actions.emplace_back(new InputAction);
            action._definition = definition.get();
            action._mapName = map._name;
            action._name = each["name"].AsText();
            action._id = each["id"].AsText();
            const std::string& type = each["type"].AsText();
            // The comparison is exact, so "value" in small letters, an empty type or an unknown
            // word gives a Button.
            action._type = type == "Value"         ? InputAction::Type::Value
                           : type == "PassThrough" ? InputAction::Type::PassThrough
                                                   : InputAction::Type::Button;
            action._hasStickDeadzone = ControlPath::SameName(each["processors"].AsText(), "StickDeadzone");
            action._checksInitialState = each["initialStateCheck"].AsBool();
            Input::Join(action);
        }
        // A second pass, since a binding names its action and Find sees only actions that are
        // already in the map. One unknown name discards the whole definition.
        for (const Json& each : authored["bindings"].items()) {
            InputAction* action = map.Find(each["action"].AsText());
            if (!action) {
                problem = "binds \"" + each["path"].AsText() + "\" to the unknown action \"" +
                          each["action"].AsText() + "\"";
                return nullptr;
            }
            // The size before the push is the index the binding is about to get: an action with
            // two bindings gives its third index 2. An index survives the growth of `_bindings`,
            // where a pointer might not.
            map._bindings.push_back({action, int(action->_bindings.size())});
            action->_bindings.push_back(ReadBinding(each));
        }
    }
    for (const Json& scheme : json["controlSchemes"].items())
        definition->_schemes.push_back(ReadScheme(scheme));
    return definition;
}

// ---- The definition ----

std::vector<InputAction*> InputActions::actions() const
{
    std::vector<InputAction*> all;
    for (const auto& map : _maps)
        for (const auto& action : map->actions())
            all.push_back(action.get());
    return all;
}

std::vector<ActionMap::Place> InputActions::bindings() const
{
    std::vector<ActionMap::Place> all;
    for (const auto& map : _maps)
        all.insert(all.end(), map->bindings().begin(), map->bindings().end());
    return all;
}

ActionMap* InputActions::FindMap(std::string_view name) const
{
    for (const auto& map : _maps)
        if (ControlPath::SameName(map->name(), name))
            return map.get();
    return nullptr;
}

InputAction* InputActions::FindAction(std::string_view nameOrId) const
{
    // "Player/Jump" looks for the name "Jump" in the map "Player" and nowhere else; an id isn't
    // accepted after the slash. Without a slash all maps are searched by name or id, and the first
    // hit wins.
    if (size_t slash = nameOrId.find('/'); slash != nameOrId.npos) {
        ActionMap* map = FindMap(nameOrId.substr(0, slash));
        return map ? map->Find(nameOrId.substr(slash + 1)) : nullptr;
    }
    for (InputAction* action : actions())
        if (ControlPath::SameName(action->name(), nameOrId) || ControlPath::SameName(action->id(), nameOrId))
            return action;
    return nullptr;
}

void InputActions::Enable()
{
    for (const auto& map : _maps)
        map->Enable();
}

void InputActions::Disable()
{
    for (const auto& map : _maps)
        map->Disable();
}

void InputActions::SetBindingMask(std::optional<BindingMask> mask)
{
    _bindingMask = std::move(mask);
    Input::Rebind();
}

void InputActions::SetDevices(std::optional<std::vector<Ref<InputDevice>>> devices)
{
    _devices = std::move(devices);
    Input::Rebind();
}

// ---- Overrides ----

void InputActions::RemoveOverrides()
{
    for (InputAction* action : actions())
        action->RemoveOverrides();
}

std::string InputActions::SaveOverrides() const
{
    // A part that isn't overridden is written as the text "null", which differs from an override
    // with empty text. LoadOverrides keeps the two apart as well.
    auto textOf = [](const std::optional<std::string>& changed) { return Json(changed ? *changed : "null"); };
    Json entries = Json::Array();
    for (const ActionMap::Place& place : bindings()) {
        const InputBinding& binding = place.binding();
        if (binding.isOverridden())
            entries.Add(Json::Object({{"action", place.action->mapName() + "/" + place.action->name()},
                                      {"id", binding.id},
                                      {"path", textOf(binding.overridePath)},
                                      {"interactions", textOf(binding.overrideInteractions)},
                                      {"processors", textOf(binding.overrideProcessors)}}));
    }
    // No overrides give an empty text instead of an empty list; LoadOverrides then stops after
    // clearing.
    return entries.size() ? Json::Object({{"bindings", entries}}).ToText(0) : "";
}

void InputActions::LoadOverrides(std::string_view text)
{
    // Stored overrides replace the present ones instead of adding to them. This comes before the
    // checks, so empty or unreadable text leaves the defaults.
    RemoveOverrides();
    if (text.empty())
        return;

    std::string problem;
    // Held by value, as the parsed document is a temporary that ends with this statement.
    Json entries = Json::Parse(text, &problem)["bindings"];
    if (!entries.isArray())
        return Log::Warning("The stored controls can't be read; the default ones hold. " + problem);

    std::vector<ActionMap::Place> places = bindings();
    auto valueOf = [](const Json& value) {
        return value.isText() && value.AsText() != "null" ? std::optional(value.AsText()) : std::nullopt;
    };
    for (const Json& entry : entries.items()) {
        const std::string& id = entry["id"].AsText();
        auto found = std::find_if(places.begin(), places.end(),
                                  [&](const ActionMap::Place& each) { return each.binding().id == id; });
        // An entry without an id would match the first binding that has none either, so it is
        // refused. The remaining entries are still applied.
        if (found == places.end() || id.empty()) {
            Log::Warning("Stored controls name the unknown binding \"" + id + "\" of " +
                         entry["action"].AsText());
            continue;
        }
        InputBinding& binding = found->action->_bindings[found->index];
        binding.overridePath = valueOf(entry["path"]);
        binding.overrideInteractions = valueOf(entry["interactions"]);
        binding.overrideProcessors = valueOf(entry["processors"]);
    }
    Input::Rebind();
}
