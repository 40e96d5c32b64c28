/*
 * Reads animator controllers and makes them ready to play. The records take in only what is
 * authored, with conditions as plain text. Once everything is read, OnLoaded drops layers without
 * states and turns the names in transitions, conditions and speeds into indexes, so that playing
 * needs no search by name. What can't be resolved is logged and keeps the index -1, which the
 * animator passes over.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <algorithm>
#include <charconv>

using Parameter = AnimatorController::Parameter;
using Condition = AnimatorController::Condition;
using Transition = AnimatorController::Transition;
using State = AnimatorController::State;
using Layer = AnimatorController::Layer;
using Test = Condition::Test;

ENUM_NAMES(Parameter::Kind, {Parameter::Kind::Bool, "Bool"}, {Parameter::Kind::Trigger, "Trigger"},
           {Parameter::Kind::Float, "Float"}, {Parameter::Kind::Int, "Int"})

template <>
struct Value::Kind<Condition> : Plain<Condition> {
    // Only the text is kept here. Its meaning depends on the controller's parameters, so Prepare
    // works it out after loading, and writing gives back the text as authored.
    static constexpr const char* form = "text";
    static void Read(const Json& json, Condition& condition, FieldReader&) { condition.text = json.AsText(); }
    static Json Write(const Condition& condition) { return condition.text; }
};

RECORD(Parameter)
    .field("name", &Parameter::name)
    .field("kind", &Parameter::kind)
    .field("value", &Parameter::value);

// `target` and `hasTrigger` are left out because Prepare derives them.
RECORD(Transition)
    .field("to", &Transition::to)
    .field("when", &Transition::when)
    .field("exitTime", &Transition::exitTime)
    .field("blend", &Transition::blend);

RECORD(State)
    .field("name", &State::name)
    .field("machine", &State::machine)
    .field("clip", &State::clip)
    .field("speed", &State::speed)
    .field("speedBy", &State::speedBy)
    .field("transitions", &State::transitions)
    .field("behaviours", &State::behaviours);

RECORD(Layer)
    .field("name", &Layer::name)
    .field("weight", &Layer::weight)
    .field("states", &Layer::states)
    .field("fromAny", &Layer::fromAny);

ASSET(AnimatorController)
    .field("parameters", &AnimatorController::parameters)
    .field("layers", &AnimatorController::layers);

template <class List>
static int FindNamed(const List& list, std::string_view name)
{
    // With two of the same name the first one is found.
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name)
            return int(i);
    return -1;
}

int Layer::Find(std::string_view state) const
{
    return FindNamed(states, state);
}

int AnimatorController::FindParameter(std::string_view name) const
{
    return FindNamed(parameters, name);
}

void AnimatorController::Problem(const std::string& what) const
{
    Log::Content(address(), what);
}

void AnimatorController::Prepare(Condition& condition)
{
    // The signs include their spaces, so " > " can't match inside " >= ", and a condition written
    // without spaces is taken as a parameter name as a whole.
    static constexpr std::pair<std::string_view, Test> tests[] = {
        {" >= ", Test::AtLeast}, {" <= ", Test::AtMost}, {" != ", Test::Unequal},
        {" > ", Test::Above},    {" < ", Test::Below},   {" = ", Test::Equal}};

    std::string_view name = condition.text;
    if (name.starts_with('!')) {
        condition.test = Test::IsNot;
        name.remove_prefix(1);
    }
    // For "movementSpeed > 0.1" the sign is found at 13, the number is read from 16 on, and the
    // first 13 letters remain as the name.
    for (const auto& [sign, test] : tests) {
        size_t at = name.find(sign);
        if (at == std::string_view::npos)
            continue;
        std::string_view number = name.substr(at + sign.size());
        auto read = std::from_chars(number.data(), number.data() + number.size(), condition.number);
        // The number must fill the whole rest of the text. A failure is only logged: "5x" goes on
        // as 5, and text that starts with no number leaves 0.
        if (read.ec != std::errc() || read.ptr != number.data() + number.size())
            Problem("condition \"" + condition.text + "\" compares with no number");
        condition.test = test;
        name = name.substr(0, at);
        break;
    }
    // With -1 the condition never holds, so its transition is never taken.
    condition.parameter = FindParameter(name);
    if (condition.parameter < 0)
        Problem("condition \"" + condition.text + "\" names no parameter");
}

void AnimatorController::Prepare(Transition& transition, const Layer& layer)
{
    // Looked up in the same layer only. A transition with no target stays in the list, but FindDue
    // skips it.
    transition.target = layer.Find(transition.to);
    if (transition.target < 0)
        Problem("there is no state \"" + transition.to + "\" to go to");
    for (Condition& condition : transition.when) {
        Prepare(condition);
        // Lets a transition from any state enter the one that is already playing.
        transition.hasTrigger |=
            condition.parameter >= 0 && parameters[condition.parameter].kind == Parameter::Kind::Trigger;
    }
    // Without this the transition would be due in the first step of its state. With 1 the clip
    // plays to its end first, as for a "Wave" that goes back to "Idle" by itself.
    if (transition.when.empty() && transition.exitTime < 0)
        transition.exitTime = 1;
}

void AnimatorController::OnLoaded()
{
    // Must come first, since a machine starts in state 0 of its layer. Later layers move up, so
    // layer numbers count only those that remain.
    std::erase_if(layers, [&](const Layer& layer) {
        if (layer.states.empty())
            Problem("layer \"" + layer.name + "\" has no states");
        return layer.states.empty();
    });
    for (Layer& layer : layers) {
        for (Transition& transition : layer.fromAny)
            Prepare(transition, layer);
        for (State& state : layer.states) {
            // The animator calls through each of these pointers without looking, so none may be
            // null.
            std::erase(state.behaviours, nullptr); // what made no sense is told already
            for (Transition& transition : state.transitions)
                Prepare(transition, layer);
            // When it stays -1, the state plays at its own speed, without a factor.
            state.speedParameter = FindParameter(state.speedBy);
            if (!state.speedBy.empty() && state.speedParameter < 0)
                Problem("state \"" + state.name + "\" has no parameter \"" + state.speedBy + "\" to go by");
        }
    }
}
