#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "scripting/RequirementGate.h"
#include "tunes/TuneContracts.h"

/// Changes between two states, each time that a tune completes: once, or to and fro. A saved one is where it was
/// going to.
class TuneToggle : public Saver, public IOrvanelBehaviour {
public:
    Routine ManualAwake() override;
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

protected:
    friend struct Description<TuneToggle>;

    virtual void SetState(bool atEnd) = 0; // at once
    /// Sets out; `OnArrival` is to be called at the end of the way.
    virtual void Move(bool toEnd) = 0;
    virtual void OnTuneComplete() { Toggle(); }

    void Toggle();
    void OnArrival();
    /// The tune can be played again.
    void ResetTune();

    Ref<IBaseTuneEffect> _tuneEffect;
    bool _biDirectional = false;

private:
    RequirementGate::Requirements _requirements; // without them it hears no music
    RequirementGate _gate;
    bool _forward = true; // the next way leads to the end
};
