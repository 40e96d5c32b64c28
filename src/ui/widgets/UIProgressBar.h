#pragma once

#include "engine/object/SceneObject.h"

class Image;

/// Shows a share, from 0 to 1.
class UIProgressBar : public Component {
public:
    virtual void SetFill(float percentage) = 0;
    void SetActive(bool active) { object().SetActive(active); }
};

/// By how much of a picture is seen.
class UIFillProgressBar : public UIProgressBar {
public:
    void SetFill(float percentage) override;

private:
    friend struct Description<UIFillProgressBar>;

    Ref<Image> _fillingImage;
};

/// By how long something is.
class UIScalingProgressBar : public UIProgressBar {
public:
    void SetFill(float percentage) override;

private:
    friend struct Description<UIScalingProgressBar>;

    Ref<SceneObject> _scalingObject;
    bool _isBarVertical = true;
};
