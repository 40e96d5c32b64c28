#pragma once

#include "core/messages/ParkMessages.h"
#include "engine/object/SceneObject.h"

/// Nobody can hide in a thing while a guard of the park around it runs after him. `park` is remembered once found.
inline bool IsHidingPossible(const Component& thing, Ref<IPark>& park)
{
    if (!park)
        park = thing.GetInParents<IPark>();
    return !park || !park->isPlayerVisibleByGuard();
}
