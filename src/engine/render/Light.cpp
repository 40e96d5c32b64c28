/*
 * Keeps the enabled lights and atmospheres of the run in lists, in the order of enabling, and
 * blends the atmospheres into the one that holds now. Components enter and leave on enabling and
 * disabling. The blend is made anew on each call, into one object shared by all callers.
 */
#include "engine/render/Light.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <algorithm>

COMPONENT(Light)
    .field("kind", &Light::kind)
    .field("color", &Light::color)
    .field("intensity", &Light::intensity)
    .field("range", &Light::range);

COMPONENT(Atmosphere)
    .field("share", &Atmosphere::share)
    .field("skyTop", &Atmosphere::skyTop)
    .field("skyHorizon", &Atmosphere::skyHorizon)
    .field("clouds", &Atmosphere::clouds)
    .field("skyLight", &Atmosphere::skyLight)
    .field("groundLight", &Atmosphere::groundLight)
    .field("hazeStart", &Atmosphere::hazeStart)
    .field("hazeEnd", &Atmosphere::hazeEnd)
    .field("haze", &Atmosphere::haze)
    .field("shadowDistance", &Atmosphere::shadowDistance)
    .field("sunshine", &Atmosphere::sunshine)
    .field("wind", &Atmosphere::wind)
    .field("rain", &Atmosphere::rain);

static PerRun<std::vector<Light*>> lights;
static PerRun<std::vector<Atmosphere*>> atmospheres;

const std::vector<Light*>& Light::all()
{
    return *lights;
}

void Light::OnEnable()
{
    lights->push_back(this);
}

void Light::OnDisable()
{
    std::erase(*lights, this);
}

static constexpr Color Atmosphere::*colors[] = {&Atmosphere::skyTop, &Atmosphere::skyHorizon,
                                                &Atmosphere::skyLight, &Atmosphere::groundLight};
// A new number of the atmosphere must be added here to be blended. The shadow distance is left
// out, since it switches instead.
static constexpr float Atmosphere::*numbers[] = {
    &Atmosphere::clouds,   &Atmosphere::hazeStart, &Atmosphere::hazeEnd, &Atmosphere::haze,
    &Atmosphere::sunshine, &Atmosphere::wind,      &Atmosphere::rain};

const Atmosphere& Atmosphere::current()
{
    static PerRun<Atmosphere> summer, mixture;
    if (atmospheres->empty())
        return *summer;
    Atmosphere& mixed = *mixture;
    for (const Atmosphere* each : *atmospheres) {
        bool isFirst = each == atmospheres->front();
        // The first one counts in full whatever its share, which wipes out what the last call left
        // in the mixture. Each later one covers the result so far: a hazeEnd of 160 under one of
        // 80 with share 0.25 gives 140.
        float share = isFirst ? 1 : std::clamp(each->share, 0.0f, 1.0f);
        for (auto color : colors)
            mixed.*color = Math::Lerp(mixed.*color, each->*color, share);
        for (auto number : numbers)
            mixed.*number = Math::Lerp(mixed.*number, each->*number, share);
        if (share == 1) // shadows would crawl if it changed little by little
            mixed.shadowDistance = each->shadowDistance;
    }
    return mixed;
}

void Atmosphere::OnEnable()
{
    atmospheres->push_back(this);
}

void Atmosphere::OnDisable()
{
    std::erase(*atmospheres, this);
}
