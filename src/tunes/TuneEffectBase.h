#pragma once

#include "engine/object/Component.h"
#include "scripting/CompleteState.h"
#include "tunes/TuneContracts.h"

/// What all effects of tunes have in common: whether they take music, and what indicators show of them.
class TuneEffectBase : public Component, public virtual IBaseTuneEffect, public CompleteState {
public:
    int requiredLevel() const override { return _requiredTuneLevel; }
    bool reacting() const override { return takesMusic() && !isComplete() && isActiveAndEnabled(); }
    std::optional<TuneIndicatorState> overrideIndicator() const override
    {
        return _overrideIndicator ? std::optional(_overrideState) : std::nullopt;
    }
    bool showInstrument() const override { return _showInstrument; }
    bool countAsActive() const override { return _countAsActive; }
    Event<ITuneEmitter*>& OnTuneComplete() override { return _onTuneComplete; }

    void SetReacting(bool reacting) override { _reacting = reacting; }

    // For designers' events. Both begin anew.
    void Enable();
    void Disable();

protected:
    bool isSwitchedOn() const { return _isSwitchedOn; }
    bool takesMusic() const { return _isSwitchedOn && _reacting; }

    /// Tells of a completion by an emitter, or by none.
    void AnnounceCompleteBy(ITuneEmitter* source)
    {
        _onTuneComplete(source);
        AnnounceComplete();
    }

    /// Clears the completion and tells of it.
    void ClearComplete()
    {
        _isComplete = false;
        OnCompleteChanged()();
    }

    int _requiredTuneLevel = 0;

private:
    friend struct Description<TuneEffectBase>;

    bool _showInstrument = true;
    bool _countAsActive = true;
    bool _overrideIndicator = false;
    TuneIndicatorState _overrideState = TuneIndicatorState::Hidden;

    bool _isSwitchedOn = true;
    bool _reacting = true;
    Event<ITuneEmitter*> _onTuneComplete;

protected:
    /// What designers set in the effects of targets.
    static constexpr auto describeIndicator = [](auto& type) {
        type.field("overrideIndicator", &TuneEffectBase::_overrideIndicator)
            .field("overrideState", &TuneEffectBase::_overrideState)
            .showIf("overrideIndicator");
    };
};
