/*
 * Checks which particle system a creature shows for each feeling about a tune. The test fires the
 * events of TuneTarget directly, so no emitter or range is involved, and the effects component
 * answers by switching its children's particles. Held tunes show for as long as they last, while a
 * beat throws up a single burst, and OnMusicEnd has to clear the picture before the next case.
 */
#include "TuneWorld.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/Authored.h"
#include "engine/particles/ParticleSystem.h"
#include "tunes/TuneTarget.h"

class TuneEnjoyerVFXTest : public TuneWorld {};

TEST_F(TuneEnjoyerVFXTest, ShowsWhetherACreatureLikesWhatItHears)
{
    // Each path begins at the creature itself and names one of its children. A rate of 0 means
    // that a system that is switched on makes no particles by itself, so those that are counted
    // come from a burst.
    SceneObject& creature = Make(R"({"name": "Creature", "components": {"TuneTarget": {}, "TuneEnjoyerVFX": {
            "enjoyMusicParticles": "./Likes", "enjoySleepMusicParticles": "./Yawns", "enjoyScareMusicParticles": "./Jumps",
            "notEnjoyMusicParticles": "./Frowns", "missingInspirationParticles": "./Wonders"}},
        "children": [
            {"name": "Likes", "components": {"ParticleSystem": {"rateOverTime": 0}}},
            {"name": "Yawns", "components": {"ParticleSystem": {"rateOverTime": 0}}},
            {"name": "Jumps", "components": {"ParticleSystem": {"rateOverTime": 0, "emits": false}}},
            {"name": "Frowns", "components": {"ParticleSystem": {"rateOverTime": 0}}},
            {"name": "Wonders", "components": {"ParticleSystem": {"rateOverTime": 0}}}]})");
    // The component subscribes in a start routine, which nobody runs here unless it is stepped to
    // its end. The loop needs no body, as Step does the work.
    Routine start = creature.Get<IOrvanelBehaviour>()->ManualStart();
    while (start.Step()) {
    }
    /// Who shows something: by name while the tune is held, with a number for what a beat throws up.
    auto shown = [&] {
        std::string names;
        for (SceneObject* each : creature.children()) {
            auto& particles = *each->Get<ParticleSystem>();
            // Either sign is enough: a held tune switches a system on, and a burst leaves
            // particles although it may be off. Five particles in Jumps read as "Jumps5".
            if (particles.emits || particles.count())
                names += each->name() + (particles.count() ? std::to_string(particles.count()) : "");
            // Makes the next call show only what is new. Otherwise a burst would still be counted
            // after the music has ended.
            particles.Clear();
        }
        return names;
    };
    EXPECT_EQ(shown(), "");
    auto& target = *creature.Get<TuneTarget>();
    const struct {
        // A reference to the target's own event, so calling it reaches the real subscribers.
        Event<Tune>& felt;
        Tune tune;
        const char* shown;
    } cases[] = {
        {target.OnEnjoyingMusicStart, Tune::Lure, "Likes"},
        {target.OnEnjoyingMusicStart, Tune::Sleep, "Yawns"},
        {target.OnNotEnjoyingMusicStart, Tune::Lure, "Frowns"},
        {target.OnEnjoyingMusicMissingInspirationStart, Tune::Sleep, "Wonders"},
        {target.OnEnjoyingMusicStart, Tune::Scare, "Jumps5"},
        {target.OnNotEnjoyingMusicStart, Tune::Scare, "Frowns5"},
    };
    // The first four are held tunes and give a bare name. Scare comes in beats and gives five
    // particles, whether it is liked or not.
    for (const auto& each : cases) {
        each.felt(each.tune);
        EXPECT_EQ(shown(), each.shown);
        target.OnMusicEnd();
        EXPECT_EQ(shown(), "");
    }
}
