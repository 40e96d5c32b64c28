#pragma once

#include "engine/camera/CameraState.h"
#include "engine/object/Component.h"

#include <vector>

/// A view that the camera's brain can choose: while enabled it takes part, and the highest priority wins;
/// among equals the one enabled last.
class RigCamera : public Component {
public:
    int priority = 10;

    const CameraState& state() const { return _state; }

    /// Brings it up to date, as if so much time had passed: a long one lets it settle. A negative one places
    /// it anew, without regard to where it was. The brain does this each frame.
    void Step(float delta);

    /// The one to show now; none when none is enabled.
    static RigCamera* Best();
    static const std::vector<RigCamera*>& enabledOnes();
    /// Whether it only serves a mixing camera above it.
    bool isPart() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual CameraState Compute(float delta) = 0;

private:
    friend struct Description<RigCamera>;

    CameraState _state;
    bool _isPlaced = false; // since it was enabled
};

/// A view from its own object. Camera stages beside it move and turn it.
class VirtualCamera : public RigCamera {
public:
    Ref<SceneObject> follow;
    Ref<SceneObject> lookAt; // what it follows unless set
    Lens lens;

    SceneObject* subject() const { return lookAt ? lookAt.get() : follow.get(); }

protected:
    CameraState Compute(float delta) override;
};

/// A step in a virtual camera's way to its state, beside it on the same object.
class CameraStage : public Component {
public:
    enum class Order { Body, Aim, Framing, Final };
    virtual Order when() const = 0;
    /// `state` starts from where the camera was, with the lens as authored. `delta` is negative when it is
    /// placed anew.
    virtual void Apply(VirtualCamera& camera, CameraState& state, float delta) = 0;
};

/// Shows a mixture of the virtual cameras right below it, by their weights.
class MixingCamera : public RigCamera {
public:
    float weight(size_t child) const { return child < _weights.size() ? _weights[child] : 0; }
    void SetWeight(size_t child, float weight);

protected:
    CameraState Compute(float delta) override;

private:
    friend struct Description<MixingCamera>;

    std::vector<float> _weights{1};
};
