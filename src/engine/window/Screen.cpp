/*
 * Keeps the size and safe area of the picture for each run, and passes a new size on to the
 * window.
 */
#include "engine/window/Screen.h"

#include "engine/run/PerRun.h"
#include "engine/window/Window.h"

#include <algorithm>

namespace Screen {

struct State {
    int width = 1280, height = 720;
    Rect safeArea;
};

static PerRun<State> state;

int width()
{
    return state->width;
}

int height()
{
    return state->height;
}

Vector2 size()
{
    return {width(), height()};
}

float aspect()
{
    return float(width()) / float(height());
}

Rect safeArea()
{
    // A width of 0 stands for an area that was never set.
    return state->safeArea.width > 0 ? state->safeArea : Rect{0, 0, float(width()), float(height())};
}

void SetSafeArea(Rect area)
{
    state->safeArea = area;
}

void SetSize(int width, int height)
{
    // At least 1 each way, so that `aspect` never divides by 0.
    state->width = std::max(1, width);
    state->height = std::max(1, height);
    Window::SetSize(state->width, state->height);
}

} // namespace Screen
