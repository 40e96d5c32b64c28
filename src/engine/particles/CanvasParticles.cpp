/*
 * Hands the particle system's pictures to the canvas painter, refilling one list at each paint in
 * the object's own units; without an enabled system it paints nothing.
 */
#include "engine/particles/CanvasParticles.h"

#include "engine/canvas/CanvasPainter.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(CanvasParticles).base<Graphic>();

void CanvasParticles::Paint(CanvasPainter& painter)
{
    auto* particles = Get<ParticleSystem>();
    if (!particles || !particles->enabled())
        return;
    _list.Clear();
    particles->Fill(_list, Matrix4(1), Math::right, Math::up);
    painter.Add(_list);
}
