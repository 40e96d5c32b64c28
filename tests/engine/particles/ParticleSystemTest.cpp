/*
 * Plays particle systems for a set time and checks how many particles there are, where they stand
 * and who is told of their hits. Systems are authored as JSON, so the reading of their fields is
 * tested along the way. Positions are not asked from the system but worked out from the vertices
 * it writes to a DrawList. Time passes only through Play, PlayFrame and Frames, while Emit and
 * Clear change the count at once.
 */
#include "engine/particles/ParticleSystem.h"

#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/canvas/Graphic.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class ParticleSystemTest : public World {
protected:
    /// With long-lived particles that stand where they begin.
    static ParticleSystem& Authored(const std::string& fields)
    {
        // The given fields come after the defaults. Some tests name "lifetime" or "speed" a second
        // time and count on the later one winning.
        std::string text = R"({"name": "Smoke", "components": {"ParticleSystem":
                              {"lifetime": 100, "speed": 0, )" +
                           fields + "}}}";
        return *Make(text.c_str()).Get<ParticleSystem>();
    }

    static std::vector<Vector3> Places(const ParticleSystem& system)
    {
        DrawList list;
        system.Fill(list, Matrix4(1), Math::right, Math::up);
        std::vector<Vector3> places;
        // Each particle is a quad of four vertices. Corners 0 and 2 lie opposite each other, so
        // their middle is the particle's centre.
        for (size_t i = 0; i < list.vertices.size(); i += 4)
            places.push_back((list.vertices[i].position + list.vertices[i + 2].position) / 2.0f);
        return places;
    }
};

TEST_F(ParticleSystemTest, EmitsAsAuthoredAtEveryFrameRate)
{
    // The plain rate gives 10 * 2 = 20, the distance 5 * 6 = 30. With a duration of 0.8, rounds
    // begin at 0, 0.8 and 1.6: three bursts of 4, and two of 3 at 0.5 and 1.3, as the next would
    // come at 2.1. That makes 18. The prewarmed system holds its steady number, 10 a second * 3
    // seconds of life = 30.
    static const struct {
        const char* fields;
        int count; // after 2 seconds, in which it moves 6 metres
    } cases[] = {
        {R"("rateOverTime": 10)", 20},
        {R"("rateOverTime": 0, "rateOverDistance": 5)", 30},
        {R"("rateOverTime": 0, "duration": 0.8, "bursts": [{"time": 0, "count": 4}, {"time": 0.5, "count": 3}])",
         18},
        {R"("rateOverTime": 10, "duration": 0.5, "loops": false)", 5},
        {R"("rateOverTime": 10, "duration": 3, "prewarm": true, "lifetime": 3)", 30},
        {R"("rateOverTime": 100, "maximum": 7)", 7},
        {R"("rateOverTime": 10, "emits": false)", 0},
        {R"("rateOverTime": 10, "playsAtOnce": false)", 0},
    };
    for (int rate : {10, 30, 144})
        for (const auto& each : cases) {
            ParticleSystem& system = Authored(each.fields);
            for (int frame = 1; frame <= rate * 2; ++frame) {
                // Moves 3 metres a second whatever the rate, and is set before the frame so that
                // the frame sees the new place.
                system.transform().SetPosition({float(frame) * 3 / float(rate), 0, 0});
                PlayFrame(1 / float(rate));
            }
            // One particle more or less is allowed, since an emission may fall right on the edge
            // of the last frame.
            EXPECT_NEAR(system.count(), each.count, 1) << each.fields << " at " << rate;
            DestroyNow(&system.object());
        }
}

TEST_F(ParticleSystemTest, TimeThatStandsHoldsEverythingButWhatIsEmittedByHand)
{
    ParticleSystem& system = Authored(R"("speed": 1, "rateOverTime": 50)");
    Play(1);
    std::vector<Vector3> before = Places(system);
    Time::SetScale(0);
    Play(1);
    // Compared exactly: with the scale at 0, nothing may move, appear or die.
    EXPECT_EQ(Places(system), before);
    system.Emit(3);
    EXPECT_EQ(system.count(), int(before.size()) + 3);
}

