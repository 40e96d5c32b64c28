#pragma once

#include "core/bus/Messenger.h"
#include "engine/object/Component.h"

class Canvas;
struct QInspirationBarPosition;

/// A canvas in the world has come into view; none when one has gone.
struct NCanvasVisibility : IMessage {
    Canvas* canvas = nullptr;
};

/// Tells of the canvas on its object.
class CanvasShowNotifier : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

/// Knows where in the world the bar of the HUD is, so that notes can fly there.
class InspirationPosNotifier : public Component {
public:
    void OnCreate() override;

private:
    void OnQueryPosition(QInspirationBarPosition& query);
};
