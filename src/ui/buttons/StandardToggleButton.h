#pragma once

#include "engine/tween/TweenSlot.h"
#include "ui/buttons/StandardButton.h"

/// Is on or off, and shows it with a mark that comes and goes.
class StandardToggleButton : public StandardButton {
public:
    bool isOn() const { return _isOn; }
    /// Without showing it.
    void Set(bool value) { _isOn = value; }
    /// Sets it and shows it.
    void ToggleGraphic(bool isOn);

    void Initialise() override;

protected:
    void OnClick() override;

private:
    friend struct Description<StandardToggleButton>;

    void OnScaled();
    void ReEnable();

    bool _isOn = false;
    Ref<Graphic> _graphic;
    bool _shouldFade = false;
    bool _shouldScale = false;
    float _transitionDuration = 0.5f;

    Vector2 _oriScale{1};
    TweenSlot _fadeTween;
    TweenSlot _scaleTween;
};
