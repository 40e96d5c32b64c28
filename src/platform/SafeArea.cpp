#include "engine/canvas/Canvas.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/render/Drawing.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"
#include "platform/BasePlatformSDK.h"
#include "platform/Platform.h"

/// Keeps its rectangle, directly below a canvas, in the part of the screen that the platform calls safe. Trial areas
/// show how that looks on other devices. Code never asks for it, so it has no header.
struct SafeArea : Component {
    static constexpr double REFRESH_FREQUENCY = 1; // real seconds
    static constexpr int DEBUG_AREAS_COUNT = 5;

    void OnCreate() override
    {
        parentCanvas = GetInParents<Canvas>();
        RectTransform::Of(object()).SetAnchors(Vector2(0.5f), Vector2(0.5f));
    }

    void OnUpdate() override
    {
        if (useDebugSafeArea || Time::realNow() - lastRefreshTime <= REFRESH_FREQUENCY)
            return;
        lastRefreshTime = Time::realNow();
        currentSafeArea = DevicesSafeArea();
        RefreshSafeArea();
    }

    void OnLateUpdate() override
    {
        if (!drawSafeArea)
            return;
        margins.Clear();
        Rect safe = GetViewportRect(currentSafeArea);
        AddMargin({0, 0}, {safe.x, safe.yMax()});
        AddMargin({0, 1}, {safe.xMax(), safe.yMax()});
        AddMargin({1, 1}, {safe.xMax(), safe.y});
        AddMargin({1, 0}, {safe.x, safe.y});
        Drawing::OnScreen(margins, glm::scale(Matrix4(1), Vector3(Screen::size(), 1)));
    }

    void AddMargin(Vector2 a, Vector2 b)
    {
        Vector2 from = glm::min(a, b), size = glm::abs(a - b);
        if (size.x >= 0.001f && size.y >= 0.001f)
            margins.AddPicture({from.x, from.y, size.x, size.y}, {0, 0, 1, 1}, nullptr, {1, 0, 1, 0.3f});
    }

    void RefreshSafeArea()
    {
        Rect canvas = parentCanvas ? parentCanvas->pixelRect() : Rect();
        if (currentSafeArea == previousSafeArea && canvas == previousCanvasScreenRect)
            return;
        previousSafeArea = currentSafeArea;
        previousCanvasScreenRect = canvas;

        Rect shares = GetViewportRect(currentSafeArea);
        auto& rect = RectTransform::Of(object());
        rect.SetPivot(Vector2(0.5f));
        rect.SetAnchors({shares.x, shares.y}, {shares.xMax(), shares.yMax()});
        rect.SetOffsetMin(Vector2(0));
        rect.SetOffsetMax(Vector2(0));
        onChange();
    }

    static Rect GetViewportRect(Rect area)
    {
        Vector2 screen = Screen::size();
        return {area.x / screen.x, area.y / screen.y, area.width / screen.x, area.height / screen.y};
    }

    static Rect DevicesSafeArea()
    {
        return Platform::SDK() ? Platform::SDK()->SafeArea()
                               : Rect{0, 0, float(Screen::width()), float(Screen::height())};
    }

    Rect GetDebugSafeArea() const
    {
        int width = Screen::width(), height = Screen::height();
        auto area = [](int x, int y, int w, int h) { return Rect{float(x), float(y), float(w), float(h)}; };
        switch (debugAreaIndex) {
        case 1:
            return area(0, 0, width, height);
        case 2:
            return area(width * 5 / 100, height * 5 / 100, width * 90 / 100, height * 90 / 100);
        case 3:
            return area(width / 4, height / 4, width / 2, height / 2);
        case 4:
            return area(width * 25 / 100, 0, width * 75 / 100, height * 50 / 100);
        default:
            return DevicesSafeArea();
        }
    }

    /// Makes the next trial area that of the whole game, until the device's own has its turn again.
    void TryNextArea()
    {
        debugAreaIndex = (debugAreaIndex + 1) % DEBUG_AREAS_COUNT;
        useDebugSafeArea = drawSafeArea = debugAreaIndex != 0;
        Screen::SetSafeArea({});
        currentSafeArea = GetDebugSafeArea();
        if (useDebugSafeArea)
            Screen::SetSafeArea(currentSafeArea);
        RefreshSafeArea();
    }

    WiredEvent onChange;
    bool drawSafeArea = false;
    bool useDebugSafeArea = false;
    int debugAreaIndex = 0; // 1 to 4; others are the device's own

    Ref<Canvas> parentCanvas;
    double lastRefreshTime = 0;
    Rect currentSafeArea;
    Rect previousSafeArea;
    Rect previousCanvasScreenRect;
    DrawList margins; // in shares of the screen
};

COMPONENT(SafeArea)
    .field("onChange", &SafeArea::onChange)
    .field("drawSafeArea", &SafeArea::drawSafeArea)
    .field("useDebugSafeArea", &SafeArea::useDebugSafeArea)
    .field("debugAreaIndex", &SafeArea::debugAreaIndex)
    .call("RefreshSafeArea", &SafeArea::RefreshSafeArea)
    .call("TryNextArea", &SafeArea::TryNextArea);
