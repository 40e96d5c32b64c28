#pragma once

#include "engine/camera/VirtualCamera.h"

/// Names the virtual camera through which the level is played.
class MainVirtualCamera : public Component {
public:
    /// None when the level has none.
    static VirtualCamera* camera();

    void OnStart() override;

private:
    friend struct Description<MainVirtualCamera>;

    Ref<VirtualCamera> _camera; // the one beside it unless set
};
