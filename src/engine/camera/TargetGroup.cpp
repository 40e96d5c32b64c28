#include "engine/camera/TargetGroup.h"

#include "engine/object/Describe.h"

RECORD(TargetGroup::Member)
    .field("target", &TargetGroup::Member::target)
    .field("weight", &TargetGroup::Member::weight)
    .field("radius", &TargetGroup::Member::radius);

COMPONENT(TargetGroup).order(9000).field("members", &TargetGroup::members);

bool TargetGroup::empty() const
{
    return std::none_of(members.begin(), members.end(),
                        [](const Member& each) { return each.target && each.weight > 0; });
}

void TargetGroup::Gather()
{
    Vector3 sum{0};
    float weight = 0;
    for (const Member& each : members) {
        if (!each.target || each.weight <= 0)
            continue;
        sum += each.target->transform().position() * each.weight;
        weight += each.weight;
    }
    if (weight > 0)
        transform().SetPosition(sum / weight);
}

Vector3 TargetGroup::ExtentsSeen(Quaternion rotation) const
{
    Vector3 extents{0};
    for (const Member& each : members)
        if (each.target && each.weight > 0) {
            Vector3 place =
                glm::inverse(rotation) * (each.target->transform().position() - transform().position());
            extents = glm::max(extents, glm::abs(place) + each.radius);
        }
    return extents;
}
