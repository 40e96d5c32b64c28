/*
 * Measures how far the root part of a figure travels in its clips and turns that into movement.
 * Clips that the animator applies arrive through OnApplied and are added to a RootMotion. The
 * helper empties its sum in each late update and offers it in world space, while the relay moves
 * its target itself in OnUpdate. What is used is taken out with std::exchange, so that it isn't
 * counted twice.
 */
#include "figures/drivers/RootMotion.h"

#include "engine/object/Describe.h"

COMPONENT(RootMotionHelper).needs("animator", &RootMotionHelper::_animator);

// ---- The sum ----

struct RootPose {
    Vector3 position{0};
    Quaternion rotation = Math::identity;
};

// Without a position or rotation track for the root, that half stays zero or identity at both ends
// of a step and adds nothing.
static RootPose PoseAt(const AnimationClip& clip, const std::string& root, float time)
{
    RootPose pose;
    for (const AnimationClip::Track& track : clip.tracks) {
        if (track.path != root)
            continue;
        float numbers[4];
        track.NumbersAt(time, numbers);
        Vector3 value(numbers[0], numbers[1], numbers[2]);
        if (track.field == "position")
            pose.position = value;
        else if (track.field == "rotation")
            pose.rotation = Math::Euler(value);
    }
    return pose;
}

void RootMotion::Add(const Animator::Applied& played, const std::string& root)
{
    if (played.weight == 0)
        return;
    // Compares the root's poses at both ends of a step. Undoing the starting rotation gives the
    // way as the root sees it: one that faces right and goes right has gone ahead. A weight of 0.5
    // adds half the way and half the turn.
    auto go = [&](float start, float end) {
        RootPose from = PoseAt(played.clip, root, start), to = PoseAt(played.clip, root, end);
        Quaternion toRoot = glm::inverse(from.rotation);
        Vector3 way = (to.position - from.position) * played.weight;
        move += way;
        ahead += toRoot * way;
        turn = turn * Math::Slerp(Math::identity, toRoot * to.rotation, played.weight);
    };
    // Time that runs against the direction of play means a new round. In a clip of 2 seconds, 1.9
    // to 0.1 is added as 1.9 to 2 and 0 to 0.1; as a single step it would pull the figure back.
    bool isNewRound = played.isBackward ? played.time > played.lastTime : played.time < played.lastTime;
    if (!isNewRound)
        return go(played.lastTime, played.time);
    float end = played.clip.duration;
    go(played.lastTime, played.isBackward ? 0 : end);
    go(played.isBackward ? end : 0, played.time);
}

// ---- Who uses it ----

void RootMotionHelper::OnCreate()
{
    _animator->OnApplied.Add(this, [this](const Animator::Applied& played) { _motion.Add(played, "root"); });
}

void RootMotionHelper::OnLateUpdate()
{
    RootMotion motion = std::exchange(_motion, {});
    const Transform& figure = _animator ? _animator->transform() : transform();
    _deltaMove = figure.DirectionToWorld(motion.ahead * figure.lossyScale());
    // Restates the turn for world axes: _deltaRotate * rotation equals rotation * turn.
    _deltaRotate = figure.rotation() * motion.turn * glm::inverse(figure.rotation());
}

/// Lets an object go as far as its animation says.
struct SkeletonRootMotionRelay : Component {
    static constexpr float leastMotion = 0.001f; // shown at once; less is kept for later

    void OnStart() override
    {
        _scaleModifier = _skeletonAnimator->transform().lossyScale();
        _skeletonAnimator->OnApplied.Add(this, &SkeletonRootMotionRelay::OnApplied);
    }

    void OnApplied(const Animator::Applied& played)
    {
        // Flags of 5 let layers 0 and 2 count; the default of -1 has every bit set.
        if (_animatorLayerFlags >> played.layer & 1)
            _motion.Add(played, _rootMotionBoneName);
    }

    void OnUpdate() override
    {
        // Small steps add up: at 0.0004 a frame in one direction, the target first moves in the
        // third, by 0.0012 before scaling.
        if (glm::length(_motion.move) < leastMotion || !_targetTransformToMove)
            return;
        Transform& moved = _targetTransformToMove->transform();
        Vector3 way = std::exchange(_motion.move, Math::zero) * _scaleModifier * _speedModifier;
        moved.SetPosition(moved.position() + moved.rotation() * way);
    }

    void Check(FieldReader& reader) const
    {
        if (_skeletonAnimator && !_skeletonAnimator->object().Find(_rootMotionBoneName))
            reader.Problem("there is no part \"" + _rootMotionBoneName + "\"");
    }

    Ref<SceneObject> _targetTransformToMove;
    Ref<Animator> _skeletonAnimator;
    std::string _rootMotionBoneName = "root"; // the part's path
    float _speedModifier = 1;
    int _animatorLayerFlags = -1; // a bit for each layer that counts
    Vector3 _scaleModifier{1};
    RootMotion _motion;
};

COMPONENT(SkeletonRootMotionRelay)
    .needs("targetTransformToMove", &SkeletonRootMotionRelay::_targetTransformToMove)
    .needs("skeletonAnimator", &SkeletonRootMotionRelay::_skeletonAnimator)
    .field("rootMotionBoneName", &SkeletonRootMotionRelay::_rootMotionBoneName)
    .field("speedModifier", &SkeletonRootMotionRelay::_speedModifier)
    .field("animatorLayerFlags", &SkeletonRootMotionRelay::_animatorLayerFlags)
    .check(&SkeletonRootMotionRelay::Check);
