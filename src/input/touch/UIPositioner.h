#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

#include <array>

/// Puts its rectangle at a corner, an edge or the middle of its canvas when it starts.
class UIPositioner : public Component {
public:
    enum class screenPos : int {
        topLeft,
        topCenter,
        topRight,
        centerLeft,
        centerCenter,
        centerRight,
        bottomLeft,
        bottomCenter,
        bottomRight
    };

    /// From the middle of a rectangle with these corners: bottom-left, top-left, top-right, bottom-right.
    Vector2 GetAnchor(const std::array<Vector3, 4>& corners) const;

    void OnStart() override;

private:
    friend struct Description<UIPositioner>;

    screenPos _screenPos = screenPos::topLeft;
    Vector2 _relativePosition{0};
};

ENUM_NAMES(UIPositioner::screenPos, {UIPositioner::screenPos::topLeft, "topLeft"},
           {UIPositioner::screenPos::topCenter, "topCenter"}, {UIPositioner::screenPos::topRight, "topRight"},
           {UIPositioner::screenPos::centerLeft, "centerLeft"},
           {UIPositioner::screenPos::centerCenter, "centerCenter"},
           {UIPositioner::screenPos::centerRight, "centerRight"},
           {UIPositioner::screenPos::bottomLeft, "bottomLeft"},
           {UIPositioner::screenPos::bottomCenter, "bottomCenter"},
           {UIPositioner::screenPos::bottomRight, "bottomRight"})

/// Switches on what only a touch screen needs.
class ShowIfMobile : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<ShowIfMobile>;

    Ref<SceneObject> _objectToShow;
};
