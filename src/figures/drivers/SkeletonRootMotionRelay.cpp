/*
 * Moves an object by the distance that playing clips move one named part. The animator reports
 * what it has applied, OnApplied adds the weighted step to _movementDelta, and OnUpdate empties
 * that sum into the target's position. Several clips or layers can add to the sum before it is
 * spent. Only position tracks are read, so a turn within a clip does not turn the target.
 */
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"

/// Lets an object go as far as its animation says: clips move an empty part of the figure, its root, and what that
/// moves is handed on.
struct SkeletonRootMotionRelay : Component {
    static constexpr float leastMotion = 0.001f; // shown at once; less is kept for later

    void OnStart() override
    {
        _scaleModifier = _skeletonAnimator->transform().lossyScale();
        _skeletonAnimator->OnApplied.Add(this, &SkeletonRootMotionRelay::OnApplied);
    }

    void OnApplied(const Animator::Applied& played)
    {
        // Flags of 5, bits 0 and 2, let layers 0 and 2 through; the starting -1 has every bit set.
        if (played.weight == 0 || !(_animatorLayerFlags >> played.layer & 1))
            return;
        // Going back from 0.5 to 0.3 gives -(at(0.5) - at(0.3)), so MotionOf need only know
        // forward play.
        Vector3 motion = played.isBackward ? -MotionOf(played.clip, played.time, played.lastTime)
                                           : MotionOf(played.clip, played.lastTime, played.time);
        _movementDelta += motion * played.weight;
    }

    Vector3 MotionOf(const AnimationClip& clip, float start, float end) const
    {
        for (const AnimationClip::Track& track : clip.tracks) {
            if (track.field != "position" || track.path != _rootMotionBoneName)
                continue;
            auto at = [&](float time) {
                float numbers[4];
                track.NumbersAt(time, numbers);
                return Vector3(numbers[0], numbers[1], numbers[2]);
            };
            // A start after the end means the clip has begun again: with 2 seconds, 1.9 to 0.1
            // adds up 1.9 to 2 and 0 to 0.1. This counts on steps shorter than the clip.
            bool isNewRound = start > end;
            return isNewRound ? at(clip.duration) - at(start) + at(end) - at(0) : at(end) - at(start);
        }
        return Math::zero;
    }

    void OnUpdate() override
    {
        if (glm::length(_movementDelta) < leastMotion || !_targetTransformToMove)
            return;
        Transform& moved = _targetTransformToMove->transform();
        // The exchange empties the sum so that no motion counts twice. The scale, taken once at
        // the start, applies along the object's own axes, before its rotation turns the way into
        // the world.
        Vector3 way = std::exchange(_movementDelta, Math::zero) * _scaleModifier * _speedModifier;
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
    Vector3 _movementDelta{0};
};

COMPONENT(SkeletonRootMotionRelay)
    .needs("targetTransformToMove", &SkeletonRootMotionRelay::_targetTransformToMove)
    .needs("skeletonAnimator", &SkeletonRootMotionRelay::_skeletonAnimator)
    .field("rootMotionBoneName", &SkeletonRootMotionRelay::_rootMotionBoneName)
    .field("speedModifier", &SkeletonRootMotionRelay::_speedModifier)
    .field("animatorLayerFlags", &SkeletonRootMotionRelay::_animatorLayerFlags)
    .check(&SkeletonRootMotionRelay::Check);
