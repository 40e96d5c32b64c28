#include "engine/render/Light.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

COMPONENT(Light)
    .field("kind", &Light::kind)
    .field("color", &Light::color)
    .field("intensity", &Light::intensity)
    .field("range", &Light::range);

COMPONENT(Atmosphere)
    .field("skyTop", &Atmosphere::skyTop)
    .field("skyHorizon", &Atmosphere::skyHorizon)
    .field("clouds", &Atmosphere::clouds)
    .field("skyLight", &Atmosphere::skyLight)
    .field("groundLight", &Atmosphere::groundLight)
    .field("hazeStart", &Atmosphere::hazeStart)
    .field("hazeEnd", &Atmosphere::hazeEnd)
    .field("haze", &Atmosphere::haze)
    .field("shadowDistance", &Atmosphere::shadowDistance);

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

const Atmosphere& Atmosphere::current()
{
    static PerRun<Atmosphere> summer;
    return atmospheres->empty() ? *summer : *atmospheres->back();
}

void Atmosphere::OnEnable()
{
    atmospheres->push_back(this);
}

void Atmosphere::OnDisable()
{
    std::erase(*atmospheres, this);
}
