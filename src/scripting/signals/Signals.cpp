/*
 * Connects actions to signal sources and stops a network that loops from recursing without end.
 * Init hands an action straight to a source of pulses, or wraps it to pick out live value changes.
 * Every SignalEvent call holds a SignalFlow while its listeners run, and all flows share one depth
 * count and one flag.
 */
#include "scripting/signals/Signals.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"

RECORD(ITriggerField)
    .field("component", &ITriggerField::_component)
    .alone()
    .field("triggerOnHigh", &ITriggerField::_triggerOnHigh)
    .field("triggerOnLo", &ITriggerField::_triggerOnLo);

RECORD(IValueTriggerField)
    .field("component", &IValueTriggerField::_component)
    .alone()
    .field("defaultValue", &IValueTriggerField::_defaultValue);

void ITriggerField::Init(Object& owner, TriggerAction action) const
{
    if (auto* pulses = dynamic_cast<ITrigger*>(trigger()))
        return pulses->onTrigger().Add(std::move(action));
    auto* values = dynamic_cast<IValueTrigger*>(trigger());
    if (!values)
        return;
    auto hear = [action, high = _triggerOnHigh, low = _triggerOnLo](IValueTrigger& source, float value,
                                                                    bool isAnimating, bool) {
        // 0.3 counts as high; 0 and -1 both count as low.
        if (isAnimating && (value > 0 ? high : low))
            action(source);
    };
    values->onValueChanged().Add(&owner, hear);
}

// ---- Signals that go round ----

static constexpr int longestWay = 256; // from one part of a network to the next
static int way = 0;
static bool isEndless = false;

SignalFlow::SignalFlow(ITriggerBase& from)
{
    // The count must rise even when the flag is set, since the destructor lowers it regardless.
    // The 257th nested flow sets the flag and reports; deeper ones stay quiet.
    if (++way <= longestWay || isEndless)
        return;
    isEndless = true;
    SceneObject* object = SceneObjectOf(ObjectOf(&from));
    Log::Content(object ? object->path() : "a signal", "feeds itself without end");
}

SignalFlow::~SignalFlow()
{
    // Silence lasts until the outermost flow ends, or listeners still to be called on the way out
    // could start the loop again.
    if (--way == 0)
        isEndless = false;
}

bool SignalFlow::goesOn() const
{
    return !isEndless;
}
