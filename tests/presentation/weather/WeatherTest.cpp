/*
 * Checks lightning and rain. The lightning test lets a component note the real time of flashes and
 * thunder and reads the brightness from a global shader value. The rain test moves a hero through
 * overlapping clouds and watches whether the particle systems below him emit.
 */
#include "core/messages/WeatherMessages.h"
#include "engine/Authored.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/ShaderValues.h"
#include "engine/run/Time.h"
#include "presentation/weather/LightningController.h"
#include "tunes/TuneWorld.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class WeatherTest : public TuneWorld {
protected:
    static float light() { return ShaderValues::global().Float("_Lightning"); }
};

// Keeps real and not game time, so the delay can be measured while the game is slowed down.
struct Sky : Component {
    void OnCreate() override
    {
        Messenger::AddListener<NLightningBlink, &Sky::OnBlink>(this);
        Messenger::AddListener<NLightning, &Sky::OnThunder>(this);
    }
    void OnBlink() { flashes.push_back(Time::realNow()); }
    void OnThunder() { thunders.push_back(Time::realNow()); }

    std::vector<double> flashes, thunders;
};

TEST_F(WeatherTest, ItFlashesNowAndThenAndThundersHalfASecondLaterHoweverSlowTheGame)
{
    Sky& sky = SceneObject::Create("Sky").Add<Sky>();
    SceneObject& storm = Make(R"({"name": "Storm", "components": {"LightningController":
        {"minMaxInterval": [2, 3], "blinkTime": 0.4, "thunderDelay": 0.5}}})");
    // The first flash comes at once and does not wait for an interval of 2 to 3 seconds.
    Frames(2);
    ASSERT_EQ(sky.flashes.size(), 1u);
    EXPECT_GT(light(), 0.5f);
    // If the delay followed the game's speed, half a second would take five and no thunder would
    // be heard in time.
    Time::SetScale(0.1f);
    Play(0.6f);
    ASSERT_EQ(sky.thunders.size(), 1u);
    EXPECT_NEAR(sky.thunders[0] - sky.flashes[0], 0.5, 0.03);
    Time::SetScale(1);
    Play(0.5f);
    EXPECT_EQ(light(), 0);
    Play(10);
    // The gap between the first two flashes is left out, as part of it passed at a tenth of the
    // speed. The others lie between 2 and 3 seconds, which is 2.5 with 0.5 to either side and a
    // little slack for frames.
    for (size_t i = 2; i < sky.flashes.size(); ++i)
        EXPECT_NEAR(sky.flashes[i] - sky.flashes[i - 1], 2.5, 0.55);
    // Even at 3 seconds apart, flashes at about 0, 3, 6 and 9 fit into the time played. It also
    // makes sure that the loop above had gaps to check.
    EXPECT_GE(sky.flashes.size(), 4u);

    storm.Get<LightningController>()->TriggerBlink();
    Frames(2);
    EXPECT_GT(light(), 0);
    storm.SetActive(false); // in the middle of a flash
    EXPECT_EQ(light(), 0);
}

TEST_F(WeatherTest, ItRainsOnTheHeroWhileHeIsInAnyRain)
{
    SceneObject& hero = Make(R"({"name": "Weather", "components": {
            "SphereCollider": {"isTrigger": true}, "OrvanelWorldParticleController": {}},
        "children": [
            {"name": "Rain", "components": {"ParticleSystem": {},
                "WorldParticle": {"ParticleType": "RainHeavy", "particleSystems": ["."]}}},
            {"name": "Second", "components": {"ParticleSystem": {"emits": false},
                "WorldParticle": {"ParticleType": "RainHeavy", "particleSystems": ["."]}}}]})");
    auto makeRain = [](const char* place) -> SceneObject& {
        return Make((R"({"name": "Cloud", "position": )" + std::string(place) +
                     R"(, "components": {"BoxCollider": {"isTrigger": true, "size": [10, 10, 10]},
                        "WorldParticle": {"ParticleType": "RainHeavy"}}})")
                        .c_str());
    };
    // The first cloud covers x from 5 to 15 and the second from 12 to 22, so they overlap between
    // 12 and 15.
    SceneObject& first = makeRain("[10, 0, 0]");
    makeRain("[17, 0, 0]");
    auto rains = [&] {
        Play(0.1f);
        // Has the same type as Rain but was authored not to emit, and the weather must leave it
        // so.
        EXPECT_FALSE(hero.Find("Second")->Get<ParticleSystem>()->emits);
        return hero.Find("Rain")->Get<ParticleSystem>()->emits;
    };
    std::vector<bool> onTheWay;
    // At 13 he is in both clouds and at 18 he has left the first, which must not stop the rain of
    // the second. At 25 he is out of both, and back at 8 it starts again.
    for (float x : {0, 8, 13, 18, 25, 8})
        hero.transform().SetPosition({x, 0, 0}), onTheWay.push_back(rains());
    EXPECT_THAT(onTheWay, ElementsAre(false, true, true, true, false, true));
    // The hero stays where he is at 8, so the rain has to end without him walking out of it.
    first.SetActive(false); // the cloud has gone
    EXPECT_FALSE(rains());
}
