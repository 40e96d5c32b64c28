#pragma once

#include "engine/object/Component.h"

/// Base of what stands in scenes for their makers only.
class EditorOnlyBehaviour : public Component {
public:
    /// A tool takes it out of the scene.
    virtual void OnDelete() {}
};
