#pragma once

#include "engine/camera/CameraBrain.h"

/// Lets everybody say how the camera goes over to its next view. What was said last holds until somebody says
/// otherwise.
class CameraBrainController : public Component {
public:
    static void SetBlendTime(float seconds);
    static void SetBlendEase(Ease style);
    /// The game camera's; none when there is none.
    static CameraBrain* brain();

    void OnCreate() override;

private:
    friend struct Description<CameraBrainController>;

    void OnSetBlendTime(float seconds) { _brain->blendTime = seconds; }
    void OnSetBlendEase(Ease style) { _brain->blendStyle = style; }

    Ref<CameraBrain> _brain;
};
