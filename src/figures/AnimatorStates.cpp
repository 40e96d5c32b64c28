/*
 * Takes down what an animator is doing and brings it back, either as data and JSON or straight
 * across a change of controller. The first way keeps the state of the first layer and the
 * parameters by name; the second keeps the states and weights of the layers too. Triggers are left
 * out in both.
 */
#include "figures/AnimatorStates.h"

#include "engine/object/Describe.h"

using Data = AnimatorStateSaveLoad::AnimatorStateData;
using Kind = AnimatorController::Parameter::Kind;

RECORD(Data)
    .field("StateHash", &Data::StateHash)
    .field("NormalizedTime", &Data::NormalizedTime)
    .field("StateBoolNames", &Data::StateBoolNames)
    .field("StateBoolValues", &Data::StateBoolValues)
    .field("StateFloatNames", &Data::StateFloatNames)
    .field("StateFloatValues", &Data::StateFloatValues)
    .field("StateIntegerNames", &Data::StateIntegerNames)
    .field("StateIntegerValues", &Data::StateIntegerValues);

// Names and values lie in pairs of lists, where the same index belongs together, so both must grow
// at once; keep sees to that.
Data AnimatorStateSaveLoad::SaveAnimatorState(const Animator& animator)
{
    Data data;
    data.StateHash = animator.current().hash;
    data.NormalizedTime = animator.current().time;
    auto keep = [](auto& names, auto& values, const std::string& name, auto value) {
        names.push_back(name);
        values.push_back(value);
    };
    // Without a controller there are no parameters to ask for, but the hash and time are still
    // returned.
    if (!animator.controller())
        return data;
    for (const AnimatorController::Parameter& each : animator.controller()->parameters) {
        if (each.kind == Kind::Bool)
            keep(data.StateBoolNames, data.StateBoolValues, each.name, animator.GetBool(each.name));
        else if (each.kind == Kind::Float)
            keep(data.StateFloatNames, data.StateFloatValues, each.name, animator.GetFloat(each.name));
        else if (each.kind == Kind::Int)
            keep(data.StateIntegerNames, data.StateIntegerValues, each.name, animator.GetInteger(each.name));
    }
    return data;
}

std::string AnimatorStateSaveLoad::SaveAnimatorStateJSON(const Animator& animator)
{
    return Value::Kind<Data>::Write(SaveAnimatorState(animator)).ToText();
}

void AnimatorStateSaveLoad::LoadAnimatorState(const Data& data, Animator& animator)
{
    // Layer 0 is the one that SaveAnimatorState read. The time goes back with the hash, so the
    // state continues where it was instead of at its start.
    animator.Play(data.StateHash, 0, data.NormalizedTime);
    // Goes as far as the shorter list: with three names and two values the third name is left
    // alone, and nothing is read past the end.
    auto set = [](const auto& names, const auto& values, auto setter) {
        for (size_t i = 0; i < std::min(names.size(), values.size()); ++i)
            setter(names[i], values[i]);
    };
    set(data.StateBoolNames, data.StateBoolValues,
        [&](const std::string& name, bool value) { animator.SetBool(name, value); });
    set(data.StateFloatNames, data.StateFloatValues,
        [&](const std::string& name, float value) { animator.SetFloat(name, value); });
    set(data.StateIntegerNames, data.StateIntegerValues,
        [&](const std::string& name, int value) { animator.SetInteger(name, value); });
}

void AnimatorStateSaveLoad::LoadAnimatorStateJSON(const std::string& json, Animator& animator)
{
    Data data;
    Value::Kind<Data>::Read(Json::Parse(json), data, Value::LoggingReader());
    LoadAnimatorState(data, animator);
}

// The kind must fit as well as the name: a Bool "speed" is not carried over to a Float "speed".
// Without a controller the answer is false.
static bool HasParameter(const AnimatorController* controller, const AnimatorEx::AnimParam& param)
{
    int found = controller ? controller->FindParameter(param.paramName) : -1;
    return found >= 0 && controller->parameters[size_t(found)].kind == param.type;
}

void AnimatorEx::SwitchAnimatorController(Animator& animator, AnimatorController* controller)
{
    // The same controller needs no change, and its states run on undisturbed.
    if (animator.controller() == controller)
        return;
    // The values are read before SetController, while the old parameters can still be asked for.
    // GetFloat serves Bool and Int as well, since the animator keeps them all as floats.
    std::vector<AnimParam> params;
    if (animator.controller())
        for (const AnimatorController::Parameter& each : animator.controller()->parameters)
            if (each.kind != Kind::Trigger)
                params.push_back({each.kind, each.name, animator.GetFloat(each.name)});
    struct Layer {
        float weight;
        Animator::Playing playing;
    };
    std::vector<Layer> layers;
    // Weights and states are copied for the same reason: they belong to the old controller's
    // layers.
    for (int i = 0; i < animator.layerCount(); ++i)
        layers.push_back({animator.layerWeight(i), animator.current(i)});

    animator.SetController(controller);
    // Parameters that the new controller lacks are dropped, and those it alone has aren't touched
    // here.
    for (const AnimParam& each : params)
        if (HasParameter(controller, each))
            animator.SetFloat(each.paramName, each.data);
    // Layers are matched by index, as far as both have them: from three layers to two, the third
    // is lost; from two to three, the third stays as SetController left it.
    for (int i = 0; i < std::min(int(layers.size()), animator.layerCount()); ++i) {
        animator.SetLayerWeight(i, layers[i].weight);
        // A state is found again by its hash, so it must have the same one in the new controller.
        animator.Play(layers[i].playing.hash, i, layers[i].playing.time);
    }
}
