/*
 * Limits the camera's picture to a range of shapes and lays the canvas over what remains. The
 * restrictor watches the screen size and writes the camera's viewport; the fitter compares that
 * viewport with the one it used last, moves the canvas anchors to match and announces the size in
 * use. The viewport and the restrictor's pixel sizes are all that links the two.
 */
#include "ui/layout/CameraRatioRestrictor.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"

COMPONENT(CameraRatioRestrictor)
    .field("minRatioLandscape", &CameraRatioRestrictor::_minRatioLandscape)
    .field("maxRatioLandscape", &CameraRatioRestrictor::_maxRatioLandscape)
    .field("minRatioPortrait", &CameraRatioRestrictor::_minRatioPortrait)
    .field("maxRatioPortrait", &CameraRatioRestrictor::_maxRatioPortrait);

COMPONENT(CanvasCameraFitter)
    .needs("canvas", &CanvasCameraFitter::_canvas)
    .field("canvasRectTransform", &CanvasCameraFitter::_canvasRectTransform);

void CameraRatioRestrictor::OnStart()
{
    _camera = Get<Camera>();
    // The camera's own viewport has to be saved before the first update overwrites it, as
    // `OnDestroy` puts it back.
    if (_camera)
        _camRect = _camera->viewport;
    OnUpdate();
}

void CameraRatioRestrictor::OnUpdate()
{
    if (_screenSize == Screen::size())
        return;
    _screenSize = Screen::size();
    // A screen without width or height would lead to a division by zero below, so the last picture
    // stays until there is a real size again.
    if (_screenSize.x > 0 && _screenSize.y > 0)
        OnAspectChanged();
}

void CameraRatioRestrictor::OnDestroy()
{
    if (_camera)
        _camera->viewport = _camRect;
}

void CameraRatioRestrictor::OnAspectChanged()
{
    if (!_camera)
        return;
    float screen = _screenSize.x / _screenSize.y;
    Vector2 least = screen > 1 ? _minRatioLandscape : _minRatioPortrait;
    Vector2 most = screen > 1 ? _maxRatioLandscape : _maxRatioPortrait;
    _camAspect = screen < least.x / least.y ? least.x / least.y : std::min(screen, most.x / most.y);

    // Too wide a screen has bars at both sides, too high a one only above.
    Rect picture{0, 0, 1, 1};
    // On a 2560 x 1080 screen the shape is 2.37 against at most 17:9 = 1.89, so the picture takes
    // about 0.8 of the width and starts at 0.1. On 1280 x 1024 it is 1.25 against at least 4:3, so
    // the height becomes 0.94. Within the range the second branch gives exactly 1.
    if (screen > _camAspect) {
        picture.width = _camAspect / screen;
        picture.x = (1 - picture.width) / 2;
    } else {
        picture.height = screen / _camAspect;
    }
    _camera->viewport = picture;

    _camScreenWidth = int(picture.width * _screenSize.x);
    _camScreenHeight = int(picture.height * _screenSize.y);
    _showPillar = Vector2(_camScreenWidth, _camScreenHeight) != _screenSize;
    if (_showPillar)
        _sideSpace = (int(_screenSize.x) - _camScreenWidth) / 2;
}

// ---- The canvas ----

void CanvasCameraFitter::OnCreate()
{
    SceneSingleton::OnCreate();
    // Questions can arrive before `OnStart` has measured the canvas; the answer may then be zero,
    // and whoever asks must expect that.
    Messenger::AddPersistentListener<QScreenSizeFromCanvas, &CanvasCameraFitter::OnScreenSizeQuery>(this);
}

void CanvasCameraFitter::OnStart()
{
    if (!_canvas)
        return;
    if (!_canvasRectTransform)
        _canvasRectTransform = &RectTransform::Of(_canvas->object());
    _curCanvasPixelSize = _canvas->pixelRect().size();
    UpdateCanvas();
}

void CanvasCameraFitter::OnLateUpdate()
{
    if (!_canvas)
        return;
    _curCanvasPixelSize = _canvas->pixelRect().size();
    Camera* camera = Camera::main(); // each level brings its own
    if (_curCanvasPixelSize != _prevCanvasPixelsize || _canvas->scaleFactor() != _currentScale ||
        (camera && camera->viewport != _picture))
        UpdateCanvas();
}

void CanvasCameraFitter::UpdateCanvas()
{
    Camera* camera = Camera::main();
    // Returning before the new values are stored leaves the difference in place, so `OnLateUpdate`
    // tries again until there is a camera.
    if (!camera || !_canvas || !_canvasRectTransform)
        return;
    _prevCanvasPixelsize = _curCanvasPixelSize;
    _currentScale = _canvas->scaleFactor();
    _picture = camera->viewport;
    // Viewport and anchors are both shares from 0 to 1, so they carry over without conversion.
    _canvasRectTransform->SetAnchors({_picture.x, _picture.y}, {_picture.xMax(), _picture.yMax()});
    Messenger::Dispatch(NScreenRatioChanged{.size = UsedSize()});
}

Vector2 CanvasCameraFitter::UsedSize() const
{
    Camera* camera = Camera::main();
    auto* restrictor = camera ? camera->Get<CameraRatioRestrictor>() : nullptr;
    // With a restrictor the bars are left out of the size; otherwise the whole canvas counts.
    return restrictor ? Vector2(restrictor->GetScreenWidth(), restrictor->GetScreenHeight())
                      : _curCanvasPixelSize;
}

void CanvasCameraFitter::OnScreenSizeQuery(QScreenSizeFromCanvas& query)
{
    query.size = UsedSize();
}
