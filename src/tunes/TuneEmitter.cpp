/*
 * Carries a held tune to the reactors in the visible set. StartSong fits the collider to the
 * playing area, refreshes the set and starts everyone in it; StopSong tells them all to stop and
 * then trims the set. In between, OnVisible and OnNotVisible start and stop those who come and go,
 * and they read _isPlayingTune to know whether there is anything to tell.
 */
#include "tunes/TuneEmitter.h"

#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(TuneEmitter).with(TuneEmitter::describe).needs("collider", &TuneEmitter::_collider);

void TuneEmitter::OnStart()
{
    if (_musicParticles)
        _musicParticles->emits = false;
    if (_area)
        _area->SetVisible(false, true);
}

void TuneEmitter::StartSong(int level)
{
    _playingLevel = level;
    // Set before the targets are refreshed, because OnVisible starts a newcomer only while this is
    // true. Such a newcomer can hear of the start again in the loop below.
    _isPlayingTune = true;
    if (_musicParticles)
        _musicParticles->emits = true;
    if (_area) {
        _area->SetVisible(true, true);
        _collider->SetRadius(_area->MaxExtent(transform().position()));
    }
    UpdateVisibleTargets();
    AskWhoWaits();
    for (const Ref<ITuneReactor>& reactor : Reactors(_visibleSet))
        if (reactor && _isPlayingTune) // what one of them does can end the song
            reactor->StartTuneEffect(_tune, _playingLevel, *this);
}

void TuneEmitter::StopSong()
{
    // Cleared before the loop, so that a reactor which leaves during it isn't told of the stop a
    // second time by OnNotVisible.
    _isPlayingTune = false;
    for (const Ref<ITuneReactor>& reactor : Reactors(_visibleSet))
        if (reactor)
            reactor->StopTuneEffect(_tune, *this);
    // Some were kept though they had left the volume, or were switched off: the next song isn't theirs.
    std::erase_if(_visibleSet, [this, inside = tuneReactors()](const auto& each) {
        return !each || !IsVisible(*each) ||
               std::find(inside.begin(), inside.end(), each.get()) == inside.end();
    });
    if (_area)
        _area->SetVisible(false, true);
    if (_musicParticles)
        _musicParticles->emits = false;
}

bool TuneEmitter::HasLoudEndingReactors() const
{
    return std::any_of(_visibleSet.begin(), _visibleSet.end(),
                       [this](const auto& each) { return each && each->IsTriggeringLoudEnding(_tune); });
}

void TuneEmitter::OnVisible(ITuneReactor& reactor)
{
    if (IsHeardBy(reactor))
        return;
    _visibleSet.push_back(&reactor);
    if (!_isPlayingTune)
        return;
    _isWelcome |= reactor.WaitsFor(_tune);
    reactor.StartTuneEffect(_tune, _playingLevel, *this);
}

void TuneEmitter::OnNotVisible(ITuneReactor& reactor)
{
    // Stays in the set until StopSong, which tells it of the stop and then drops it.
    if (_isPlayingTune && reactor.keepOutsideTuneRange())
        return;
    if (std::erase(_visibleSet, &reactor) && _isPlayingTune)
        reactor.StopTuneEffect(_tune, *this);
}
