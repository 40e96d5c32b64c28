#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "tunes/TuneContracts.h"

/// Satisfied once a tune has been played somewhere, from when it stopped. Code never asks for it, so it has no header.
struct TuneStartedDettector : Saver, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _triggerd; }
    Event<>& onChanged() override { return _onChanged; }

    void OnStart() override
    {
        _tuneEffect->OnStopTuneEffect().Add(this, [this](Tune) {
            _triggerd = true;
            _onChanged();
        });
    }

    Ref<ITuneListener> _tuneEffect;
    bool _triggerd = false;
    Event<> _onChanged;
};
COMPONENT(TuneStartedDettector)
    .base<Saver>()
    .needs("tuneEffect", &TuneStartedDettector::_tuneEffect)
    .saved("Triggerd", &TuneStartedDettector::_triggerd);
