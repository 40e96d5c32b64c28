#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "engine/math/Math.h"

class Camera;
class Canvas;
class RectTransform;
struct QScreenSizeFromCanvas;

/// Beside the main camera: keeps its picture within a range of shapes on any screen, with bars where it ends.
class CameraRatioRestrictor : public Component {
public:
    bool showBars() const { return _showPillar; }
    int sideSpace() const { return _sideSpace; } // pixels on each side
    float GetAspect() const { return _camAspect; }
    float GetScreenWidth() const { return float(_camScreenWidth); }
    float GetScreenHeight() const { return float(_camScreenHeight); }

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    friend struct Description<CameraRatioRestrictor>;

    void OnAspectChanged();

    // Width and height of the narrowest and the widest picture.
    Vector2 _minRatioLandscape{4, 3}, _maxRatioLandscape{17, 9};
    Vector2 _minRatioPortrait{3, 4}, _maxRatioPortrait{9, 17};

    Ref<Camera> _camera;
    Rect _camRect; // the camera's own
    Vector2 _screenSize{0};
    int _camScreenWidth = 0, _camScreenHeight = 0;
    float _camAspect = 1;
    bool _showPillar = false;
    int _sideSpace = 0;
};

/// Fits the canvas to the camera's picture and tells its size.
class CanvasCameraFitter : public SceneSingleton<CanvasCameraFitter> {
public:
    Vector2 curCanvasPixelSize() const { return _curCanvasPixelSize; }
    void UpdateCanvas();

    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    friend struct Description<CanvasCameraFitter>;

    void OnScreenSizeQuery(QScreenSizeFromCanvas& query);
    Vector2 UsedSize() const;

    Ref<Canvas> _canvas;
    Ref<RectTransform> _canvasRectTransform; // what is fitted: the canvas's own unless set
    Vector2 _curCanvasPixelSize{0};
    Vector2 _prevCanvasPixelsize{0};
    float _currentScale = 0;
    Rect _picture; // the camera's, at the last fit
};
