#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

/// Light on painted things: one sun that shines along its object's forward axis and throws shadows, and
/// lamps.
class Light : public Component {
public:
    enum class Kind { Sun, Lamp };

    Kind kind = Kind::Sun;
    Color color{0.52f, 0.45f, 0.32f};
    float intensity = 1;
    float range = 8; // of lamps

    static const std::vector<Light*>& all();

    void OnEnable() override;
    void OnDisable() override;
};

ENUM_NAMES(Light::Kind, {Light::Kind::Sun, "Sun"}, {Light::Kind::Lamp, "Lamp"})

/// The air of a place: the sky, the light that comes from everywhere, the haze that sets distant things apart, and
/// the weather. The one enabled last holds, and covers those before it by its `share`; without one there is a clear
/// summer's day.
class Atmosphere : public Component {
public:
    float share = 1; // of what is seen of it: less lets weather come and go

    Color skyTop{0.38f, 0.66f, 0.80f};
    Color skyHorizon{0.88f, 0.89f, 0.80f}; // also the haze far away
    float clouds = 0.5f;                   // how much of the sky they cover

    Color skyLight{0.60f, 0.64f, 0.74f}; // on what looks up
    Color groundLight{0.46f, 0.42f, 0.52f};

    float hazeStart = 20;
    float hazeEnd = 160;
    float haze = 0.9f; // what is left of things at the end is 1 - haze

    float shadowDistance = 45; // how far from the camera shadows are seen; 0 for none

    float sunshine = 1; // how much of the sun comes through
    float wind = 1;     // in all that sways: 1 is a breeze, 4 a storm
    float rain = 0;     // 1 wets the ground, and drops burst on it

    static const Atmosphere& current();

    void OnEnable() override;
    void OnDisable() override;
};
