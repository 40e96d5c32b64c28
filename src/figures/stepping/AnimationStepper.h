#pragma once

#include "figures/stepping/Stepping.h"
#include "levels/culling/CullableAnimation.h"

#include <vector>

class Animator;
class MeshRenderer;
class RenderExistingSkeletonMesh;

/// Plays animators in steps, which looks as if each pose were drawn by hand, and costs less. Only a few figures move
/// in the same frame: when there are more, the others wait for a moment.
class AnimationStepper : public CullableAnimation {
public:
    /// A step now.
    void ForceStep() { Step(true); }
    /// After `framerate` was changed.
    void ChangedFramerate() { _stepping.SetFramerate(_framerate); }

    void OnEnable() override;
    void OnUpdate() override { Step(false); }

private:
    friend struct Description<AnimationStepper>;

    /// An animator with the figure that it moves.
    struct Figure {
        Ref<Animator> animator;
        Ref<MeshRenderer> renderer; // the first of its parts
        std::vector<Ref<RenderExistingSkeletonMesh>> copies;
    };

    void Step(bool force);
    bool IsAllOff() const;
    void Play(float seconds, bool isUnderBudget);

    std::vector<Ref<Animator>> _anims;
    int _framerate = 16; // steps a second
    int _maxFrameSkip = 4;
    bool _isOrvanel = false; // the hero never waits

    std::vector<Figure> _figures;
    bool _hasSkeleton = false;
    bool _wasDisabled = false;
    float _disabledCounter = 0; // real seconds
    float delayCounter = 0;     // likewise, that its step has waited
    Stepping _stepping;
};
