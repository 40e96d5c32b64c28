/*
 * Publishes one object's world position to the global shader values at every update, under the
 * name _GlobalClipPos, with w at 0.
 */
#include "player/aids/SetPlayerClipPos.h"

#include "engine/object/Describe.h"
#include "engine/render/ShaderValues.h"

COMPONENT(SetPlayerClipPos).field("clipPosObject", &SetPlayerClipPos::_clipPosObject);

void SetPlayerClipPos::OnUpdate()
{
    static const ValueName clipPos("_GlobalClipPos");
    const SceneObject& seen = _clipPosObject ? *_clipPosObject : object();
    ShaderValues::global().SetVector(clipPos, Vector4(seen.transform().position(), 0));
}
