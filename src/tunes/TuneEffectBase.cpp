/*
 * Registers what designers can set and call, and lets them switch an effect on or off, with its
 * progress cleared each time.
 */
#include "tunes/TuneEffectBase.h"

#include "engine/object/Describe.h"

COMPONENT(TuneEffectBase)
    .field("requiredTuneLevel", &TuneEffectBase::_requiredTuneLevel)
    .field("showInstrument", &TuneEffectBase::_showInstrument)
    .field("countAsActive", &TuneEffectBase::_countAsActive)
    .call("Enable", &TuneEffectBase::Enable)
    .call("Disable", &TuneEffectBase::Disable);

void TuneEffectBase::Enable()
{
    // An effect that is already on keeps its progress and completion.
    if (std::exchange(_isSwitchedOn, true))
        return;
    ResetProgress(false);
}

void TuneEffectBase::Disable()
{
    _isSwitchedOn = false;
    ResetProgress(false);
}
