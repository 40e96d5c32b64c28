/*
 * Runs a cloud of particles from birth to drawing. Each late update first moves and ages the
 * living, then emits new ones, measures the cloud and at last reports hits, since a listener may
 * end the system itself. Particles are kept in world space, or in the object's space when the
 * system is local or on a canvas, and gravity, wind and normals are turned to match. Drawing makes
 * one list of textured quads, which goes to the camera's view or, on a canvas, through
 * CanvasParticles.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/ComponentLists.h"
#include "engine/object/Describe.h"
#include "engine/particles/CanvasParticles.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/render/gpu/View.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

template <>
struct Value::Kind<FloatRange> : Value::Plain<FloatRange> {
    static constexpr const char* form = "number or [least, most]";
    static void Read(const Json& json, FloatRange& value, FieldReader& reader)
    {
        // Both ends are read and written as two floats starting at low, so high must stay right
        // behind it.
        if (json.isArray())
            return ReadNumbers(json, &value.low, 2, 2, reader);
        Kind<float>::Read(json, value.low, reader);
        value.high = value.low;
    }
    static Json Write(const FloatRange& value)
    {
        // A range with equal ends goes out as one number: {2, 2} becomes 2, which reads back as
        // {2, 2}.
        return value.low == value.high ? Json(value.low) : WriteNumbers(&value.low, 2);
    }
};

RECORD(ParticleBurst).field("time", &ParticleBurst::time).field("count", &ParticleBurst::count);

COMPONENT(ParticleSystem)
    .base<Renderer>()
    .order(2000) // when whoever carries it has moved
    .field("emits", &ParticleSystem::emits)
    .field("rateOverTime", &ParticleSystem::rateOverTime)
    .field("rateOverDistance", &ParticleSystem::rateOverDistance)
    .field("bursts", &ParticleSystem::bursts)
    .field("duration", &ParticleSystem::duration)
    .field("loops", &ParticleSystem::loops)
    .field("playsAtOnce", &ParticleSystem::playsAtOnce)
    .field("prewarm", &ParticleSystem::prewarm)
    .field("maximum", &ParticleSystem::maximum)
    .field("shape", &ParticleSystem::shape)
    .field("space", &ParticleSystem::space)
    .field("lifetime", &ParticleSystem::lifetime)
    .field("speed", &ParticleSystem::speed)
    .field("size", &ParticleSystem::size)
    .field("angle", &ParticleSystem::angle)
    .field("spin", &ParticleSystem::spin)
    .field("colors", &ParticleSystem::colors)
    .field("gravity", &ParticleSystem::gravity)
    .field("drag", &ParticleSystem::drag)
    .field("wind", &ParticleSystem::wind)
    .field("turbulence", &ParticleSystem::turbulence)
    .field("turbulenceSize", &ParticleSystem::turbulenceSize)
    .field("sizeOverLife", &ParticleSystem::sizeOverLife)
    .field("alphaOverLife", &ParticleSystem::alphaOverLife)
    .field("colorOverLife", &ParticleSystem::colorOverLife)
    .field("hitLayers", &ParticleSystem::hitLayers)
    .field("bounce", &ParticleSystem::bounce)
    .field("texture", &ParticleSystem::texture)
    .field("sheet", &ParticleSystem::sheet)
    .field("frames", &ParticleSystem::frames)
    .field("liesFlat", &ParticleSystem::liesFlat)
    .field("streak", &ParticleSystem::streak)
    .call("Play", &ParticleSystem::Play)
    .call("Stop", &ParticleSystem::Stop)
    .call("Clear", &ParticleSystem::Clear)
    .call("Emit", static_cast<void (ParticleSystem::*)(int)>(&ParticleSystem::Emit));

static constexpr Vector3 fall{0, -9.81f, 0};
static constexpr float leap = 10; // who moves so far in a frame was put there, and leaves no trail

float FloatRange::Pick() const
{
    return low == high ? low : Random::Range(low, high);
}

// ---- Play and stop ----

/// Calls it for the system and those below it.
template <class Call>
static void ForWhole(ParticleSystem& system, Call call)
{
    for (auto* each : system.object().GetAllInChildren<ParticleSystem>())
        call(*each);
}

// A system that still runs is only released from its pause and keeps its time. One that has
// stopped, or is over while its last particles live, begins anew without losing those particles.
// Disabled ones don't start.
void ParticleSystem::Play()
{
    ForWhole(*this, [](ParticleSystem& each) {
        bool goesOn = each._isPlaying && !each.isOver();
        each._isPaused = false;
        if (goesOn || !each.isActiveAndEnabled())
            return;
        each._isPlaying = true;
        each._time = each._owed = 0;
        each._isCold = each.prewarm;
    });
}

void ParticleSystem::Stop()
{
    ForWhole(*this, [](ParticleSystem& each) { each._isPlaying = false; });
}

void ParticleSystem::Clear()
{
    ForWhole(*this, [](ParticleSystem& each) { each._particles.clear(); });
}

void ParticleSystem::Pause()
{
    ForWhole(*this, [](ParticleSystem& each) { each._isPaused = true; });
}

void ParticleSystem::OnCreate()
{
    // Looked up only at creation. It forces local space, keeps Draw silent and makes Simulate
    // count on a CanvasParticles beside it, which is why one is added here.
    _isOnCanvas = GetInParents<Canvas>(true);
    if (_isOnCanvas && !Get<CanvasParticles>())
        object().Add<CanvasParticles>();
}

void ParticleSystem::OnEnable()
{
    Renderer::OnEnable();
    // Moves made while disabled must not count as way travelled, or rateOverDistance would leave a
    // trail across them.
    _lastPlace = transform().position();
    if (playsAtOnce && !_isPlaying) {
        _isPlaying = true;
        _isCold = prewarm;
    }
}

void ParticleSystem::OnDisable()
{
    Renderer::OnDisable();
    _isPlaying = _isPaused = false;
    _time = _owed = 0;
    _particles.clear();
}

// ---- Time ----

void ParticleSystem::OnLateUpdate()
{
    // Warming waits until the system really emits, and comes before the usual step so that the
    // first picture already shows a full cloud.
    if (_isCold && isEmitting())
        Warm();
    Simulate(_isPaused ? 0 : Time::delta());
}

void ParticleSystem::Warm()
{
    _isCold = false;
    constexpr float step = 0.1f;
    // With a duration of 5 and lifetimes up to 2 this plays about 5 seconds in steps of 0.1. No
    // way is passed, so nothing comes from distance, and colliders are not asked.
    for (float left = std::max(duration, lifetime.high); left > 0; left -= step) {
        Move(step);
        EmitItself(step, {});
    }
}

void ParticleSystem::Simulate(float seconds)
{
    Vector3 place = transform().position();
    // The last place is renewed even when no time passes, so an object moved during a pause leaves
    // no trail afterwards.
    Vector3 way = place - std::exchange(_lastPlace, place);
    if (seconds > 0) {
        // Must come before Move, because the rays look along the way that the particles are about
        // to go.
        if (hitLayers.bits)
            MeetColliders(seconds);
        // Moving comes before emitting, as Add already carries new particles forward by the time
        // since their birth; the other order would move them twice.
        Move(seconds);
        EmitItself(seconds, glm::length(way) < leap ? way : Vector3(0));
    }
    Measure();
    // The old count matters too: when the last particle goes, the canvas needs one more redraw to
    // lose its picture. After that, an empty system asks for none.
    int shown = std::exchange(_shown, count());
    if (_isOnCanvas && (shown || _shown))
        Get<CanvasParticles>()->Redraw();
    TellHits(); // may end anything, also this
}

/// Swings between -1 and 1 while `x` grows by 1.
static float Wave(float x)
{
    // Two parabolas stand in for a sine: 0.25 gives -1, 0.5 gives 0 and 0.75 gives 1, and whole
    // numbers give 0 again.
    x -= std::floor(x) + 0.5f;
    return x * (8 - 16 * std::abs(x));
}

void ParticleSystem::Move(float seconds)
{
    // The three small winds come back to their start together.
    _airTime = std::fmod(_airTime + seconds, 100.0f);
    // After 100 seconds the phases are 13, 11 and 17, all whole swings of Wave, so the time wraps
    // without a jump.
    Vector3 phase = Vector3(0.13f, 0.11f, 0.17f) * _airTime;
    float density = 1 / std::max(turbulenceSize, 0.01f);

    Vector3 pull = fall * (gravity * seconds), air = wind;
    if (isLocal()) {
        pull = transform().DirectionToLocal(pull);
        air = transform().DirectionToLocal(air);
    }
    // The exponent makes drag independent of the frame rate: with drag 1, one step of a second
    // keeps 0.37 of the speed, and two half steps keep 0.61 * 0.61, the same.
    float kept = std::exp(-drag * seconds);
    for (Particle& each : _particles) {
        each.velocity = (each.velocity + pull) * kept;
        // Wind and turbulence shift the place but never enter the stored velocity, so drag doesn't
        // wear them down and they don't add up over time.
        Vector3 way = each.velocity + air;
        if (turbulence != 0) {
            Vector3 at = each.position * density;
            // Each axis is driven only by the other two coordinates, so the small winds swirl the
            // particles without pressing them together.
            way +=
                turbulence * Vector3(Wave(at.y + 0.6f * at.z + phase.x), Wave(at.z + 0.6f * at.x + phase.y),
                                     Wave(at.x + 0.6f * at.y + phase.z));
        }
        each.position += way * seconds;
        each.angle += each.spin * seconds;
        each.age += each.ageing * seconds;
    }
    // Erasing this way keeps the order of those that remain.
    std::erase_if(_particles, [](const Particle& each) { return each.age >= 1; });
}

void ParticleSystem::MeetColliders(float seconds)
{
    for (Particle& each : _particles) {
        Vector3 from = each.position, velocity = each.velocity;
        if (isLocal()) {
            from = transform().ToWorld(from);
            velocity = Math::TransformDirection(transform().matrix(), velocity);
        }
        // The ray follows velocity and wind alone; turbulence and this step's gravity are left
        // out.
        velocity += wind;
        float speed = glm::length(velocity);
        if (speed == 0)
            continue;
        // It reaches just as far as the particle gets in this step: 0.1 for a speed of 5 and 0.02
        // seconds.
        auto hit = Physics::RayCast({from, velocity / speed}, speed * seconds, hitLayers);
        if (!hit)
            continue;
        SceneObject* object = &hit->collider->object();
        // An object is noted once a step, however many particles strike it. Telling waits for
        // TellHits, because a listener could clear the particles during this loop.
        if (std::find(_hits.begin(), _hits.end(), object) == _hits.end())
            _hits.push_back(object);
        Vector3 normal = isLocal() ? transform().DirectionToLocal(hit->normal) : hit->normal;
        // Only the particle's own velocity is turned back, not the wind. Falling at 4 onto level
        // ground with a bounce of 0.5, it rises at 2.
        each.velocity = glm::reflect(each.velocity, normal) * bounce;
        // The Move that follows in the same step removes it.
        if (bounce <= 0)
            each.age = 1;
    }
}

void ParticleSystem::TellHits()
{
    auto tell = [](SceneObject& object, SceneObject& other) {
        // Goes through a copy, as a listener may add or remove components; the references show
        // which ones have ended meanwhile.
        for (const Ref<Component>& each :
             std::vector<Ref<Component>>(object.components().begin(), object.components().end()))
            if (each && each->isActiveAndEnabled())
                ComponentLists::Guard(*each, "OnParticleHit", [&] { each->OnParticleHit(other); });
    };
    Ref<SceneObject> own = &object();
    // The hits are taken out of the system first, so the loop touches no member even if a listener
    // ends it. Both sides are checked again before the second call, since the first may have ended
    // either.
    for (const Ref<SceneObject>& hit : std::exchange(_hits, {})) {
        if (own && hit)
            tell(*own, *hit);
        if (own && hit)
            tell(*hit, *own);
    }
}

// ---- Emission ----

void ParticleSystem::EmitItself(float seconds, Vector3 way)
{
    if (!_isPlaying)
        return;
    float left = seconds, length = std::max(duration, 0.01f);
    // A step is cut where the duration ends. At 4.9 of 5, a looping step of 0.3 first plays 0.1,
    // starts again at 0 and then plays 0.2. The least length of 0.01 keeps each round moving on.
    while (left > 0 && !isOver()) {
        float rest = length - _time;
        float part = std::min(left, rest);
        if (emits) {
            // The start of a part counts and its end doesn't, so a burst on the seam of two steps
            // comes once. In the step above, one at 4.95 is born 0.25 seconds old.
            for (const ParticleBurst& burst : bursts)
                if (burst.time >= _time && burst.time < _time + part)
                    for (int i = 0; i < burst.count; ++i)
                        Add({}, left - (burst.time - _time), {});
            _owed += rateOverTime * part;
        }
        _time = left < rest ? _time + part : loops ? 0 : length;
        left -= part;
    }
    // A finished system counts as playing until its last particle is gone.
    if (isOver() && _particles.empty())
        _isPlaying = false;
    if (!emits)
        return;

    _owed += rateOverDistance * glm::length(way);
    // Only whole particles come and the rest is carried over: a rate of 10 at 0.016 seconds a
    // frame owes 0.16 each time, so the seventh frame brings one and keeps 0.12.
    int due = int(_owed);
    _owed -= float(due);
    // What doesn't fit under the maximum is dropped, not owed. If there is no room, the loop below
    // doesn't run.
    due = std::min(due, maximum - count());
    for (int i = 0; i < due; ++i) { // spread over the time and the way since the last frame
        // Four due particles are 0.875, 0.625, 0.375 and 0.125 of the step old, so the oldest is
        // added first.
        float ago = (float(due - i) - 0.5f) / float(due);
        Add({}, ago * seconds, way * -ago);
    }
}

void ParticleSystem::Emit(int count, const ParticleBirth& birth)
{
    for (int i = 0; i < count; ++i)
        Add(birth, 0, {});
}

// The particle is born `since` seconds ago: it has already flown and aged that long. `shift` leads
// back to where the object was then and counts only in world space.
void ParticleSystem::Add(const ParticleBirth& birth, float since, Vector3 shift)
{
    if (count() >= maximum)
        return;
    ParticleShape::Start start = shape.Pick();
    Vector3 place(0);
    float scale = 1;
    if (!isLocal()) {
        place = transform().position();
        // World particles take on the object's scale, measured along its up axis, at birth. Local
        // ones get it in Fill instead. A velocity or size given by hand stays as it is.
        scale = glm::length(Vector3(transform().matrix()[1]));
        start.place = transform().ToWorld(start.place) - place;
        start.direction = transform().DirectionToWorld(start.direction);
        place += shift;
    }
    if (birth.position) {
        // A given place replaces the object's and the shift as well. Even when the shape's offset
        // is dropped, its direction still serves if no velocity is given.
        place = *birth.position;
        if (!birth.shapeAtPosition)
            start.place = {};
    }

    Particle& made = _particles.emplace_back();
    made.velocity = birth.velocity ? *birth.velocity : start.direction * (speed.Pick() * scale);
    made.position = place + start.place + made.velocity * since;
    // Age is a share of life, so a lifetime of 2 ages by 0.5 a second. The lower limit avoids
    // dividing by 0.
    made.ageing = 1 / std::max(birth.lifetime ? *birth.lifetime : lifetime.Pick(), 0.01f);
    made.age = made.ageing * since;
    made.size = birth.size ? *birth.size : size.Pick() * scale;
    made.angle = glm::radians(angle.Pick());
    made.spin = glm::radians(spin.Pick());
    made.frame = frames == Frames::Chance ? std::floor(Random::Value() * sheet.x * sheet.y) : 0;
    made.color = birth.color ? *birth.color : colors.empty() ? Color() : Random::Pick(colors);
}

// ---- Looks ----

/// Life is from 0 to 1.
static float At(const Curve& curve, float life)
{
    return curve.empty() ? 1 : curve.At(life);
}

static Color At(const std::vector<Color>& colors, float life)
{
    if (colors.empty())
        return {};
    float place = life * float(colors.size() - 1);
    // With three colors, a life of 0.25 lies halfway between the first two. The limits keep both
    // places within the list at the end of life.
    size_t before = std::min(size_t(place), colors.size() - 1),
           after = std::min(before + 1, colors.size() - 1);
    return Math::Lerp(colors[before], colors[after], place - float(before));
}

void ParticleSystem::Measure()
{
    // An empty cloud still has a place: the object's own.
    Vector3 low = isLocal() ? Vector3(0) : transform().position(), high = low;
    float largest = 0;
    if (!_particles.empty())
        low = high = _particles[0].position;
    for (const Particle& each : _particles) {
        low = glm::min(low, each.position);
        high = glm::max(high, each.position);
        largest = std::max(largest, each.size);
        if (streak > 0)
            largest = std::max(largest, glm::length(each.velocity + wind) * streak);
    }
    float growth = sizeOverLife.empty() ? 1 : 0;
    for (const Curve::Key& key : sizeOverLife.keys())
        growth = std::max(growth, key.value);
    // A square turned on its corner reaches 0.707 of its side from the middle, so 0.75 of the
    // largest size covers it at any angle.
    _box = {(low + high) / 2.0f, (high - low) / 2.0f + largest * growth * 0.75f};
    if (isLocal())
        ResetBounds();
    else
        SetBounds(_box);
}

void ParticleSystem::Draw(View& view)
{
    if (_isOnCanvas || _particles.empty())
        return;
    // The list stands in the cloud's middle, which decides what it is in front of.
    Vector3 middle = bounds().center;
    _listPlace = Math::Pose(middle, Math::identity);
    // Vertices are kept relative to the middle, and _listPlace brings them back. A local system
    // goes through the object's matrix first, then through this shift.
    Matrix4 toList = Math::Pose(-middle, Math::identity);
    if (isLocal())
        toList = toList * transform().matrix();
    const Transform& eye = view.camera->transform();
    _list.Clear();
    Fill(_list, toList, liesFlat ? Math::right : eye.right(), liesFlat ? Math::forward : eye.up());
    view.Add(_list, *this, _listPlace);
}

void ParticleSystem::Fill(DrawList& list, const Matrix4& toList, Vector3 right, Vector3 up) const
{
    if (_particles.empty())
        return;
    // In the view this is 1 for world particles, which were scaled at birth, and the object's
    // scale for local ones.
    float scale = glm::length(Vector3(toList[1]));
    int columns = std::max(int(sheet.x), 1), rows = std::max(int(sheet.y), 1), last = columns * rows - 1;
    Vector2 cell(1 / float(columns), 1 / float(rows));

    Vector3 air = isLocal() ? transform().DirectionToLocal(wind) : wind;
    list.vertices.reserve(_particles.size() * 4);
    list.indices.reserve(_particles.size() * 6);
    for (const Particle& each : _particles) {
        Color color = each.color * At(colorOverLife, each.age);
        color.a *= At(alphaOverLife, each.age);
        float half = each.size * At(sizeOverLife, each.age) * scale / 2;
        Vector3 middle = Math::Transform(toList, each.position);
        float c = std::cos(each.angle) * half, s = std::sin(each.angle) * half;
        // These are half the sides of the picture, turned by its angle.
        Vector3 x = right * c - up * s, y = right * s + up * c;
        if (streak > 0) {
            // A streak is as long as the way flown in that time: a speed of 10 and a streak of 0.1
            // give a length of 1, half to each side. Its width stays square to it in the picture's
            // plane, and the angle has no say.
            y = Math::TransformDirection(toList, each.velocity + air) * (streak / 2);
            x = Math::Normalize(glm::cross(y, glm::cross(right, up))) * half;
        }

        int frame = frames == Frames::Chance ? int(each.frame) : int(each.age * float(last + 1));
        // Add can make a particle older than 1 at birth, which would point past the last picture.
        frame = std::min(frame, last);
        // On a sheet of 4 by 2, frame 5 is the second column of the lower row, so its corner is
        // (0.25, 0).
        Vector2 corner =
            cell * Vector2(frame % columns, rows - 1 - frame / columns); // the first is at the top

        uint32_t first = uint32_t(list.vertices.size());
        list.vertices.push_back({middle - x - y, corner, color});
        list.vertices.push_back({middle - x + y, corner + Vector2(0, cell.y), color});
        list.vertices.push_back({middle + x + y, corner + cell, color});
        list.vertices.push_back({middle + x - y, corner + Vector2(cell.x, 0), color});
        // Two triangles share the corners 0 and 2, so four vertices serve six indices.
        for (uint32_t index : {0, 1, 2, 0, 2, 3})
            list.indices.push_back(first + index);
    }
    // The one part begins at index 0 and spans the whole list, so callers must clear the list
    // before filling it.
    list.parts.push_back({texture, nullptr, 0, uint32_t(list.indices.size()), false, {}});
}