TEST_F(ParticleSystemTest, DropsAreStreaksAlongTheirWay)
{
    ParticleSystem& rain = Authored(R"("rateOverTime": 0, "size": 0.1, "streak": 0.2, "wind": [3, 0, 0])");
    rain.Emit(1, {.velocity = Vector3(0, -4, 0)});
    DrawList list;
    rain.Fill(list, Matrix4(1), Math::right, Math::up);
    // Wind and velocity add up to (3, -4, 0), a speed of 5. Times the streak of 0.2 that is 1
    // metre, along (0.6, -0.8, 0). The edge from vertex 0 to 1 runs along the way, the one from 0
    // to 3 is the width, which stays at the size of 0.1.
    Vector3 along = list.vertices[1].position - list.vertices[0].position;
    EXPECT_NEAR(glm::distance(along, {0.6f, -0.8f, 0}), 0, 1e-5f);
    EXPECT_NEAR(glm::distance(list.vertices[3].position, list.vertices[0].position), 0.1f, 1e-5f);
}

TEST_F(ParticleSystemTest, PlaysToItsEndAndAgain)
{
    ParticleSystem& system =
        Authored(R"("lifetime": 0.5, "duration": 0.2, "loops": false, "playsAtOnce": false,
                                         "rateOverTime": 0, "bursts": [{"count": 5}])");
    SceneObject& below = SceneObject::Create("Sparks", &system.object());
    auto& sparks = below.Add<ParticleSystem>();
    // Stopped by itself first, so that it can only be emitting later because the parent's Play
    // started it too.
    sparks.Stop();
    EXPECT_FALSE(system.isPlaying());

    system.Play();
    // 0.3 seconds is past the duration of 0.2 but within the lifetime of 0.5: emitting is over,
    // yet the system counts as playing while its particles live.
    Play(0.3f);
    EXPECT_TRUE(system.isPlaying());
    EXPECT_FALSE(system.isEmitting());
    EXPECT_EQ(system.count(), 5);
    EXPECT_TRUE(sparks.isEmitting());
    // Now 0.7 seconds in, the last particle has died, and that ends the playing.
    Play(0.4f);
    EXPECT_FALSE(system.isPlaying());

    system.Play();
    Play(0.1f);
    EXPECT_EQ(system.count(), 5);
    // Stop reaches the child as well but leaves the living particles. Only Clear removes them, in
    // both systems.
    system.Stop();
    EXPECT_FALSE(sparks.isPlaying());
    EXPECT_EQ(system.count(), 5);
    system.Clear();
    EXPECT_EQ(system.count() + sparks.count(), 0);
}

TEST_F(ParticleSystemTest, OnlyLocalParticlesGoWithTheObject)
{
    for (const char* space : {"World", "Local"}) {
        ParticleSystem& system = Authored(R"("emits": false, "space": ")" + std::string(space) + '"');
        system.transform().SetPosition({5, 0, 0});
        system.Emit(1);
        system.transform().SetPosition({7, 0, 0});
        Frames();
        // With a single particle the bounds are centred on it: at 5 where it was emitted, or at 7
        // if it went along with the object.
        EXPECT_EQ(system.bounds().center, Vector3(space == std::string("Local") ? 7 : 5, 0, 0)) << space;
    }
}

TEST_F(ParticleSystemTest, EmitsWhereItIsTold)
{
    ParticleSystem& system = Authored(R"("emits": false, "shape": {"kind": "Sphere", "radius": 2})");
    ParticleBirth birth;
    // A given position replaces the shape: the particle starts at exactly (30, 0, 0) and not
    // somewhere in the sphere, and rises 1 in one second.
    birth.position = Vector3(30, 0, 0);
    birth.velocity = Vector3(0, 1, 0);
    system.Emit(1, birth);
    Play(1);
    EXPECT_NEAR(glm::distance(Places(system)[0], {30, 1, 0}), 0, 1e-3f);

    system.Clear();
    birth.velocity = Vector3(0);
    // Now the shape is laid around the given position. Of 200 particles some should come near the
    // radius of 2, and none may pass it beyond rounding.
    birth.shapeAtPosition = true;
    system.Emit(200, birth);
    float farthest = 0;
    for (Vector3 place : Places(system))
        farthest = std::max(farthest, glm::distance(place, *birth.position));
    EXPECT_GT(farthest, 1.5f);
    EXPECT_LE(farthest, 2.001f);
}

