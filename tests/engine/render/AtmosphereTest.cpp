/*
 * Checks that an atmosphere with a share is blended over the one below it, and that its influence
 * ends when its object is switched off.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/render/Light.h"

class AtmosphereTest : public World {};

TEST_F(AtmosphereTest, WeatherLiesOverTheAirOfAPlaceByItsShare)
{
    EXPECT_EQ(Atmosphere::current().rain, 0); // a summer's day without any
    Make(
        R"({"name": "Air", "components": {"Atmosphere": {"hazeEnd": 100, "skyTop": [0, 0.4, 1], "shadowDistance": 30}}})");
    SceneObject& storm = Make(R"({"name": "Storm", "components":
        {"Atmosphere": {"hazeEnd": 50, "skyTop": [0.2, 0.2, 0.2], "rain": 1, "share": 0.5, "shadowDistance": 10}}})");
    const Atmosphere& air = Atmosphere::current();
    EXPECT_EQ(air.rain, 0.5f);
    // Half of the way from 100 to 50; the blue of the sky likewise goes from 1 to 0.2 and stops at
    // 0.6. The shadow distance is not blended and stays 30.
    EXPECT_EQ(air.hazeEnd, 75);
    EXPECT_NEAR(air.skyTop.b, 0.6f, 1e-6f);
    EXPECT_EQ(air.shadowDistance, 30);
    storm.SetActive(false);
    EXPECT_EQ(Atmosphere::current().hazeEnd, 100);
}
