#pragma once

#include "engine/animation/Animator.h"

/// How far an animation goes: what its clips do to an empty part of the figure, the root.
struct RootMotion {
    Vector3 move{0};  // in the space of the animator's object
    Vector3 ahead{0}; // the same as the root sees it, which has turned on the way
    Quaternion turn = Math::identity;

    /// Adds what one clip does in a step. `root` is the part's path.
    void Add(const Animator::Applied& played, const std::string& root);
};

/// Takes what an animation does to the part "root" and offers it to whoever moves the figure.
class RootMotionHelper : public Component {
public:
    /// In the last frame, in the world.
    Vector3 DeltaMove() const { return _deltaMove; }
    Quaternion DeltaRotate() const { return _deltaRotate; }

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    friend struct Description<RootMotionHelper>;

    Ref<Animator> _animator;

    RootMotion _motion; // of the frame that is being played
    Vector3 _deltaMove{0};
    Quaternion _deltaRotate = Math::identity;
};
