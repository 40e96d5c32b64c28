#include "input/NewControls.h"

#include "engine/assets/Assets.h"

InputActions& NewControls::Definition()
{
    auto* definition = Assets::Load<InputActions>("input/New Controls.controls");
    if (!definition)
        throw std::runtime_error("the game's controls can't be read");
    return *definition;
}

NewControls::NewControls() : asset(Definition()) {}

bool NewControls::Contains(const InputAction& action) const
{
    std::vector<InputAction*> all = asset.actions();
    return std::find(all.begin(), all.end(), &action) != all.end();
}

InputAction* NewControls::FindAction(std::string_view nameOrId, bool throwIfNotFound) const
{
    InputAction* action = asset.FindAction(nameOrId);
    if (!action && throwIfNotFound)
        throw std::invalid_argument("there is no action \"" + std::string(nameOrId) + "\"");
    return action;
}

int NewControls::FindBinding(const BindingMask& mask, InputAction*& action) const
{
    for (const ActionMap::Place& place : asset.bindings())
        if (mask.Fits(place.binding())) {
            action = place.action;
            return place.index;
        }
    action = nullptr;
    return -1;
}

const ControlScheme& NewControls::Scheme(std::string_view name) const
{
    for (const ControlScheme& scheme : asset.schemes())
        if (scheme.name == name)
            return scheme;
    throw std::invalid_argument("the controls have no scheme \"" + std::string(name) + "\"");
}
