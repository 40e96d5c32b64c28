/*
 * Lets a creature's mind react to music. Callbacks from a relay are boiled down to a flag, which
 * isTriggered() merely reads. For a tune that goes on, the flag follows its start and stop; for a
 * drum beat it stays up until the state changes. The last kind of event keeps no flag but asks a
 * tune effect whether it is complete, and turns that effect on and off with the state. The table
 * at the end ties phrases to these components.
 */
#include "ai/events/ITimeProvider.h"
#include "ai/minds/MindContracts.h"
#include "ai/minds/MindPage.h"
#include "ai/minds/OwnPart.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "movement/mover/MoverContracts.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneRelay.h"

// What creatures hear. The relay is their own unless another is set.

/// A tune is played to it, by somebody who is inspired enough.
class TunePlayingEvent : public Component, public IAIEvent, public IOrvanelBehaviour {
public:
    bool isTriggered() const override { return _isTriggered; }

    Routine ManualAwake() override
    {
        // An inverted event begins triggered, since nothing is playing yet. An initialiser
        // couldn't do this, because TuneNotPlayingEvent sets _invert in its constructor, after the
        // members of the base have been initialised.
        _isTriggered = _invert;
        co_return;
    }
    Routine ManualStart() override
    {
        TuneRelay* relay = OwnPart(*this, _tuneRelay);
        if (!relay)
            co_return;
        // A matching tune that is too weak leaves the flag as it was: with _requiredLevel 2, level
        // 1 does nothing and level 2 triggers.
        relay->OnStartTuneEffect.Add(this, [this](Tune tune, int level, TuneEmitter&) {
            if (tune == _tune && level >= _requiredLevel)
                _isTriggered = !_invert;
        });
        // A stop carries no level, so the end of any matching tune puts the flag back to its
        // silent value, even if its start was too weak to count.
        relay->OnStopTuneEffect.Add(this, [this](Tune tune) {
            if (tune == _tune)
                _isTriggered = _invert;
        });
    }

protected:
    friend struct Description<TunePlayingEvent>;

    Ref<TuneRelay> _tuneRelay;
    Tune _tune = Tune::Lure;
    int _requiredLevel = 0;
    bool _invert = false;

private:
    bool _isTriggered = false;
};
COMPONENT(TunePlayingEvent)
    .field("tuneRelay", &TunePlayingEvent::_tuneRelay)
    .field("tune", &TunePlayingEvent::_tune)
    .field("requiredLevel", &TunePlayingEvent::_requiredLevel)
    .field("invert", &TunePlayingEvent::_invert);

/// Nobody plays it.
class TuneNotPlayingEvent : public TunePlayingEvent {
public:
    // Only _invert differs. The base's handlers then raise the flag when the tune stops and lower
    // it when a strong enough one starts.
    TuneNotPlayingEvent() { _invert = true; }
};
COMPONENT(TuneNotPlayingEvent).base<TunePlayingEvent>();

/// A beat of the drum has reached it. It knows where the drummer stood.
class TuneImpactEvent : public Component,
                        public IAIEvent,
                        public IAIStateCallbackReceiver,
                        public IOrvanelBehaviour,
                        public IPositionProvider,
                        public ITimeProvider {
public:
    bool isTriggered() const override { return _isTriggered; }
    TuneImpactEmitter* lastTriggerEmitter() const { return _lastTriggerEmitter; }
    Vector3 position() const override
    {
        // Until a beat has counted, this is the event's own place.
        return _lastTriggerEmitter ? _lastTriggerEmitter->transform().position() : transform().position();
    }
    /// For so long it distracts a guard.
    float time() const override
    {
        return _lastTriggerEmitter ? _lastTriggerEmitter->policeDistractTime() : 0;
    }

    Routine ManualStart() override
    {
        if (TuneRelay* relay = OwnPart(*this, _tuneRelay))
            relay->OnTriggerTuneImpact.Add(this, &TuneImpactEvent::OnImpact);
        co_return;
    }
    // A beat from before the state doesn't count in it. Only the flag is cleared: the last emitter
    // stays, so position() and time() still answer after the state that heard the beat has ended.
    void OnEnterState() override { _isTriggered = false; }
    void OnExitState() override { _isTriggered = false; }

private:
    friend struct Description<TuneImpactEvent>;

    void OnImpact(Tune tune, int level, TuneImpactEmitter& emitter)
    {
        // A beat that is too weak or of another tune also leaves the last emitter alone, so
        // position() keeps pointing at the last drummer who counted.
        if (tune != _tune || level < _requiredLevel)
            return;
        _lastTriggerEmitter = &emitter;
        _isTriggered = true;
    }

    Ref<TuneRelay> _tuneRelay;
    Tune _tune = Tune::Scare;
    int _requiredLevel = 0;

    Ref<TuneImpactEmitter> _lastTriggerEmitter;
    bool _isTriggered = false;
};
COMPONENT(TuneImpactEvent)
    .field("tuneRelay", &TuneImpactEvent::_tuneRelay)
    .field("tune", &TuneImpactEvent::_tune)
    .field("requiredLevel", &TuneImpactEvent::_requiredLevel);

