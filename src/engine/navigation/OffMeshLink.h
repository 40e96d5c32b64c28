#pragma once

#include "engine/assets/AuthoredNames.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Component.h"

/// A hand-placed way between two places that no ground joins. Its ends are in the object's own space.
class OffMeshLink : public Component {
public:
    void SetEnds(Vector3 start, Vector3 end, float width);
    /// Puts the link where the object is now.
    void UpdateLink();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<OffMeshLink>;

    Vector3 _start{0}, _end{0, 0, 1};
    float _width = 0;
    float _cost = 1;
    bool _isBidirectional = true;
    AreaName _area = "Walkable";

    int _handle = 0;
};
