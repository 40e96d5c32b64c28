/*
 * Works out what each animated field below a root should hold in a frame, and writes it once
 * however many clips move it. Add turns the tracks of a clip into places, which clips share when
 * path and name agree, and remembers what each field held as its rest. In a frame Begin sets the
 * wanted values back to rest, Apply mixes in one clip after another, and Show writes the outcome.
 * Blend has to come before Begin, while isMoved still tells of the last frame.
 */
#include "engine/animation/AnimatedFields.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <algorithm>
#include <set>

/// What every object has: the name, how many numbers, how it is read and set.
struct OwnField {
    const char* name;
    int numbers;
    Vector3 (*get)(SceneObject&);
    void (*set)(SceneObject&, const float*);
};

static Vector3 In(const float* numbers)
{
    return {numbers[0], numbers[1], numbers[2]};
}

static constexpr OwnField ownFields[] = {
    {"position", 3, [](SceneObject& o) { return o.transform().localPosition(); },
     [](SceneObject& o, const float* to) { o.transform().SetLocalPosition(In(to)); }},
    {"rotation", 3, [](SceneObject& o) { return o.transform().localEuler(); },
     [](SceneObject& o, const float* to) { o.transform().SetLocalEuler(In(to)); }},
    {"scale", 3, [](SceneObject& o) { return o.transform().localScale(); },
     [](SceneObject& o, const float* to) { o.transform().SetLocalScale(In(to)); }},
};

bool AnimatedFields::Resolve(Place& place)
{
    // An empty path means the root itself.
    SceneObject* object = place.path.empty() ? &_root : _root.Find(place.path);
    if (!object)
        return false;
    for (const OwnField& own : ownFields) {
        if (place.name != own.name)
            continue;
        place.object = object;
        place.set = own.set;
        place.numbers = own.numbers;
        place.isAngle = place.name == "rotation";
        Vector3 rest = own.get(*object);
        std::copy_n(&rest.x, 3, place.rest);
        return true;
    }
    if (place.name == "active") {
        place.object = object;
        // `numbers` stays 0 here, which marks a value that switches at once and is never mixed.
        place.restValue = object->activeSelf();
        return true;
    }

    // Anything else is a type and a field, parted at the first dot: "Image.color" looks for the
    // field "color" of the type "Image". Without a dot no field is found, and the place fails.
    size_t dot = place.name.find('.');
    const Type* type = Type::Named(place.name.substr(0, dot));
    place.field = type && dot != std::string::npos ? type->FindField(place.name.substr(dot + 1)) : nullptr;
    // The first component of that type gets the track; others of the same type on the object are
    // left alone.
    for (Component* each : object->components())
        if (place.field && each->type().Is(*type)) {
            place.object = each;
            place.numbers = place.field->numbers;
            place.restValue = place.field->write(static_cast<Object*>(each));
            if (place.numbers == 1)
                place.rest[0] = place.restValue.AsFloat();
            for (int i = 0; place.numbers > 1 && i < place.numbers; ++i)
                place.rest[i] = place.restValue.At(i).AsFloat();
            return true;
        }
    return false;
}

void AnimatedFields::Check(SceneObject& root, const std::vector<const AnimationClip*>& clips,
                           FieldReader& reader)
{
    // Serves only to look places up; none is added to it, and no field is set.
    AnimatedFields fields(root);
    std::set<std::string> told;
    for (const AnimationClip* clip : clips) {
        for (const AnimationClip::Track& track : clip->tracks) {
            Place place;
            place.path = track.path;
            place.name = track.field;
            if (!fields.Resolve(place) && told.insert(track.path).second)
                reader.Problem(clip->address() + " moves \"" + track.path + "\" " + track.field +
                               ", which is not there");
        }
        for (const AnimationClip::TimedCall& event : clip->events) {
            const Call* call = nullptr;
            for (size_t i = 0; !call && i < root.components().size(); ++i)
                call = root.components()[i]->type().FindCall(event.call);
            if (call && call->check && !event.with.isAbsent())
                call->check(event.with, reader);
            else if (!call && told.insert(event.call).second)
                reader.Problem(clip->address() + " calls \"" + event.call + "\", which nothing here offers");
        }
    }
}

