#include "engine/object/Describe.h"

/// Stands in a scene for its makers only, and is gone when it is played.
struct EditorOnlySceneObject : Component {
    void OnCreate() override { object().SetActive(false); }
};

/// Marks what is only seen from afar.
struct VistasTag : Component {};

COMPONENT(EditorOnlySceneObject);
COMPONENT(VistasTag);
