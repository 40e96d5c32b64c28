#pragma once

#include "engine/object/Component.h"

/// Animation that rests while nobody can see it.
class CullableAnimation : public Component {
public:
    virtual bool ForceRenderingOff() const { return _forceRenderingOff; }
    virtual void SetForceRenderingOff(bool forceRenderingOff) { _forceRenderingOff = forceRenderingOff; }

private:
    bool _forceRenderingOff = false;
};
