/*
 * Turns a completed tune into a move that a derived class carries out. The class reports the end
 * of it through OnArrival, which resets the tune if the object may go both ways. The direction
 * flips when the object sets out, not when it arrives.
 */
#include "tunes/movers/TuneToggle.h"

#include "engine/object/Describe.h"

COMPONENT(TuneToggle)
    .base<Saver>()
    .field("tuneEffect", &TuneToggle::_tuneEffect)
    .field("biDirectional", &TuneToggle::_biDirectional)
    .field("requirements", &TuneToggle::_requirements);

Routine TuneToggle::ManualAwake()
{
    if (_tuneEffect)
        _tuneEffect->OnTuneComplete().Add(this, [this](ITuneEmitter*) { OnTuneComplete(); });
    _gate.Follow(this, _requirements, [this](bool satisfied) { SetReacting(_tuneEffect, satisfied); });
    co_return;
}

void TuneToggle::Toggle()
{
    // The move takes the old value and the field keeps the opposite: from true, this one leads to
    // the end and the next one back. A second call on the way therefore turns the object round.
    bool toEnd = std::exchange(_forward, !_forward);
    Move(toEnd);
}

void TuneToggle::OnArrival()
{
    if (_biDirectional)
        ResetTune();
}

void TuneToggle::ResetTune()
{
    if (_tuneEffect)
        _tuneEffect->ResetProgress(true);
}

void TuneToggle::Save(SaveData& data)
{
    data.SetBool("Direction", _forward);
    if (!_biDirectional && _tuneEffect)
        data.SetBool("Complete", _tuneEffect->isComplete());
}

void TuneToggle::Load(const SaveData& data)
{
    _forward = data.GetBool("Direction");
    // `_forward` tells of the next way, so false means that the object belongs at the end.
    SetState(!_forward);
    if (!_tuneEffect)
        return;
    // One that has come back to the start, or never left it, must not wait for a tune that counts as played.
    if (_biDirectional || _forward || !data.GetBool("Complete"))
        ResetTune();
    else
        _tuneEffect->SetComplete(false, nullptr);
}
