#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <vector>

struct RaycastHit;

/// Lets the pointer hit the graphics of the canvas on its object.
class GraphicRaycaster : public Component {
public:
    /// Adds what is at a point of the screen, the frontmost first; also while it is disabled.
    void Raycast(Vector2 screenPoint, std::vector<RaycastHit>& hits) const;
};
