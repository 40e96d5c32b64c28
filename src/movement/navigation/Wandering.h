#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Where somebody may roam who has no way to go.
class IWanderingDefinition {
public:
    virtual ~IWanderingDefinition() = default;
    virtual Vector3 GetNextTarget() = 0;
};

/// Anywhere around the object, at its height.
class WanderWithinRadius : public Component, public IWanderingDefinition {
public:
    Vector3 GetNextTarget() override;

private:
    friend struct Description<WanderWithinRadius>;
    float _radius = 10;
};
