#pragma once

#include "engine/math/Math.h"
#include "engine/object/Ref.h"

class SceneObject;

/// What a pointer does. Touches have the ids 0 and up; -1 is the left mouse button, the others are below it.
struct PointerEvent {
    int pointerId = -1;
    Vector2 position{0}; // pixels from the lower left of the screen
    Vector2 delta{0};    // since its last event
    Vector2 pressPosition{0};
    Vector2 scrollDelta{0};
    bool isDragging = false;

    /// A finger or the left mouse button: what works controls.
    bool isMain() const { return pointerId >= -1; }
};

enum class MoveDirection { Left, Up, Right, Down };

/// One thing that the pointer is over, with the frontmost first in a list of them.
struct RaycastHit {
    SceneObject* object;
    float distance; // from the camera; 0 on the screen
};

// What components implement to hear of the player's doings. All handlers on an object are told. When the
// object under the pointer has none of the kind, the nearest one above it that has is told. Enter, exit and
// move reach the object under the pointer and all above it.

class IPointerEnterHandler {
public:
    virtual ~IPointerEnterHandler() = default;
    virtual void OnPointerEnter(const PointerEvent& event) = 0;
};

class IPointerExitHandler {
public:
    virtual ~IPointerExitHandler() = default;
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};

class IPointerMoveHandler {
public:
    virtual ~IPointerMoveHandler() = default;
    virtual void OnPointerMove(const PointerEvent& event) = 0;
};

class IPointerDownHandler {
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};

/// Told on the object that was pressed, wherever the pointer is by then.
class IPointerUpHandler {
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

/// Pressed and released on the same object, without a drag between.
class IPointerClickHandler {
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

enum class PointerAct { Enter, Exit, Press, Release };

/// Looks on without taking anything from those above: whatever a finger or the left mouse button does with its object
/// or one below it, on a canvas or, where no canvas is in the way, with a collider in the world.
class IPointerWitness {
public:
    virtual ~IPointerWitness() = default;
    virtual void OnPointerSeen(PointerAct act) = 0;
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& event) = 0;
    virtual void OnEndDrag(const PointerEvent&) {}
};

class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(const PointerEvent& event) = 0;
};

class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;
    virtual void OnSelect() = 0;
};

class IDeselectHandler {
public:
    virtual ~IDeselectHandler() = default;
    virtual void OnDeselect() = 0;
};

// The next ones go to the selected object.

class IMoveHandler {
public:
    virtual ~IMoveHandler() = default;
    virtual void OnMove(MoveDirection direction) = 0;
};

class ISubmitHandler {
public:
    virtual ~ISubmitHandler() = default;
    virtual void OnSubmit() = 0;
};

class ICancelHandler {
public:
    virtual ~ICancelHandler() = default;
    virtual void OnCancel() = 0;
};