/// Music has had its effect on it. Without this event it doesn't respond, and each time it begins from nothing.
class TuneCompleteEvent : public Component,
                          public IAIEvent,
                          public IAIStateCallbackReceiver,
                          public ITargetProvider {
public:
    bool isTriggered() const override { return effect() && effect()->isComplete() != _invert; }
    /// Who played.
    Transform& target() const override { return _target ? _target->transform() : transform(); }

    void OnCreate() override
    {
        if (!effect())
            return;
        // When the emitter is null the target is cleared too, so target() falls back to the
        // event's own transform instead of naming whoever played before.
        effect()->OnTuneComplete().Add(
            this, [this](ITuneEmitter* emitter) { _target = emitter ? &emitter->sceneObject() : nullptr; });
        // Switched off until OnEnterState(), so that the effect doesn't gather progress for a
        // state that hasn't begun.
        Switch(false);
        // Done whatever _resetProgressOnStateChange says; that option governs only Renew().
        effect()->ResetProgress(false);
    }
    void OnEnterState() override { Renew(true); }
    void OnExitState() override { Renew(false); }

private:
    friend struct Description<TuneCompleteEvent>;

    IBaseTuneEffect* effect() const { return OwnPart(*this, _tuneEffect); }
    // Entering and leaving differ only in whether the effect listens; progress is dropped both
    // times. With both options off, a change of state leaves the effect untouched.
    void Renew(bool isListening)
    {
        if (!effect())
            return;
        Switch(isListening);
        if (_resetProgressOnStateChange)
            effect()->ResetProgress(false);
    }
    void Switch(bool isListening)
    {
        if (_controlTuneEffectReacting)
            effect()->SetReacting(isListening);
    }

    mutable Ref<IBaseTuneEffect> _tuneEffect;
    bool _resetProgressOnStateChange = true;
    bool _controlTuneEffectReacting = true;
    bool _invert = false;

    Ref<SceneObject> _target;
};
COMPONENT(TuneCompleteEvent)
    .field("tuneEffect", &TuneCompleteEvent::_tuneEffect)
    .field("resetProgressOnStateChange", &TuneCompleteEvent::_resetProgressOnStateChange)
    .field("controlTuneEffectReacting", &TuneCompleteEvent::_controlTuneEffectReacting)
    .field("invert", &TuneCompleteEvent::_invert);

// Each row ties a phrase to a component and the fields it presets. The drum's row presets none, so
// TuneImpactEvent keeps its own default, Tune::Scare.
static const MindWords words[] = {
    {"he hears the harmonica", "TunePlayingEvent", {{"tune", "Lure"}}},
    {"he hears the flute", "TunePlayingEvent", {{"tune", "Sleep"}}},
    {"the harmonica is silent", "TuneNotPlayingEvent", {{"tune", "Lure"}}},
    {"the flute is silent", "TuneNotPlayingEvent", {{"tune", "Sleep"}}},
    {"he hears the drum", "TuneImpactEvent"},
    {"the music has done its work", "TuneCompleteEvent"},
};
