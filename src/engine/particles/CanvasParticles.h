#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/render/DrawList.h"

/// Shows the particle system of its object on a canvas. The system adds it by itself.
class CanvasParticles : public Graphic {
public:
    void Paint(CanvasPainter& painter) override;

private:
    DrawList _list;
};
