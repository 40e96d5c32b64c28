#pragma once

#include "engine/math/Curve.h"
#include "engine/object/Layers.h"
#include "engine/particles/ParticleShape.h"
#include "engine/render/Renderer.h"

/// A number that each particle draws for itself. Authored as 2, or from one to the other as [1, 3].
struct FloatRange {
    float low = 0, high = 0;

    float Pick() const;
};

/// Many particles at once, at a moment of the system's duration.
struct ParticleBurst {
    float time = 0;
    int count = 10;
};

/// What particles that are emitted by hand have of their own; all that isn't set they get from their system.
struct ParticleBirth {
    std::optional<Vector3> position; // in the system's space
    bool shapeAtPosition = false;    // the system's shape lies around that place
    std::optional<Vector3> velocity;
    std::optional<float> lifetime;
    std::optional<float> size;
    std::optional<Color> color;
};

/// Smoke, sparks, leaves: small pictures that come into being, drift and go. All of a system's are drawn in one go.
/// It also works on a canvas, where it needs an object of its own and counts in the canvas's units.
class ParticleSystem : public Renderer {
public:
    enum class Space {
        World, // particles stay behind when the object moves
        Local, // they go with it
    };
    enum class Frames {
        Chance,   // each particle keeps one
        OverLife, // from the first at birth to the last
    };

    // ---- When they come ----

    bool emits = true; // of itself; `Emit` does in any case
    float rateOverTime = 10;
    float rateOverDistance = 0; // for each metre that the object moves
    std::vector<ParticleBurst> bursts;
    float duration = 5; // then it begins anew, or ends
    bool loops = true;
    bool playsAtOnce = true; // whenever it is enabled
    bool prewarm = false;    // begins as if it had played for a while
    int maximum = 1000;      // living at the same time

    // ---- How each one begins ----

    ParticleShape shape;
    Space space = Space::World;
    FloatRange lifetime{2, 2};
    FloatRange speed{1, 1};
    FloatRange size{0.3f, 0.3f};
    FloatRange angle;          // of the picture, in degrees
    FloatRange spin;           // degrees a second
    std::vector<Color> colors; // one by chance

    // ---- What becomes of it ----

    float gravity = 0;        // 1 falls as a stone does
    float drag = 0;           // 1 loses two thirds of its speed in a second
    Vector3 wind{0};          // carries it along
    float turbulence = 0;     // speed of small winds that change with place and time
    float turbulenceSize = 2; // how far apart they are
    Curve sizeOverLife;       // shares; life is from 0 to 1
    Curve alphaOverLife;
    std::vector<Color> colorOverLife; // evenly spread

    /// What it bounces off. Both objects hear of it by `OnParticleHit`.
    LayerMask hitLayers{0};
    float bounce = 0; // the share of its speed that it keeps; it ends there with 0

    // ---- How it looks ----

    Ref<Texture> texture;
    Vector2 sheet{1, 1}; // columns and rows of pictures on the texture
    Frames frames = Frames::Chance;
    bool liesFlat = false; // as ripples do; else it faces the camera
    float streak = 0;      // drawn along its way, as drops are: for so many seconds of it

    // ---- What the game does with it; the first four reach the systems below it, too ----

    void Play();
    /// Nothing more comes; the living live on.
    void Stop();
    void Clear();
    /// Holds everything still until `Play`; only `Simulate` moves it.
    void Pause();

    /// Until it is stopped, or the last particle of one that doesn't loop has gone.
    bool isPlaying() const { return _isPlaying; }
    /// Particles come of themselves at present.
    bool isEmitting() const { return _isPlaying && emits && !isOver(); }
    int count() const { return int(_particles.size()); }

    /// At once, whether it plays or not.
    void Emit(int count) { Emit(count, {}); }
    void Emit(int count, const ParticleBirth& birth);

    /// Plays so many seconds in one step.
    void Simulate(float seconds);

    void Draw(View& view) override;
    /// The triangles, `right` and `up` being the sides of each picture.
    void Fill(DrawList& list, const Matrix4& toList, Vector3 right, Vector3 up) const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

protected:
    Bounds LocalBounds() const override { return _box; }

private:
    struct Particle {
        Vector3 position;
        float age; // 0 to 1
        Vector3 velocity;
        float ageing; // a second
        float size;
        float angle; // in radians, as the spin
        float spin;
        float frame;
        Color color;
    };

    bool isOver() const { return !loops && _time >= duration; }
    bool isLocal() const { return space == Space::Local || _isOnCanvas; }
    void Warm();
    void Move(float seconds);
    void MeetColliders(float seconds);
    void EmitItself(float seconds, Vector3 way);
    void Add(const ParticleBirth& birth, float since, Vector3 shift);
    void Measure();
    void TellHits();

    std::vector<Particle> _particles; // the oldest first
    bool _isPlaying = false;
    bool _isPaused = false;
    bool _isCold = false; // has yet to be warmed
    bool _isOnCanvas = false;
    int _shown = 0;     // were there when last drawn
    float _time = 0;    // of the duration
    float _airTime = 0; // of the small winds
    float _owed = 0;    // the part of a particle that is yet to come
    Vector3 _lastPlace{0};
    std::vector<Ref<SceneObject>> _hits;
    Bounds _box;

    DrawList _list;
    Matrix4 _listPlace{1};
};

ENUM_NAMES(ParticleSystem::Space, {ParticleSystem::Space::World, "World"},
           {ParticleSystem::Space::Local, "Local"})
ENUM_NAMES(ParticleSystem::Frames, {ParticleSystem::Frames::Chance, "Chance"},
           {ParticleSystem::Frames::OverLife, "OverLife"})
