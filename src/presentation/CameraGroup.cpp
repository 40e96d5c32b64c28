/*
 * Keeps one shared list of framed targets and copies it whole into the registered target groups
 * whenever it changes. A group that starts later gets the current list at once, so targets may be
 * added before there is a group. The list doesn't grow: a place without a target is free and is
 * used again.
 */
#include "presentation/CameraGroup.h"

#include "engine/camera/TargetGroup.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

COMPONENT(CameraGroupController);
COMPONENT(AddToCameraGroup)
    .field("weight", &AddToCameraGroup::_weight)
    .field("radius", &AddToCameraGroup::_radius);

struct SharedTargets {
    std::vector<TargetGroup::Member> members{CameraGroupController::TARGET_COUNT};
    std::vector<Ref<TargetGroup>> groups;

    /// The place of a target, or the first free one for none.
    TargetGroup::Member* Find(SceneObject* target)
    {
        auto found = std::find_if(members.begin(), members.end(),
                                  [&](const auto& each) { return each.target == target; });
        return found == members.end() ? nullptr : &*found;
    }

    void Share()
    {
        // Groups that are gone have to be dropped first, as the loop below writes through each
        // entry.
        std::erase_if(groups, [](const auto& each) { return !each; });
        for (TargetGroup* each : groups)
            each->members = members;
    }
};

static PerRun<SharedTargets> targets;

void CameraGroupController::OnStart()
{
    targets->groups.push_back(Get<TargetGroup>());
    targets->Share();
}

void CameraGroupController::AddTarget(SceneObject& target, float weight, float radius)
{
    // A second add keeps the first weight and radius. Adds aren't counted, so a single removal
    // ends the framing.
    if (targets->Find(&target))
        return;
    TargetGroup::Member* free = targets->Find(nullptr);
    if (!free)
        return Log::Error("Target list is to small to add new targets.");
    *free = {&target, weight, radius};
    targets->Share();
}

void CameraGroupController::RemoveTarget(SceneObject& target)
{
    if (TargetGroup::Member* member = targets->Find(&target)) {
        member->target = nullptr;
        targets->Share();
    }
}
