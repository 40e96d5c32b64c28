#pragma once

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"

/// For trigger volumes that wait for him.
inline bool IsHero(const Collider& collider)
{
    return collider.object().layer() == Layers::Named("Player");
}
