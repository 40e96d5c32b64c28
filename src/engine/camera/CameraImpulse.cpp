#include "engine/camera/CameraImpulse.h"

#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <cmath>

COMPONENT(CameraImpulse)
    .field("direction", &CameraImpulse::direction)
    .field("duration", &CameraImpulse::duration)
    .field("swings", &CameraImpulse::swings)
    .field("reach", &CameraImpulse::reach)
    .call("Generate", &CameraImpulse::Generate);

struct Shock {
    Vector3 origin, push;
    double since;
    float duration, swings, reach;
};

static PerRun<std::vector<Shock>> shocks;

void CameraImpulse::Generate(float force)
{
    std::erase_if(*shocks, [](const Shock& each) { return Time::now() >= each.since + each.duration; });
    if (duration > 0 && reach > 0)
        shocks->push_back({transform().position(), direction * force, Time::now(), duration, swings, reach});
}

Vector3 CameraImpulse::OffsetAt(Vector3 position)
{
    Vector3 offset{0};
    for (const Shock& each : *shocks) {
        float left = 1 - float(Time::now() - each.since) / each.duration;
        float nearness = 1 - glm::distance(position, each.origin) / each.reach;
        if (left > 0 && nearness > 0)
            offset +=
                each.push * (left * left * nearness * std::cos((1 - left) * each.swings * 2 * Math::pi));
    }
    return offset;
}
