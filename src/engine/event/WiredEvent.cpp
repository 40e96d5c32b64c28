/*
 * Raises an event whose receivers come from two places: handlers added in code, and wires stored
 * as data that name a target, a call and perhaps a fixed argument. A call is looked up by name
 * when the event is raised, and reading with checks on reports wires that would find nothing. Only
 * the wires are read, written and copied; handlers added in code stay with their own event.
 */
#include "engine/event/WiredEvent.h"

#include "engine/object/Describe.h"

RECORD(WiredEvent::Wire)
    .field("target", &WiredEvent::Wire::target)
    .field("call", &WiredEvent::Wire::call)
    .field("with", &WiredEvent::Wire::with);

/// The component of the target that offers the call; none when nothing there does.
static Component* Callee(const WiredEvent::Wire& wire)
{
    // A target that is a component offering the call wins; otherwise the first component on its
    // object that offers it is taken.
    auto* single = dynamic_cast<Component*>(wire.target.get());
    if (single && single->type().FindCall(wire.call))
        return single;
    if (SceneObject* object = SceneObjectOf(wire.target))
        for (Component* component : object->components())
            if (component->type().FindCall(wire.call))
                return component;
    return nullptr;
}

void WiredEvent::operator()(const Json& value) const
{
    std::vector<Wire> wires = _wires; // a call may change the object that holds this event
    _handlers();
    // Each callee is looked up just before its call, after earlier calls have had their effect,
    // and a wire without one is skipped. A wire's own argument takes precedence over the raised
    // value.
    for (const Wire& wire : wires)
        if (Component* callee = Callee(wire))
            callee->type().FindCall(wire.call)->call(static_cast<Object*>(callee), wire.with.isAbsent() ? value : wire.with);
}

using Wires = Value::Kind<std::vector<WiredEvent::Wire>>;

static void Check(const WiredEvent::Wire& wire, FieldReader& reader)
{
    Component* callee = Callee(wire);
    if (!callee)
        return reader.Problem("there is no call \"" + wire.call + "\" at its target");
    const Call& call = *callee->type().FindCall(wire.call);
    FieldReader::Part part(reader, "with");
    // Only a fixed argument can be checked here; an absent one is filled in when the event is
    // raised.
    if (!wire.with.isAbsent() && call.check)
        call.check(wire.with, reader);
}

void Value::Kind<WiredEvent>::Read(const Json& json, WiredEvent& value, FieldReader& reader)
{
    Wires::Read(json, value._wires, reader);
    for (size_t i = 0; reader.isChecking() && i < value._wires.size(); ++i) {
        FieldReader::Part part(reader, i);
        if (value._wires[i].target || json.At(i)["target"].AsText().empty()) // else that is reported
            Check(value._wires[i], reader);
    }
}

Json Value::Kind<WiredEvent>::Write(const WiredEvent& value)
{
    return Wires::Write(value._wires);
}

void Value::Kind<WiredEvent>::Copy(const WiredEvent& from, WiredEvent& to, const CopyMap& copies)
{
    Wires::Copy(from._wires, to._wires, copies);
}
