#pragma once

#include "ui/panels/RootPanel.h"

class Camera;
class CameraRatioRestrictor;

/// Fills the sides of screens that are wider than the main camera's picture. It comes and goes by itself, at once.
class PillarBarsPanel : public RootPanel {
public:
    void Initialise() override;
    void OnLateUpdate() override;

private:
    friend struct Description<PillarBarsPanel>;

    void FitBars(int sideSpace, float scale);

    Ref<RectTransform> _leftBar;
    Ref<RectTransform> _rightBar;
    int _offset = 0; // canvas units that each bar is wider than the space it fills

    Ref<Camera> _cam;
    Ref<CameraRatioRestrictor> _cameraRatioRestrictor;
    bool _isRotated = false; // the bars lie on their sides: their height is what fills the space
    int _curBarWidth = 0;    // pixels
    float _currentScale = 0;
};
