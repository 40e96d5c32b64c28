/*
 * Listens through a relay to music that is played into a pipe and has the connected pipes repeat
 * it on emitters of their own. A held tune is tied to one emitter from its start to its stop, and
 * while it lasts the connected mouths are turned every frame. Drum pulses are passed on one by one
 * and keep no such state. The wheel with the instrument's icon is hidden at a pulse and comes back
 * later.
 */
#include "tunes/MusicalPipe.h"

#include "engine/object/Describe.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneReactorIndicatorWheel.h"
#include "tunes/TuneRelay.h"

COMPONENT(MusicalPipe)
    .field("connectedPipes", &MusicalPipe::_connectedPipes)
    .needs("tuneRelay", &MusicalPipe::_tuneRelay)
    .field("rotatingTransform", &MusicalPipe::_rotatingTransform)
    .field("lureTuneEmitter", &MusicalPipe::_lureTuneEmitter)
    .field("sleepTuneEmitter", &MusicalPipe::_sleepTuneEmitter)
    .field("scareTuneEmitter", &MusicalPipe::_scareTuneEmitter)
    .field("indicatorWheel", &MusicalPipe::_indicatorWheel)
    .field("instrumentToUse", &MusicalPipe::_instrumentToUse);

/// The pipes' own emitters are registered, so nothing that comes out of a pipe goes into one.
static bool IsNoPipe(ITuneEmitter& emitter)
{
    return !MusicalPipe::HasComponent(&emitter.sceneObject());
}

void MusicalPipe::OnEnable()
{
    // Besides the pipe itself, the objects of its emitters are registered under it, which is what
    // IsNoPipe looks up. Emitters that aren't set are skipped.
    RegistryComponent::OnEnable();
    for (ITuneEmitter* each :
         std::initializer_list<ITuneEmitter*>{_lureTuneEmitter, _sleepTuneEmitter, _scareTuneEmitter})
        if (each)
            Register(&each->sceneObject(), this);
}

void MusicalPipe::OnStart()
{
    _tuneRelay->OnStartTuneEffect.Add(this, &MusicalPipe::OnStartTuneEffect);
    _tuneRelay->OnStopTuneEffect.Add(this, &MusicalPipe::OnStopTuneEffect);
    _tuneRelay->OnTriggerTuneImpact.Add(this, &MusicalPipe::OnTriggerTuneImpact);
    _tuneRelay->SetEmitterFilter(IsNoPipe);
    if (_indicatorWheel)
        _indicatorWheel->SetInstrumentIcon(_instrumentToUse);
    ShowWheel(_instrumentToUse != InstrumentType::None);
}

void MusicalPipe::OnDisable()
{
    UnregisterAll(this);
    // The waiting call would otherwise show the wheel of a pipe that has been disabled meanwhile.
    _indicatorTween.Kill();
}

void MusicalPipe::OnUpdate()
{
    TurnConnected();
}

template <class F>
void MusicalPipe::ForEachConnected(F action) const
{
    for (const Ref<MusicalPipe>& pipe : std::vector(_connectedPipes)) // what they play can change much
        if (pipe)
            action(*pipe);
}

void MusicalPipe::TurnConnected() const
{
    if (!_currentEmitter)
        return;
    // Taken from the emitter's whole forward direction, so the mouths also tilt up and down with
    // it. When the tune stops they keep their last rotation.
    Quaternion forwards = Math::LookRotation(_currentEmitter->transform().forward());
    ForEachConnected([&](MusicalPipe& pipe) {
        if (pipe._rotatingTransform)
            pipe._rotatingTransform->transform().SetRotation(forwards);
    });
}

// ---- Held tunes ----

TuneEmitter* MusicalPipe::GetTuneEmitter(Tune tune) const
{
    // Scare has no held emitter and gives null, which callers must expect; the drum goes through
    // TriggerTuneImpact instead.
    return tune == Tune::Lure ? _lureTuneEmitter : tune == Tune::Sleep ? _sleepTuneEmitter : nullptr;
}

void MusicalPipe::OnStartTuneEffect(Tune tune, int level, TuneEmitter& emitter)
{
    // The first emitter keeps the pipe: a second one that starts meanwhile is ignored, and so is
    // the pipe's own.
    if (_currentEmitter || &emitter == GetTuneEmitter(tune))
        return;
    // Set before the others are told, since StartPlayingTune refuses while it is set: a pipe in
    // its own list of connections stays silent.
    _currentEmitter = &emitter;
    // Turned now and not only at the next update, so that the song starts in the right direction.
    TurnConnected();
    ForEachConnected([&](MusicalPipe& pipe) { pipe.StartPlayingTune(tune, level); });
}

void MusicalPipe::OnStopTuneEffect(Tune tune)
{
    _currentEmitter = nullptr;
    ForEachConnected([&](MusicalPipe& pipe) { pipe.StopPlayingTune(tune); });
}

void MusicalPipe::StartPlayingTune(Tune tune, int level)
{
    TuneEmitter* emitter = GetTuneEmitter(tune);
    if (emitter && !_currentEmitter) // one that is played into keeps silent
        emitter->StartSong(level);
}

void MusicalPipe::StopPlayingTune(Tune tune)
{
    if (TuneEmitter* emitter = GetTuneEmitter(tune))
        emitter->StopSong();
}

// ---- The drum ----

void MusicalPipe::OnTriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& emitter)
{
    // Any pulse that is heard hides the wheel, but one from the pipe's own drum emitter goes no
    // further.
    HideWheelForAWhile();
    if (&emitter != _scareTuneEmitter)
        ForEachConnected([&](MusicalPipe& pipe) { pipe.TriggerTuneImpact(tune, level); });
}

void MusicalPipe::TriggerTuneImpact(Tune tune, int level)
{
    // As with held tunes, a pipe that is being played into gives out no pulses.
    if (tune == Tune::Scare && _scareTuneEmitter && !_currentEmitter)
        _scareTuneEmitter->EmitPulse(level);
}

// ---- The wheel ----

void MusicalPipe::ShowWheel(bool visible)
{
    if (_indicatorWheel)
        _indicatorWheel->SetVisible(visible, true);
}

void MusicalPipe::HideWheelForAWhile()
{
    ShowWheel(false);
    // Without an instrument to show, the wheel simply stays hidden. Otherwise it returns after a
    // second of real time, independent of the game's speed.
    if (_instrumentToUse != InstrumentType::None)
        _indicatorTween = Tween::Call(this, 1, [this] { ShowWheel(true); }).SetRealTime();
}
