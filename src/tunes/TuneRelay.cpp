/*
 * Keeps a list of the emitters that play now and turns their calls into events. Source events go
 * out for each emitter that joins or leaves, start and stop events only when a tune gains its
 * first or loses its last one. Impacts are passed on without entering the list.
 */
#include "tunes/TuneRelay.h"

#include "engine/object/Describe.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"

COMPONENT(TuneRelay)
    .field("keepOutsideTuneRange", &TuneRelay::_keepOutsideTuneRange)
    .field("triggerLoudEnding", &TuneRelay::_triggerLoudEnding);

bool TuneRelay::IsBeeingPlayedFor() const
{
    return std::any_of(_sources.begin(), _sources.end(),
                       [](const Source& each) { return bool(each.emitter); });
}

int TuneRelay::CountOf(Tune tune) const
{
    return int(std::count_if(_sources.begin(), _sources.end(),
                             [&](const Source& each) { return each.emitter && each.tune == tune; }));
}

void TuneRelay::StartTuneEffect(Tune tune, int level, TuneEmitter& source)
{
    auto isSource = [&](const Source& each) { return each.emitter == &source; };
    if (!Passes(source) || std::any_of(_sources.begin(), _sources.end(), isSource))
        return;
    std::erase_if(_sources, [](const Source& each) { return !each.emitter; });
    _sources.push_back({&source, tune});
    // Counted after adding, so 1 means that nobody else plays this tune: a second Lure emitter
    // gives 2 and no start event.
    bool isFirst = CountOf(tune) == 1;
    OnAddedSource(source);
    if (isFirst)
        OnStartTuneEffect(tune, level, source);
}

void TuneRelay::StopTuneEffect(Tune tune, TuneEmitter& source)
{
    // The filter isn't asked here: an emitter that it rejected was never listed, so its stop ends
    // at this return.
    if (!std::erase_if(_sources, [&](const Source& each) { return each.emitter == &source; }))
        return;
    bool wasLast = CountOf(tune) == 0;
    OnRemovedSource(source);
    if (wasLast)
        OnStopTuneEffect(tune);
}

void TuneRelay::TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source)
{
    if (Passes(source))
        OnTriggerTuneImpact(tune, level, source);
}
