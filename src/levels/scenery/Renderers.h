#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"

class MeshRenderer;
class Renderer;

// Small helpers for what is drawn.

/// Tells whenever its object is about to be drawn.
class OnWillRenderRelay : public Component {
public:
    Event<> onWillRender;

    void OnWillRender(Camera&) override;
};

/// Says how large a mesh is that a shader moves, so that it isn't left out while it can be seen.
class BoundsModifier : public Component {
public:
    void OnStart() override;

private:
    friend struct Description<BoundsModifier>;

    Ref<MeshRenderer> _meshRenderer;
    Vector3 _centerPoint{0}; // in the world
    Vector3 _centerDelta{0};
    Vector3 _size{0};
    Vector3 _sizeDelta{0};
};

/// Shows one renderer exactly while another one is on.
class CopyRendererState : public Component {
public:
    void OnUpdate() override;

private:
    friend struct Description<CopyRendererState>;

    Ref<Renderer> _localRenderer;
    Ref<Renderer> _copyFromRenderer;
};
