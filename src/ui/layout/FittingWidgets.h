#pragma once

#include "engine/event/Listening.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/run/RoutineSlot.h"

class Label;
class RichText;
struct NScreenRatioChanged;

// Components that size their own rectangle so that its content can be read on screens of any shape.

/// As large as a text comes out, but not below a minimum.
class ContentFitText : public Component {
public:
    void Resize();

    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<ContentFitText>;

    void OnTextChanged(RichText& text);
    Routine FitWhenLaidOut();

    Ref<Label> _text;
    bool _fitWidth = true;
    bool _fitHeight = false;
    Vector2 _minimumSize{-1}; // none where it is 0 or less
    Listening _whileEnabled;
};

/// Smaller on screens that are narrower than the one it was designed for.
class ContentRatioScaler : public Component {
public:
    /// Without a message, to the present size.
    void UpdateScale(const NScreenRatioChanged* message = nullptr);

    void OnEnable() override;
    void OnStart() override { UpdateScale(); }
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<ContentRatioScaler>;

    void OnScreenRatioChanged(NScreenRatioChanged& message);

    Vector2 _aspectRatio{16, 9};
    Listening _whileEnabled;
};

/// Smaller when what is directly below it stacks too high.
class ScaleToKeepWithinSize : public Component {
public:
    void ScaleToFit();

    void OnEnable() override { ScaleToFit(); }

private:
    friend struct Description<ScaleToKeepWithinSize>;

    int _prefferedHeight = 1000;
    float _minScale = 0.5f;
};

/// Smaller where it would stand out of the visible part of the canvas, such as the bubble of somebody who
/// speaks at its edge. It shrinks towards its pivot.
class RectFitWithinView : public Component {
public:
    /// In the next frame, when its new content has found its place.
    void FitWithinView();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<RectFitWithinView>;

    Routine Fit();

    bool _fitWhenEnabled = false;
    Vector2 _screenSize{0}; // pixels
    RoutineSlot _fitRoutine;
};
