/*
 * Runs one state machine for each layer of a controller and shows what they play on the animated
 * object. A step moves the time of every layer on, makes the calls its clip has in that stretch,
 * takes at most one due transition per layer, and then puts the clips of all layers through one
 * shared AnimatedFields. Parameter values are shared by the layers too, so used triggers are
 * cleared only when all layers have advanced. The machines are built at first use, point into the
 * controller, and are dropped when another controller is set.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimatedFields.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

using Controller = AnimatorController;
using Test = Controller::Condition::Test;
using Behaviours = std::vector<std::unique_ptr<StateBehaviour>>;

// The controller goes through SetController instead of being a plain field, so that a change also
// drops the machines built for the old one.
COMPONENT(Animator)
    .order(1000) // when everything else has said what it wants
    .property(
        "controller", [](const Animator& animator) { return Ref<Controller>(animator.controller()); },
        &Animator::SetController)
    .field("speed", &Animator::speed)
    .check(&Animator::Check);

struct Animator::Machines {
    /// One layer at work.
    struct Machine {
        const Controller::Layer* layer;
        // A copy of the layer's weight, so SetLayerWeight changes it for this animator alone and
        // until its controller is replaced.
        float weight;
        // Index into the layer's states and into `behaviours` alike. 0 is valid because OnLoaded
        // drops layers without states.
        int state = 0;
        double time = 0;                    // in lengths of the clip
        bool isFresh = true;                // calls at its very start are still to come
        std::vector<Behaviours> behaviours; // of each state

        const Controller::State& playing() const { return layer->states[state]; }
        const AnimationClip* clip() const { return playing().clip; }
        // A clip without duration counts as 1 second too, which keeps Advance from dividing by 0.
        float length() const { return clip() && clip()->duration > 0 ? clip()->duration : 1; }
        /// Where in the clip that is, in seconds.
        float InClip(double time) const
        {
            // With a duration of 2, a time of 1.5 is second 1 in a looping clip and second 2, the
            // end, in any other. A looping time of -0.25 wraps to 0.75, so second 1.5. There must
            // be a clip.
            return float((clip()->loop ? time - std::floor(time) : std::clamp(time, 0.0, 1.0)) *
                         clip()->duration);
        }
    };

    Machines(Animator& animator, const Controller& controller);

    void Start();
    void Step(float seconds);
    void Enter(Machine& machine, int state, float time, float blend);

    Animator& animator;
    const Controller& controller;
    // In the order of the controller's parameters, so that an index from FindParameter fits both.
    std::vector<float> values; // of the parameters
    std::vector<Machine> all;
    AnimatedFields fields;

private:
    void Advance(Machine& machine, float seconds);
    void Tell(void (StateBehaviour::*moment)(Animator&), const Machine& machine);
    void TellEntered(const Machine& machine, const std::string& before);
    void CallBetween(const AnimationClip& clip, double from, double to, bool startToo);
    const Controller::Transition* FindDue(const Machine& machine, double before);
    bool Holds(const Controller::Condition& condition) const;

    bool _hasStarted = false;
    std::vector<int> _usedTriggers;
};

void Animator::Check(FieldReader& reader) const
{
    if (!_controller)
        return;
    // A clip that several states play is listed once for each of them, and states without a clip
    // add nothing.
    std::vector<const AnimationClip*> clips;
    for (const Controller::Layer& layer : _controller->layers)
        for (const Controller::State& state : layer.states)
            if (state.clip)
                clips.push_back(state.clip);
    AnimatedFields::Check(object(), clips, reader);
}

Animator::Machines::Machines(Animator& animator, const Controller& controller)
    : animator(animator), controller(controller), fields(animator.object())
{
    for (const Controller::Parameter& parameter : controller.parameters)
        values.push_back(parameter.value);
    for (const Controller::Layer& layer : controller.layers) {
        Machine& machine = all.emplace_back(Machine{.layer = &layer, .weight = layer.weight});
        // One entry for each state, even one without behaviours, so that the state's index finds
        // its own.
        for (const Controller::State& state : layer.states)
            Value::Kind<Behaviours>::Copy(state.behaviours, machine.behaviours.emplace_back(), {});
    }
}

/// At the first step, when everything that it moves is there and rests.
void Animator::Machines::Start()
{
    // The flag is set before anything is told, so a behaviour that calls Play on entering doesn't
    // start the machines a second time through Enter.
    if (std::exchange(_hasStarted, true))
        return;
    for (const Machine& machine : all)
        for (const Controller::State& state : machine.layer->states)
            if (state.clip)
                fields.Add(*state.clip);
    for (Machine& machine : all)
        TellEntered(machine, "");
}

// Reaches the behaviours of the state that `machine.state` names at this moment. Enter therefore
// tells of leaving before it changes the state, and of entering after.
void Animator::Machines::Tell(void (StateBehaviour::*moment)(Animator&), const Machine& machine)
{
    for (const auto& behaviour : machine.behaviours[machine.state])
        (behaviour.get()->*moment)(animator);
}

void Animator::Machines::TellEntered(const Machine& machine, const std::string& before)
{
    // Going between two states of the same machine skips this and tells only OnStateEnter.
    if (!machine.playing().machine.empty() && machine.playing().machine != before)
        Tell(&StateBehaviour::OnStateMachineEnter, machine);
    Tell(&StateBehaviour::OnStateEnter, machine);
}

void Animator::Machines::Step(float seconds)
{
    Start();
    for (Machine& machine : all)
        Advance(machine, seconds);
    // Cleared after all layers have advanced, so one trigger can move several layers in the same
    // step. A trigger that no transition used keeps its value.
    for (int trigger : _usedTriggers)
        values[trigger] = 0;
    _usedTriggers.clear();
    for (const Machine& machine : all)
        Tell(&StateBehaviour::OnStateMove, machine);
    if (animator.isUnseen)
        return;

    // Layers are applied in their order, which is what lets a later one win over an earlier one.
    fields.Begin();
    for (const Machine& machine : all)
        if (const AnimationClip* clip = machine.clip())
            fields.Apply(*clip, machine.InClip(machine.time), machine.weight);
    fields.Show(seconds);
    for (const Machine& machine : all)
        Tell(&StateBehaviour::OnStateIK, machine);
}

void Animator::Machines::Advance(Machine& machine, float seconds)
{
    const Controller::State& state = machine.playing();
    double before = machine.time;
    float speed = state.speed * (state.speedParameter < 0 ? 1 : values[state.speedParameter]);
    // A step of 0.5 seconds at speed 1 moves a clip of 2 seconds on by 0.25.
    machine.time += seconds * speed / machine.length();
    // The layer's number is the machine's position in `all`. Both times are already wrapped or
    // clamped into the clip, so the direction is taken from the unwrapped ones.
    if (const AnimationClip* clip = state.clip; clip && !animator.OnApplied.empty())
        animator.OnApplied({*clip, int(&machine - all.data()), machine.weight, machine.InClip(machine.time),
                            machine.InClip(before), machine.time < before});
    if (const AnimationClip* clip = state.clip)
        CallBetween(*clip, before, machine.time, std::exchange(machine.isFresh, false));
    // A call may have used Play. The new state then keeps its start time, and its transitions wait
    // for the next step.
    if (&machine.playing() != &state)
        return; // what was called has chosen another

    const Controller::Transition* due = FindDue(machine, before);
    if (!due)
        return;
    // The indexes are valid here, because a condition without a parameter never holds and so its
    // transition is never due.
    for (const Controller::Condition& condition : due->when)
        if (controller.parameters[condition.parameter].kind == Controller::Parameter::Kind::Trigger)
            _usedTriggers.push_back(condition.parameter);
    Enter(machine, due->target, 0, due->blend);
}

void Animator::Machines::Enter(Machine& machine, int state, float time, float blend)
{
    // A Play before the first step still has to add the clips' fields and tell of entering the
    // first state before that state is left.
    Start();
    // Refers to the name in the controller's state, not to the machine, so it still names the old
    // one after the state changes below.
    const std::string& left = machine.playing().machine;
    Tell(&StateBehaviour::OnStateExit, machine);
    if (!left.empty() && machine.layer->states[state].machine != left)
        Tell(&StateBehaviour::OnStateMachineExit, machine);
    // Blended for the clip that is left and again for the new one below, since the two may move
    // different fields.
    if (const AnimationClip* clip = machine.clip())
        fields.Blend(*clip, blend);
    machine.state = state;
    machine.time = time;
    machine.isFresh = true;
    if (const AnimationClip* clip = machine.clip())
        fields.Blend(*clip, blend);
    TellEntered(machine, left);
}

/// Times are in lengths of the clip.
void Animator::Machines::CallBetween(const AnimationClip& clip, double from, double to, bool startToo)
{
    // The duration is divided by below, so a clip without one makes no calls.
    if (clip.events.empty() || clip.duration <= 0)
        return;
    // In a looping clip of 2 seconds, a call at second 0.5 lies at 0.25 of each round. Going from
    // 0.9 to 1.3 looks at rounds 0 and 1: 0.25 is already past, 1.25 is called.
    int rounds = clip.loop ? int(std::floor(to)) : 0;
    for (int round = clip.loop ? int(std::floor(from)) : 0; round <= rounds; ++round)
        for (const AnimationClip::TimedCall& event : clip.events) {
            double at = round + event.time / clip.duration;
            // The end of the stretch counts and its start doesn't, so a call exactly between two
            // steps is made once. Only a freshly entered state includes the start. When time runs
            // backward, nothing lies between and no call is made.
            if (at > to || at < from || (at == from && !startToo))
                continue;
            event.CallOn(animator.object());
        }
}

const Controller::Transition* Animator::Machines::FindDue(const Machine& machine, double before)
{
    // With an exit of 0.8 in a looping clip, going from 1.45 to 1.5 isn't enough, but reaching
    // 1.85 is, and so is going from 1.75 to 2.1, which passes 0.8 on the way. An exit of 1 or more
    // counts from entering the state and isn't asked for again in each round.
    auto hasExited = [&](float exit) {
        if (exit < 0)
            return true;
        if (machine.time < exit)
            return false;
        bool loops = machine.clip() && machine.clip()->loop;
        // In later rounds the same share of the clip counts again.
        return !loops || exit >= 1 || machine.time - std::floor(machine.time) >= exit ||
               std::floor(machine.time) > std::floor(before);
    };
    auto isDue = [&](const Controller::Transition& each) {
        return each.target >= 0 && hasExited(each.exitTime) &&
               std::all_of(each.when.begin(), each.when.end(), [&](const auto& when) { return Holds(when); });
    };
    // These come before the state's own transitions, and in both lists the first that is due wins.
    // One that leads to the state already playing needs a trigger; a bool that stays true would
    // otherwise restart it in every step.
    for (const Controller::Transition& each : machine.layer->fromAny)
        if ((each.target != machine.state || each.hasTrigger) && isDue(each))
            return &each;
    for (const Controller::Transition& each : machine.playing().transitions)
        if (isDue(each))
            return &each;
    return nullptr;
}

bool Animator::Machines::Holds(const Controller::Condition& condition) const
{
    if (condition.parameter < 0)
        return false;
    float value = values[condition.parameter];
    switch (condition.test) {
    case Test::Is:
        return value != 0;
    case Test::IsNot:
        return value == 0;
    case Test::Above:
        return value > condition.number;
    case Test::AtLeast:
        return value >= condition.number;
    case Test::Below:
        return value < condition.number;
    case Test::AtMost:
        return value <= condition.number;
    case Test::Equal:
        return value == condition.number;
    case Test::Unequal:
        return value != condition.number;
    }
    return false;
}

// ---- The component ----

Animator::Animator() = default;
Animator::~Animator() = default;

Animator::Machines* Animator::machines() const
{
    // Built even from const methods, so that parameters can be set and read before the first step.
    if (!_machines && _controller)
        _machines = std::make_shared<Machines>(const_cast<Animator&>(*this), *_controller);
    return _machines.get();
}

void Animator::SetController(AnimatorController* controller)
{
    // Setting the same controller again keeps states and parameter values as they are.
    if (controller == _controller.get())
        return;
    _controller = controller;
    _machines = nullptr;
}

void Animator::Set(std::string_view name, float value)
{
    if (Machines* playing = machines())
        if (int parameter = _controller->FindParameter(name); parameter >= 0)
            playing->values[parameter] = value;
}

float Animator::Get(std::string_view name) const
{
    if (const Machines* playing = machines())
        if (int parameter = _controller->FindParameter(name); parameter >= 0)
            return playing->values[parameter];
    return 0;
}

Animator::Playing Animator::current(int layer) const
{
    const Machines* playing = machines();
    // Without a controller there are 0 layers, so this also keeps a null `playing` from being
    // used.
    if (layer < 0 || layer >= layerCount())
        return {};
    const Machines::Machine& machine = playing->all[layer];
    const std::string& name = machine.playing().name;
    return {name, Hash(name), float(machine.time), machine.length()};
}

int Animator::layerCount() const
{
    return _controller ? int(_controller->layers.size()) : 0;
}

float Animator::layerWeight(int layer) const
{
    return layer >= 0 && layer < layerCount() ? machines()->all[layer].weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight)
{
    if (layer >= 0 && layer < layerCount())
        machines()->all[layer].weight = weight;
}

int Animator::Hash(std::string_view state)
{
    // FNV-1a over the bytes of the name. The cast gives the same result whether char is signed or
    // not. Saves may hold these numbers, so another calculation would no longer find their states.
    uint32_t hash = 2166136261u;
    for (char letter : state)
        hash = (hash ^ uint8_t(letter)) * 16777619u;
    return int(hash);
}

void Animator::Play(std::string_view state, int layer, float time)
{
    Play(Hash(state), layer, time);
}

void Animator::Play(int hash, int layer, float time)
{
    if (layer < 0 || layer >= layerCount())
        return;
    // The comma builds the machines first and then copies the pointer. The copy keeps them alive
    // if a behaviour told by Enter sets another controller.
    std::shared_ptr<Machines> playing(_machines ? _machines : (machines(), _machines));
    Machines::Machine& machine = playing->all[layer];
    for (size_t i = 0; i < machine.layer->states.size(); ++i)
        if (Hash(machine.layer->states[i].name) == hash)
            return playing->Enter(machine, int(i), time, 0);
}

void Animator::Step(float seconds)
{
    if (!machines())
        return;
    // Holds on to the machines while they run, since a call or behaviour may replace `_machines`
    // through SetController.
    std::shared_ptr<Machines> playing = _machines;
    playing->Step(seconds * speed);
}

void Animator::OnUpdate()
{
    // A step of 0 seconds isn't the same as none: it could still take transitions and use up
    // triggers.
    if (speed != 0)
        Step(Time::delta());
}
