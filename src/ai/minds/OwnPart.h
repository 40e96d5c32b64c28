#pragma once

#include "engine/object/SceneObject.h"

/// What something in a mind needs of its creature: the part that designers set, else the nearest above. It is remembered
/// once found.
template <class T>
T* OwnPart(const Component& asker, Ref<T>& part)
{
    if (!part)
        part = asker.GetInParents<T>(true);
    return part;
}
