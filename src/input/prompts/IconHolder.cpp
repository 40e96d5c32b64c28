/*
 * Empties the holder at once, last child first, then clones the template into it.
 */
#include "input/prompts/IconHolder.h"

#include "engine/object/SceneObject.h"

SceneObject* FillIconHolder(SceneObject& holder, const SceneObject* icon)
{
    while (!holder.children().empty())
        DestroyNow(holder.children().back());
    return icon ? &Clone(*icon, &holder) : nullptr;
}