TEST_F(ParticleSystemTest, TheSameSeedGivesTheSamePicture)
{
    std::vector<Vector3> first;
    for (int run = 0; run < 2; ++run) {
        // Both runs must begin from the same state and seed, because speed and lifetime are drawn
        // from ranges.
        PerRunBase::ResetAll();
        Random::Seed(3);
        ParticleSystem& system = Authored(R"("speed": [1, 3], "lifetime": [0.2, 1], "rateOverTime": 200,
            "shape": {"kind": "Cone"}, "gravity": 0.5, "drag": 1, "turbulence": 1)");
        Play(2);
        // Keeps the comparison from passing on two empty pictures.
        EXPECT_GT(system.count(), 50);
        if (run == 0)
            first = Places(system);
        else
            EXPECT_EQ(Places(system), first);
    }
}

static std::vector<std::string> told;

struct Gong : Component {
    void OnParticleHit(SceneObject& other) override { told.push_back(name() + " by " + other.name()); }
};
COMPONENT(Gong);

TEST_F(ParticleSystemTest, TellsBothSidesOfAHit)
{
    // The fixture does not empty this list, so the test does.
    told.clear();
    Make(R"({"name": "Floor", "layer": "Ground", "position": [0, -2, 0],
             "components": {"BoxCollider": {"size": [4, 1, 4]}, "Gong": {}}})");
    ParticleSystem& drops = Authored(R"("emits": false, "gravity": 1, "hitLayers": ["Ground"])");
    drops.object().Add<Gong>();
    drops.Emit(3);
    // The floor's top is at -2 + 0.5 = -1.5. Falling that far takes about 0.55 seconds at a pull
    // near 9.8, which lies between the checks at 0.4 and 1 second.
    Play(0.4f);
    EXPECT_EQ(drops.count(), 3);
    Play(0.6f);
    EXPECT_EQ(drops.count(), 0);
    // Three drops land together, yet each side is told once, not three times.
    EXPECT_THAT(told, ElementsAre("Smoke by Floor", "Floor by Smoke"));

    // With a bounce the drop outlives its hit and must stay above the floor's top.
    drops.bounce = 0.5f;
    drops.Emit(1);
    Play(1);
    EXPECT_EQ(drops.count(), 1);
    EXPECT_GT(Places(drops)[0].y, -1.5f);
}

struct Backdrop : Graphic {
    void Paint(CanvasPainter&) override { ++paintings; }
    int paintings = 0;
};
COMPONENT(Backdrop).base<Graphic>();

TEST_F(ParticleSystemTest, ACanvasIsPaintedAnewOnlyWhileThereAreParticles)
{
    SceneObject& canvas = Make(R"({"name": "Canvas", "components": {"Canvas": {}}, "children": [
        {"name": "Backdrop", "components": {"Backdrop": {}}},
        {"name": "Stars", "components": {"ParticleSystem": {"emits": false, "lifetime": 0.1}}}]})");
    auto& stars = *canvas.GetInChildren<ParticleSystem>();
    // A reference, so it follows the running number, while `before` keeps a copy.
    const int& paintings = canvas.GetInChildren<Backdrop>()->paintings;
    Frames(2);
    int before = paintings;
    Frames(5);
    EXPECT_EQ(paintings, before);
    stars.Emit(1);
    // Twenty frames outlast the particle, so the painting has to stop again by itself.
    Frames(20);
    EXPECT_NEAR(paintings - before, 6, 1); // the last time without it
}
