/*
 * Reads animation clips and answers what a track says at a given time. OnLoaded drops tracks
 * without keys, sorts keys and events by time and settles the duration; KeyAt and NumbersAt depend
 * on that, as they search by time and expect at least one key. CallOn carries out an event on the
 * components of an object.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <algorithm>

template <>
struct Value::Kind<AnimationClip::Key> : Plain<AnimationClip::Key> {
    static constexpr const char* form = "[time, value]";
    static void Read(const Json& json, AnimationClip::Key& key, FieldReader& reader)
    {
        if (json.size() != 2 || !json.At(0).isNumber())
            return reader.Problem("needs keys of [time, value]");
        key.time = json.At(0).AsFloat();
        // The value is kept as it came for fields that switch at once, and as up to four numbers
        // for those that are mixed.
        key.value = json.At(1);
        if (key.value.isNumber())
            key.numbers[0] = key.value.AsFloat();
        for (size_t i = 0; i < std::min<size_t>(key.value.items().size(), 4); ++i)
            key.numbers[i] = key.value.At(i).AsFloat();
        if (key.value.items().size() == 3)
            key.numbers[3] = 1; // a colour's alpha
    }
    static Json Write(const AnimationClip::Key& key) { return Json::Array({key.time, key.value}); }
};

RECORD(AnimationClip::Track)
    .field("path", &AnimationClip::Track::path)
    .field("field", &AnimationClip::Track::field)
    .field("keys", &AnimationClip::Track::keys)
    .field("ease", &AnimationClip::Track::ease);

RECORD(AnimationClip::TimedCall)
    .field("time", &AnimationClip::TimedCall::time)
    .field("call", &AnimationClip::TimedCall::call)
    .field("with", &AnimationClip::TimedCall::with);

ASSET(AnimationClip)
    .field("duration", &AnimationClip::duration)
    .field("loop", &AnimationClip::loop)
    .field("tracks", &AnimationClip::tracks)
    .field("events", &AnimationClip::events);

void AnimationClip::OnLoaded()
{
    std::erase_if(tracks, [&](const Track& track) {
        if (track.keys.empty())
            Log::Content(address(), "track " + track.path + " " + track.field + " has no keys");
        return track.keys.empty();
    });

    auto byTime = [](const auto& a, const auto& b) { return a.time < b.time; };
    float end = 0;
    for (Track& track : tracks) {
        // Keys of the same time keep their order, so a jump can be written as two keys at one
        // moment; KeyAt then answers the second.
        std::stable_sort(track.keys.begin(), track.keys.end(), byTime);
        end = std::max(end, track.keys.back().time);
    }
    std::stable_sort(events.begin(), events.end(), byTime);
    if (!events.empty())
        end = std::max(end, events.back().time);
    // A duration in the data wins. Otherwise the last key or event decides: keys up to 1.5 and an
    // event at 2 give 2.
    if (duration <= 0)
        duration = end;
}

const AnimationClip::Key& AnimationClip::Track::KeyAt(float time) const
{
    auto behind = std::upper_bound(keys.begin(), keys.end(), time,
                                   [](float time, const Key& key) { return time < key.time; });
    // Before the first key the first one holds.
    return behind == keys.begin() ? keys.front() : behind[-1];
}

void AnimationClip::Track::NumbersAt(float time, float* numbers) const
{
    const Key& key = KeyAt(time);
    const Key& next = &key == &keys.back() ? key : *(&key + 1);
    // The last key is its own successor, so the share is 0 and its numbers stay. Between 10 at
    // second 1 and 20 at second 3, an even ease gives 15 at second 2.
    float share = next.time > key.time ? Eased(ease, (time - key.time) / (next.time - key.time)) : 0;
    for (int i = 0; i < 4; ++i)
        numbers[i] = key.numbers[i] + (next.numbers[i] - key.numbers[i]) * share;
}

void AnimationClip::TimedCall::CallOn(SceneObject& object) const
{
    std::string text = with.AsText();
    // A text that starts at "." is meant from this object: on "Stage/Hero", "./Hat" becomes
    // "Stage/Hero/Hat". Other arguments, even ".5", are passed on unchanged.
    bool isBelow = text == "." || text.starts_with("./") || text.starts_with(".:");
    Json argument = isBelow ? Json(object.path() + text.substr(1)) : with;
    const std::vector<Component*>& components = object.components();
    // Each component that offers the call gets it, not just the first.
    for (size_t i = 0; i < components.size(); ++i) // a call may add some
        if (const Call* offered = components[i]->type().FindCall(call))
            offered->call(static_cast<Object*>(components[i]), argument);
}
