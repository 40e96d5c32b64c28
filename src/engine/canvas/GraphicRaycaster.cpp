#include "engine/canvas/GraphicRaycaster.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

COMPONENT(GraphicRaycaster);

void GraphicRaycaster::Raycast(Vector2 screenPoint, std::vector<RaycastHit>& hits) const
{
    if (Canvas* canvas = Get<Canvas>())
        canvas->HitTest(screenPoint, hits);
}
