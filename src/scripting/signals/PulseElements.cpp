/*
 * Describes the basic receivers to the designers' data, and switches the one that has two states
 * between them.
 */
#include "scripting/signals/PulseElements.h"

#include "engine/object/Describe.h"

COMPONENT(SimpleOneStateReceiver).field("trigger", &SimpleOneStateReceiver::_trigger);

struct SimpleOneStateResettableReceiver : SimpleOneStateReceiver {};
COMPONENT(SimpleOneStateResettableReceiver).base<SimpleOneStateReceiver>();

COMPONENT(SimpleTwoStateTriggeredReceiver)
    .field("triggerOn", &SimpleTwoStateTriggeredReceiver::_triggerOn)
    .field("triggerOff", &SimpleTwoStateTriggeredReceiver::_triggerOff)
    .field("startState", &SimpleTwoStateTriggeredReceiver::_startState)
    .call("SetState", &SimpleTwoStateTriggeredReceiver::SetState);

COMPONENT(SimpleBaseValueReceiver).field("trigger", &SimpleBaseValueReceiver::_trigger);

void SimpleTwoStateTriggeredReceiver::OnStart()
{
    // Comes before listening, or the start state would overwrite what a pulse has set.
    ResetState(_startState);
    _triggerOn.Init(this, [this](ITriggerBase&) { SetState(true); });
    _triggerOff.Init(this, [this](ITriggerBase&) { SetState(false); });
}

void SimpleTwoStateTriggeredReceiver::SetState(bool state)
{
    // A repeated pulse of the same kind ends here, without a second show.
    if (std::exchange(_state, state) != state)
        state ? TriggerOn() : TriggerOff();
}

void SimpleTwoStateTriggeredReceiver::ResetState(bool state)
{
    // Doesn't compare: a start state of false equals the initial _state and must still be shown.
    _state = state;
    state ? ResetOn() : ResetOff();
}
