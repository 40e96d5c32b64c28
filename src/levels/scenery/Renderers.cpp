/*
 * Small drawing helpers that work on their own: one passes on a render callback, one sets a mesh's
 * bounds once at the start, and one copies an enabled state each update.
 */
#include "levels/scenery/Renderers.h"

#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"

COMPONENT(OnWillRenderRelay);
COMPONENT(BoundsModifier)
    .needs("meshRenderer", &BoundsModifier::_meshRenderer)
    .field("centerPoint", &BoundsModifier::_centerPoint)
    .field("centerDelta", &BoundsModifier::_centerDelta)
    .field("size", &BoundsModifier::_size)
    .field("sizeDelta", &BoundsModifier::_sizeDelta);
COMPONENT(CopyRendererState)
    .needs("localRenderer", &CopyRendererState::_localRenderer)
    .needs("copyFromRenderer", &CopyRendererState::_copyFromRenderer);

void OnWillRenderRelay::OnWillRender(Camera&)
{
    if (onWillRender.empty())
        Log::Warning("Will trigger OnWillRender, but missing callback " + object().path());
    onWillRender();
}

void BoundsModifier::OnStart()
{
    // Bounds take half the size: 4 with a delta of 2 gives 3 to either side of the centre.
    _meshRenderer->SetBounds({_centerPoint + _centerDelta, (_size + _sizeDelta) / 2.0f});
}

void CopyRendererState::OnUpdate()
{
    // Either renderer may be gone, and then the state is left alone.
    if (_localRenderer && _copyFromRenderer)
        _localRenderer->SetEnabled(_copyFromRenderer->enabled());
}
