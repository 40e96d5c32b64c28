/*
 * Checks that footsteps stir up particles to suit the ground, that sweat grows as strength runs
 * out, and that the shader array of lamps is filled by nearness to the middle of the view. Each
 * test builds a small world, drives the effect from its input side with a message, an event or a
 * placed lamp, and reads the outcome from a particle system or the global shader values. Frames
 * run in between so that components can notice what has changed.
 */
#include "core/contracts/Contracts.h"
#include "core/messages/CharacterMessages.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "movement/mover/CharacterMover.h"
#include "presentation/PainterlyLightSource.h"
#include "presentation/effects/TrailParticle.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class EffectsTest : public World {};

TEST_F(EffectsTest, StepsStirUpWhatTheGroundHas)
{
    // The box reaches from y = -1 to y = 0, so a hero at the origin stands right on top of it.
    SceneObject& ground = Make(R"({"name": "Ground", "layer": "Default", "components": {
        "BoxCollider": {"center": [0, -0.5, 0], "size": [9, 1, 9]}, "TrailParticle": {"ParticleType": "Dust"}}})");
    SceneObject& hero = Make(R"({"name": "Hero", "components": {
            "CharacterMoverNavmesh": {}, "TrailParticleFromFootStepEvent": {"trailParticleController": "./Trail"}},
        "children": [{"name": "Trail",
            "components": {"OrvanelTrailParticleController": {"groundLayers": ["Default"], "orvanelMover": "Hero"}},
            "children": [
                {"name": "Plain", "components": {"TrailParticle": {}, "ParticleSystem": {"rateOverDistance": 2.5}}},
                {"name": "Dust", "components": {"TrailParticle": {"ParticleType": "Dust"},
                    "ParticleSystem": {"rateOverDistance": 3.5}}},
                {"name": "Other", "components": {"TrailParticle": {}, "ParticleSystem": {"emits": false}}}]}]})");
    Frames(3);
    auto step = [&] { // how many particles it adds to each
        std::vector<int> counts;
        auto each = hero.Find("Trail")->GetAllInChildren<ParticleSystem>();
        // Emptied first, so that the counts below hold what this one step adds and nothing from
        // earlier steps.
        for (ParticleSystem* particles : each)
            particles->Clear();
        NAnimationEvent message;
        message.eventName = "AudioFootstep";
        Messenger::Dispatch(message, &hero);
        for (ParticleSystem* particles : each)
            counts.push_back(particles->count());
        return counts;
    };
    // The ground says Dust, so the Dust child answers alone. Its rate of 3.5 gives 4 and the 2.5
    // of Plain gives 2 further down, as rounding a half to the even neighbour would.
    EXPECT_THAT(step(), ElementsAre(0, 4, 0));
    hero.transform().SetPosition({0, 3, 0});
    EXPECT_THAT(step(), ElementsAre(0, 4, 0)); // in the air
    hero.transform().SetPosition({0, 0, 0});
    // Without its TrailParticle the ground names no kind, and the child without a ParticleType
    // takes over. Other has no type either, but it stays at 0 because it does not emit.
    Destroy(ground.Get<TrailParticle>());
    Frames();
    EXPECT_THAT(step(), ElementsAre(2, 0, 0));
    hero.Get<CharacterMover>()->SetSprinting(true);
    EXPECT_THAT(step(), ElementsAre(4, 0, 0));
}

/// Something that takes strength.
struct Effort : Component, IProgressProvider {
    // Stays full whatever the event says; the test sends lower values through changed instead.
    float progress() const override { return 1; }
    Event<float, float>& OnProgressChanged() override { return changed; }

    Event<float, float> changed;
};
// Makes the type known by name, as the JSON of the next test asks for it.
COMPONENT(Effort);

TEST_F(EffectsTest, TheLessStrengthIsLeftTheMoreSweatDrops)
{
    SceneObject& hero = Make(R"({"name": "Hero", "components": {"Effort": {}, "ParticleSystem": {},
        "OrvanelSweatEmitter": {"progressProvider": ".", "sweatParticles": ".", "maxParticleRate": 10}}})");
    Frames();
    std::vector<float> rates{hero.Get<ParticleSystem>()->rateOverTime};
    for (float progress : {0.95f, 0.5f, 0.0f}) {
        hero.Get<Effort>()->changed(progress, 0);
        rates.push_back(hero.Get<ParticleSystem>()->rateOverTime);
    }
    // The first 0 is the rate at full strength. Half strength gives half of 10, but 0.95 gives 0
    // and not 0.5, so a small loss does not show yet.
    EXPECT_THAT(rates, ElementsAre(0, 0, 5, 10));
}

TEST_F(EffectsTest, ShadersHearOfTheLampsNearestToTheMiddleOfTheScreen)
{
    Make(
        R"({"name": "Camera", "components": {"Camera": {}, "PainterlyLightSourceManager": {"numLights": 3}}})");
    auto places = [] { // x of each slot, and its strength
        // The array is read after a frame, so that it reflects lamps added, switched off or
        // destroyed just before.
        Frames();
        std::vector<std::pair<float, float>> slots;
        for (const Vector4& each : ShaderValues::global().Array("_GlobalLightSources"))
            slots.emplace_back(each.x, each.w);
        return slots;
    };
    using Slot = std::pair<float, float>;
    // What a slot without a lamp holds: a place far away and no strength.
    const Slot none(999, 0);
    auto add = [](Vector3 place) -> PainterlyLightSource& {
        SceneObject& lamp = SceneObject::Create("Lamp");
        lamp.transform().SetPosition(place);
        return lamp.Add<PainterlyLightSource>();
    };
    PainterlyLightSource& far = add({3, 0, 10});
    far.SetLightIntensity(0.5f);
    // Strength is intensity times scale here: 0.5 * 2 = 1, the same as an untouched lamp has.
    far.transform().SetLocalScale({2, 1, 1});
    EXPECT_THAT(places(), ElementsAre(Slot(3, 1), none, none));

    // At x = 0.5 it would be closest to the middle, yet the three lamps in front take the slots
    // before it. It gets one at the end, when two of them have gone.
    add({0.5f, 0, -10}); // behind the camera
    add({-2, 0, 10});
    PainterlyLightSource& nearest = add({1, 0, 10});
    EXPECT_THAT(places(), ElementsAre(Slot(1, 1), Slot(-2, 1), Slot(3, 1)));
    nearest.SetEnabled(false);
    DestroyNow(&far.object());
    EXPECT_THAT(places(), ElementsAre(Slot(-2, 1), Slot(0.5f, 1), none));
}
