#pragma once

#include "engine/object/Component.h"

/// Tells all shaders where something is, around which they may leave the view free.
class SetPlayerClipPos : public Component {
public:
    void OnUpdate() override;

private:
    friend struct Description<SetPlayerClipPos>;

    Ref<SceneObject> _clipPosObject; // its own unless set
};