void AnimatedFields::Add(const AnimationClip& clip)
{
    // Clips are told apart by their address, so adding one again does nothing.
    auto known = [&](const auto& each) { return each.first == &clip; };
    if (std::any_of(_clips.begin(), _clips.end(), known))
        return;

    // Runs parallel to the clip's tracks, as Apply pairs them by index. A track that isn't found
    // therefore still takes up a slot, with -1. Indices stay good when _places grows, where
    // pointers would not.
    std::vector<int> places;
    for (const AnimationClip::Track& track : clip.tracks) {
        auto isIts = [&](const Place& each) { return each.path == track.path && each.name == track.field; };
        auto found = std::find_if(_places.begin(), _places.end(), isIts);
        if (found == _places.end()) {
            Place place;
            place.path = track.path;
            place.name = track.field;
            if (Resolve(place))
                found = _places.insert(_places.end(), place);
            else
                Log::Content(clip.address(),
                             _root.path() + " has no \"" + track.path + "\" with a field " + track.field);
        }
        places.push_back(found == _places.end() ? -1 : int(found - _places.begin()));
    }
    _clips.emplace_back(&clip, std::move(places));
}

const std::vector<int>& AnimatedFields::PlacesOf(const AnimationClip& clip) const
{
    // The clip must have gone through Add before; there is no answer for an unknown one.
    return std::find_if(_clips.begin(), _clips.end(), [&](const auto& each) { return each.first == &clip; })
        ->second;
}

void AnimatedFields::Blend(const AnimationClip& clip, float seconds)
{
    for (int index : PlacesOf(clip)) {
        if (index < 0)
            continue;
        Place& place = _places[index];
        // A field that was moved in the last frame starts from what it showed, another from its
        // rest. With 0 seconds no blend takes place and the new value is there at once.
        std::copy_n(place.isMoved ? place.shown : place.rest, 4, place.from);
        place.blended = 0;
        place.blendTime = seconds;
    }
}

void AnimatedFields::Begin()
{
    for (Place& each : _places) {
        // Remembered so that Show can write a field once more after its last clip has let go of
        // it.
        each.wasMoved = each.isMoved;
        each.isMoved = false;
        std::copy_n(each.rest, 4, each.wanted);
        if (each.numbers == 0)
            each.wantedValue = each.restValue;
    }
}

void AnimatedFields::Apply(const AnimationClip& clip, float time, float weight)
{
    const std::vector<int>& places = PlacesOf(clip);
    for (size_t i = 0; i < places.size(); ++i) {
        if (places[i] < 0 || weight <= 0)
            continue;
        Place& place = _places[places[i]];
        place.isMoved = true;
        if (place.numbers == 0) {
            // Such a value can't be mixed, so any weight above 0 sets it and the last clip applied
            // wins.
            place.wantedValue = clip.tracks[i].KeyAt(time).value;
            continue;
        }
        float numbers[4];
        clip.tracks[i].NumbersAt(time, numbers);
        // Moves the wanted number towards the clip's by its weight. From a rest of 0, a clip that
        // says 10 at weight 1 gives 10, and a next one that says 20 at weight 0.25 gives 12.5.
        for (int n = 0; n < place.numbers; ++n)
            place.wanted[n] += (numbers[n] - place.wanted[n]) * weight;
    }
}

void AnimatedFields::Show(float delta)
{
    for (Place& each : _places) {
        bool isBlending = each.isBlending();
        // A field that no clip moves gets its rest value in one last write, then is left for other
        // code to change.
        if (!each.isMoved && !each.wasMoved && !isBlending)
            continue;
        each.blended += delta;
        // A blend back to rest counts as movement too, so that a new Blend in the midst of it
        // starts from the shown value.
        each.isMoved |= isBlending;
        Set(each);
    }
}

void AnimatedFields::Set(Place& place)
{
    Object* object = place.object;
    // The object can have gone since Resolve found it.
    if (!object)
        return;
    if (place.numbers > 0) {
        float share = place.isBlending() ? place.blended / place.blendTime : 1;
        for (int i = 0; i < place.numbers; ++i) {
            float from = place.from[i], to = place.wanted[i];
            // Angles take the short way round: halfway from 350 to 10 is 360, not 180. Other
            // numbers go straight, so halfway from 4 to 10 is 7.
            if (share < 1)
                to = from + (place.isAngle ? Math::DeltaAngle(from, to) : to - from) * share;
            place.shown[i] = to;
        }
        if (place.set)
            place.set(static_cast<SceneObject&>(*object), place.shown);
        else
            place.field->setNumbers(object, place.shown);
        return;
    }
    // Compared with what was written last, so that an unchanged value isn't read into its field,
    // or an object switched, in each frame.
    if (place.wantedValue == place.shownValue)
        return;
    place.shownValue = place.wantedValue;
    if (place.field)
        place.field->read(object, place.wantedValue, Value::LoggingReader());
    else
        static_cast<SceneObject*>(object)->SetActive(place.wantedValue.AsBool());
}
