/*
 * Starts tweens on one named value by giving TweenValue a way to read and to write it; both hold
 * `values` by reference, so it must outlive their use.
 */
#include "engine/render/ShaderTweens.h"

Tween ShaderTweens::Float(TweenTarget owner, ShaderValues& values, ValueName name, float end, float duration)
{
    return TweenValue::Start<float>(
        std::move(owner), [&values, name] { return values.Float(name); },
        [&values, name](float value) { values.SetFloat(name, value); }, end, duration);
}

// The type needs its leading colons, since plain Color means this function here.
Tween ShaderTweens::Color(TweenTarget owner, ShaderValues& values, ValueName name, ::Color end,
                          float duration)
{
    return TweenValue::Start<::Color>(
        std::move(owner), [&values, name] { return values.GetColor(name); },
        [&values, name](::Color value) { values.SetColor(name, value); }, end, duration);
}
