#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/object/Component.h"

#include <map>
#include <vector>

/// Brings the player's pointers and directions to the canvas, and keeps the one current selection. What comes
/// from the devices is handed in through the first group of operations, in the order in which it happens.
class EventSystem : public Component {
public:
    /// The one that is enabled; none without.
    static EventSystem* current();

    // ---- From the devices ----

    // Positions are pixels from the lower left of the screen. Touches have the ids 0 and up, the mouse's
    // buttons -1 (left), -2 (right) and -3 (middle). A mouse moves as -1. A touch is there from its press to
    // its release.
    void MovePointer(int pointerId, Vector2 position);
    void PressPointer(int pointerId, Vector2 position);
    void ReleasePointer(int pointerId, Vector2 position);
    /// The device has gone or the system took the touch away: releases without a click.
    void CancelPointer(int pointerId);
    void Scroll(Vector2 position, Vector2 delta);

    /// The direction that is held now; zero when none. Repeats while it is held.
    void SetMove(Vector2 direction);
    void Submit();
    void Cancel();

    // ---- Selection ----

    SceneObject* selected() const;
    /// Tells the old one, then the new one, within the call; silent when it is selected already. None clears
    /// it. When a handler selects something else, that is told as soon as the handler has returned.
    void Select(SceneObject* object);

    // ---- Hit tests ----

    /// Everything under a point of the screen, the frontmost first.
    static std::vector<RaycastHit> HitTest(Vector2 position);

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnApplicationFocus(bool hasFocus) override;

private:
    using Objects = std::vector<Ref<SceneObject>>;

    struct Pointer {
        PointerEvent event;
        bool isDown = false;
        bool hasLeft = false; // to be forgotten in the next update
        Ref<SceneObject> over;
        Objects entered; // what it is over and all above that
        Objects seen;    // the same, or what it is over in the world
        Objects pressedSeen;
        Ref<SceneObject> pressed; // who heard the press
        Ref<SceneObject> clicked; // who hears the click if it is released there too
        Ref<SceneObject> dragged;
    };

    Pointer& Find(int pointerId, Vector2 position);
    void Hover(Pointer& pointer);
    void Leave(Pointer& pointer);
    void Show(Pointer& pointer, Objects now);
    void Drag(Pointer& pointer);
    void EndPress(Pointer& pointer, bool clicks);
    void SendMove();

    std::map<int, Pointer> _pointers;

    Ref<SceneObject> _selected;
    Ref<SceneObject> _toldSelected; // who heard of it last
    bool _isTelling = false;

    Vector2 _move{0};
    double _nextMove = 0;
};
