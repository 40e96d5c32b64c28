#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/event/Event.h"
#include "engine/object/Component.h"

#include <memory>

class AnimatedFields;
class SequenceTrack;

/// Plays a timeline that can be steered: the clip moves the fields of its object and those below it, the clip's timed
/// calls are its signals, and beside them run the tracks that stand on its object and below.
///
/// Setting the time is a jump: signals in between are not called, and clips learn of it in the next frame.
class Director : public Component {
public:
    Director();
    ~Director() override;

    /// From the present time, which is 0 unless set.
    void Play();
    void Pause();
    void Resume();
    /// Back to the start. It counts as stopped before anybody hears of it.
    void Stop();

    bool isPlaying() const { return _state == State::Playing; }

    double time() const { return _time; }
    void SetTime(double time) { _time = time; }
    /// Up to the end of its clip and of all tracks.
    float duration() const;
    /// Shows the present time at once. Unless it plays, no track's clip is started.
    void Evaluate();

    Event<> OnPlayed; // and resumed
    Event<> OnPaused;
    Event<> OnStopped; // also at its end

    bool playOnAwake = true;

    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

private:
    friend struct Description<Director>;

    enum class State { Stopped, Playing, Paused };

    void Check(FieldReader& reader) const;
    void Build();
    void CallSignals(double from, double to);
    void HaltTracks();

    Ref<AnimationClip> _clip;

    State _state = State::Stopped;
    double _time = 0;
    float _end = 0;
    std::unique_ptr<AnimatedFields> _fields;
    std::vector<Ref<SequenceTrack>> _tracks;
};
