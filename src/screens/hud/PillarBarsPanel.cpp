/*
 * Keeps two bars as wide as the space beside the main camera's picture. Each late update finds the
 * camera's restrictor, sizes the bars if they are needed, and then shows or hides the panel if its
 * state differs.
 */
#include "screens/hud/PillarBarsPanel.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "ui/layout/CameraRatioRestrictor.h"

COMPONENT(PillarBarsPanel)
    .base<RootPanel>()
    .needs("leftBar", &PillarBarsPanel::_leftBar)
    .needs("rightBar", &PillarBarsPanel::_rightBar)
    .field("offset", &PillarBarsPanel::_offset);

void PillarBarsPanel::Initialise()
{
    RootPanel::Initialise();
    // The w of an unturned rotation is 1 or -1, so anything clearly smaller means turned. Only the
    // left bar is tested, and the answer is used for both.
    _isRotated = std::abs(_leftBar->transform().localRotation().w) <= 0.999999f;
}

void PillarBarsPanel::OnLateUpdate()
{
    if (!isInitialised())
        return;
    if (_cam != Camera::main()) { // each level brings its own, and the main menu's fills the screen
        _cam = Camera::main();
        _cameraRatioRestrictor = _cam ? _cam->Get<CameraRatioRestrictor>() : nullptr;
    }
    auto* canvas = Get<Canvas>();
    if (!canvas)
        return;

    bool isNeeded = _cameraRatioRestrictor && _cameraRatioRestrictor->showBars();
    if (isNeeded)
        FitBars(_cameraRatioRestrictor->sideSpace(), canvas->scaleFactor());
    // During an animation nothing is started; the next update compares again.
    if (isNeeded == isShowing() || isAnimating())
        return;
    if (isNeeded)
        ShowForced();
    else
        HideForced();
}

void PillarBarsPanel::FitBars(int sideSpace, float scale)
{
    // Pixels become canvas units: 240 pixels at scale 2 with offset 4 give 240 / 2 + 4 = 124.
    // Nothing is written while both inputs stay the same.
    if (sideSpace == _curBarWidth && scale == _currentScale)
        return;
    _curBarWidth = sideSpace;
    _currentScale = scale;
    for (const Ref<RectTransform>& bar : {_leftBar, _rightBar}) {
        Vector2 size = bar->sizeDelta();
        (_isRotated ? size.y : size.x) = float(sideSpace) / scale + float(_offset);
        bar->SetSizeDelta(size);
    }
}
