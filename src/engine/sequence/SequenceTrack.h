#pragma once

#include "engine/object/Component.h"

#include <algorithm>
#include <utility>
#include <vector>

class Director;

/// What a track does from one time to another, in seconds of its director's time. Records of clips derive from it.
struct SequenceClip {
    float start = 0, end = 0;
    float easeIn = 0, easeOut = 0; // in which the weight grows to 1, and falls again

    // Of this run:
    bool isPlaying = false;
    float weight = 0;

    bool Holds(double time) const { return time >= start && time < end; }
    float WeightAt(double time) const;
};

/// A line of a director's timeline: a component of its object, or of an active one below.
class SequenceTrack : public Component {
public:
    Director* director() const { return _director; }

    // The director's calls:
    virtual float end() const = 0;
    void Build(Director& director);
    virtual void Evaluate(double time) = 0;
    virtual void Halt() = 0;

protected:
    /// Once for each run, before anything else in it.
    virtual void OnBuilt() {}
    /// Whether the director plays.
    bool isDirected() const;

private:
    Ref<Director> _director;
};

/// A track of clips of one kind. Describe its `clips` as a field.
///
/// A clip is started when the play head reaches it and stopped when that leaves it, also when the director pauses or
/// stops; going on, it is started again.
template <class Clip>
class ClipTrack : public SequenceTrack {
public:
    std::vector<Clip> clips;

    float end() const final
    {
        float end = 0;
        for (const Clip& clip : clips)
            end = std::max(end, clip.end);
        return end;
    }
    void Evaluate(double time) final;
    void Halt() final;

protected:
    virtual void OnClipStarted(Clip&) {}
    virtual void OnClipEvaluated(Clip&) {}
    virtual void OnClipStopped(Clip&) {}
    /// After the clips, with the weight of each; also while nothing plays, when the director shows another time.
    virtual void Mix(double /*time*/) {}
};

template <class Clip>
void ClipTrack<Clip>::Evaluate(double time)
{
    for (Clip& clip : clips) {
        clip.weight = clip.WeightAt(time);
        bool isInside = clip.Holds(time) && isDirected(); // a clip before it may have paused it
        if (isInside && !std::exchange(clip.isPlaying, true))
            OnClipStarted(clip);
        if (!isInside && std::exchange(clip.isPlaying, false))
            OnClipStopped(clip);
        if (clip.isPlaying)
            OnClipEvaluated(clip);
    }
    Mix(time);
}

template <class Clip>
void ClipTrack<Clip>::Halt()
{
    for (Clip& clip : clips)
        if (std::exchange(clip.isPlaying, false))
            OnClipStopped(clip);
}
