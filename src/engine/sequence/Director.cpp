/*
 * Plays a clip and a set of tracks from one play head. Each update while playing moves the head by
 * game time, no further than the end, calls the signals passed on the way, then evaluates clip and
 * tracks, and stops once the end is reached. Tracks are gathered while the state is still Stopped,
 * so Play has to evaluate before it changes the state. Signals, tracks and listeners may call back
 * into the director, which is why the state is asked again after them.
 */
#include "engine/sequence/Director.h"

#include "engine/animation/AnimatedFields.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/sequence/SequenceTrack.h"

COMPONENT(Director)
    .field("clip", &Director::_clip)
    .field("playOnAwake", &Director::playOnAwake)
    .check(&Director::Check);

RECORD(SequenceClip)
    .field("start", &SequenceClip::start)
    .field("end", &SequenceClip::end)
    .field("easeIn", &SequenceClip::easeIn)
    .field("easeOut", &SequenceClip::easeOut);

// ---- Tracks ----

float SequenceClip::WeightAt(double time) const
{
    if (!Holds(time))
        return 0;
    float in = easeIn > 0 ? float(time - start) / easeIn : 1;
    float out = easeOut > 0 ? float(end - time) / easeOut : 1;
    // The lower ease counts where both apply. From 2 to 6 with easeIn 1 and easeOut 2, the weight
    // is 0.5 at 2.5, 1 at 3.5 and 0.25 at 5.5.
    return std::min({in, out, 1.f});
}

void SequenceTrack::Build(Director& director)
{
    _director = &director;
    OnBuilt();
}

bool SequenceTrack::isDirected() const
{
    return _director && _director->isPlaying();
}

// ---- The director ----

Director::Director() = default;
Director::~Director() = default;

void Director::Check(FieldReader& reader) const
{
    if (_clip)
        AnimatedFields::Check(object(), {_clip.get()}, reader);
}

float Director::duration() const
{
    float end = _clip ? _clip->duration : 0;
    for (const SequenceTrack* track : object().GetAllInChildren<SequenceTrack>())
        end = std::max(end, track->end());
    return end;
}

void Director::Build()
{
    if (!_fields)
        _fields = std::make_unique<AnimatedFields>(object());
    if (_clip)
        _fields->Add(*_clip);
    _tracks.clear();
    for (SequenceTrack* track : object().GetAllInChildren<SequenceTrack>())
        _tracks.push_back(track);
    for (size_t i = 0; i < _tracks.size(); ++i)
        _tracks[i]->Build(*this);
    // Fixed until the next build: a track that grows longer during play doesn't move the end.
    _end = duration();
}

void Director::OnStart()
{
    if (playOnAwake)
        Play();
}

void Director::Play()
{
    if (_state == State::Paused)
        return Resume();
    if (_state == State::Playing)
        return;
    // Has to stand before the change of state: Evaluate builds only while stopped.
    Evaluate(); // so that its first moment is seen at once
    _state = State::Playing;
    OnPlayed();
}

void Director::Pause()
{
    if (_state != State::Playing)
        return;
    _state = State::Paused;
    HaltTracks();
    OnPaused();
}

void Director::Resume()
{
    if (_state != State::Paused)
        return;
    // Halted clips aren't started here but by the Evaluate of the next update.
    _state = State::Playing;
    OnPlayed();
}

void Director::Stop()
{
    // The state changes first, so a track or listener that calls Stop again returns here instead
    // of halting twice.
    if (std::exchange(_state, State::Stopped) == State::Stopped)
        return;
    HaltTracks();
    _time = 0;
    OnStopped();
}

void Director::HaltTracks()
{
    // By index, because a track's own code may call Evaluate, which refills the list when stopped;
    // iterators would dangle.
    for (size_t i = 0; i < _tracks.size(); ++i)
        if (_tracks[i])
            _tracks[i]->Halt();
}

void Director::OnUpdate()
{
    if (!isPlaying())
        return;
    double from = _time;
    _time = std::min(from + Time::delta(), double(_end));
    CallSignals(from, _time);
    if (_state == State::Stopped)
        return; // by a signal
    Evaluate();
    // Asked again, as a signal or track may have paused it or set the time back.
    if (isPlaying() && _time >= _end)
        Stop();
}

/// Those at `from` and before `to`; at the very end also the last ones.
void Director::CallSignals(double from, double to)
{
    if (!_clip)
        return;
    for (const AnimationClip::TimedCall& signal : _clip->events) {
        if (_state == State::Stopped)
            return; // by the one before
        // The range is half open, so a signal at 1 is called once when one frame ends at 1 and the
        // next begins there. No frame follows the one that reaches the end, so that one takes the
        // rest; `from < to` keeps them from being called again.
        if (signal.time >= from && (signal.time < to || (to >= _end && from < to)))
            signal.CallOn(object());
    }
}

void Director::Evaluate()
{
    if (_state == State::Stopped)
        Build();
    double time = _time; // tracks may set another, for the next frame
    if (_clip) {
        _fields->Begin();
        _fields->Apply(*_clip, float(time), 1);
        _fields->Show(0);
    }
    for (size_t i = 0; i < _tracks.size(); ++i)
        if (_tracks[i])
            _tracks[i]->Evaluate(time);
}
