/*
 * Changes colour channels through ChangeColour, the one place that knows how a thing holds its
 * colour. Each setter passes it a small function that clamps the new values and writes them into
 * the colour.
 */
#pragma once

#include "engine/math/Math.h"

/// Sets single channels of whatever has a colour, on a canvas or in the world. Values are kept within 0 to 1.
namespace ColourExtender {
template <class Thing, class Change>
void ChangeColour(Thing& thing, Change change)
{
    // Chosen at compile time, so a type needs just one of the two forms. With SetColor, a copy is
    // changed and handed back; otherwise the public member is changed in place.
    if constexpr (requires { thing.SetColor(Color()); }) {
        Color color = thing.color();
        change(color);
        thing.SetColor(color);
    } else {
        change(thing.color);
    }
}

template <class Thing>
void SetRed(Thing& thing, float value)
{
    ChangeColour(thing, [value](Color& color) { color.r = Math::Clamp01(value); });
}

template <class Thing>
void SetGreen(Thing& thing, float value)
{
    ChangeColour(thing, [value](Color& color) { color.g = Math::Clamp01(value); });
}

template <class Thing>
void SetBlue(Thing& thing, float value)
{
    ChangeColour(thing, [value](Color& color) { color.b = Math::Clamp01(value); });
}

template <class Thing>
void SetAlpha(Thing& thing, float value)
{
    ChangeColour(thing, [value](Color& color) { color.a = Math::Clamp01(value); });
}

template <class Thing>
void SetRgba(Thing& thing, float r, float g, float b, float a)
{
    ChangeColour(thing, [=](Color& color) {
        color = {Math::Clamp01(r), Math::Clamp01(g), Math::Clamp01(b), Math::Clamp01(a)};
    });
}

template <class Thing>
void SetRgb(Thing& thing, float r, float g, float b)
{
    ChangeColour(thing, [=](Color& color) {
        // The right side is built before the assignment, so the alpha is still the old one.
        color = {Math::Clamp01(r), Math::Clamp01(g), Math::Clamp01(b), color.a};
    });
}
} // namespace ColourExtender
