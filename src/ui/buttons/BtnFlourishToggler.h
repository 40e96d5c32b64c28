#pragma once

#include "engine/object/Component.h"
#include "engine/tween/TweenSlot.h"

class CanvasGroup;
class Image;
class Label;

/// Adorns the tab that is open: flourishes beside its name, a line below it.
class BtnFlourishToggler : public Component {
public:
    bool isToggled() const { return _isToggled; }

    /// Without its flourishes the name is faint, or hidden with `hideText`.
    void ToggleFlourish(bool show, float dur, bool hideText, bool showUnderline);
    void SetLabelAlpha(float alpha, float dur, bool isAnimated);
    /// The line stretches for a moment.
    void UnderlineTween();
    /// The same for any line, which must be at rest.
    static Tween Stretch(Transform& line);

    void OnDisable() override;

private:
    friend struct Description<BtnFlourishToggler>;

    Ref<CanvasGroup> _flourishLeft;
    Ref<CanvasGroup> _flourishRight;
    Ref<CanvasGroup> _underline;
    Ref<Label> _label;

    TweenSlot _selectTween;
    bool _isToggled = false;
};

/// Holds two flourishes.
class FlourishRef : public Component {
public:
    Image* flourishLeft() const { return _flourishLeft; }
    Image* flourishRight() const { return _flourishRight; }

private:
    friend struct Description<FlourishRef>;

    Ref<Image> _flourishLeft;
    Ref<Image> _flourishRight;
};
