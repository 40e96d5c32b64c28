#pragma once

#include "engine/render/ShaderValues.h"
#include "engine/tween/Tween.h"

/// Moves a named shader value: a material's, a renderer's overrides, or a global one. `owner` is what holds
/// the values; none for the global ones.
namespace ShaderTweens {
Tween Float(TweenTarget owner, ShaderValues& values, ValueName name, float end, float duration);
Tween Color(TweenTarget owner, ShaderValues& values, ValueName name, ::Color end, float duration);
} // namespace ShaderTweens
