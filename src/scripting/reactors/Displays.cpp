/*
 * Mirrors states kept elsewhere onto the screen. The progress half subscribes to a provider and
 * passes each new value to Show, which the derived types turn into a bar's scale or a global
 * shader number. The command half listens to reference assets whose change event carries no value,
 * so the handler reads the wanted state back from the asset. It kills its running tween first,
 * then sets or animates the scale or the visibility.
 */
#include "core/contracts/Contracts.h"
#include "core/save/Guid.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/render/ShaderValues.h"
#include "engine/tween/TweenSlot.h"
#include "scripting/ElementReferences.h"

// What shows a state without owning it. Code never asks for these components, so they have no header.

// ---- Progress ----

/// Does something with a progress whenever it changes, and once at the start.
struct ProgressDisplay : Component {
    void OnStart() override
    {
        // Without a provider nothing is subscribed, and the display keeps the look it has in the
        // scene.
        if (!_progressPorvider)
            return;
        _progressPorvider->OnProgressChanged().Add(this, [this](float progress, float) { Show(progress); });
        Show(_progressPorvider->progress());
    }

    virtual void Show(float progress) = 0;

    Ref<IProgressProvider> _progressPorvider;
};

COMPONENT(ProgressDisplay).field("progressPorvider", &ProgressDisplay::_progressPorvider);

/// Stretches an object from nothing to its full width.
struct ProgressBar : ProgressDisplay {
    void Show(float progress) override
    {
        // The progress becomes the x scale as it is: 0.25 gives a quarter of the width, and a
        // value above 1 would stretch past the full width because nothing clamps it here.
        if (_scalingObject)
            _scalingObject->transform().SetLocalScale({progress, 1, 1});
        // The comparisons are exact, so 0.999 doesn't count as full. The object switched here is
        // the component's own, and a later Show with a value in between switches it on again.
        object().SetActive(!(progress == 0 && _hideIfEmpty) && !(progress == 1 && _hideIfFull));
    }

    Ref<SceneObject> _scalingObject;
    bool _hideIfFull = false;
    bool _hideIfEmpty = false;
};

COMPONENT(ProgressBar)
    .base<ProgressDisplay>()
    .needs("scalingObject", &ProgressBar::_scalingObject)
    .field("hideIfFull", &ProgressBar::_hideIfFull)
    .field("hideIfEmpty", &ProgressBar::_hideIfEmpty);

/// Hands a progress to all shaders.
struct ProgressShaderProperty : ProgressDisplay {
    // The value is global: two of these with the same property name overwrite each other.
    void Show(float progress) override { ShaderValues::global().SetFloat(_propertyName, progress); }

    void OnDisable() override
    {
        // A global value outlives this object, so without the reset the shaders would go on using
        // the last progress.
        if (_resetOnDisable)
            Show(_resetValue);
    }

    std::string _propertyName;
    bool _resetOnDisable = true;
    float _resetValue = 0;
};

COMPONENT(ProgressShaderProperty)
    .base<ProgressDisplay>()
    .field("propertyName", &ProgressShaderProperty::_propertyName)
    .field("resetOnDisable", &ProgressShaderProperty::_resetOnDisable)
    .field("resetValue", &ProgressShaderProperty::_resetValue);

// ---- Parts of the screen that code scales and shows by an asset; they move while the game is paused, too ----

struct ScaleByCmd : Component {
    void OnStart() override
    {
        // The scene's scale is the base for resets and also the first "last scale", so a first
        // additive change builds on it. The z scale isn't remembered; resets put it at 1.
        _lastScale = transform().localScale();
        _oriScaleX = _lastScale.x;
        _oriScaleY = _lastScale.y;
        _scaleElementReference->OnValueChanged.Add(this, &ScaleByCmd::OnValueChanged);
    }

    // The extra scale is added, not multiplied. From a scene scale of 1 in x, an extra 0.5 leads
    // to 1.5; the same change again leads to 2 if it is additive, and to 1.5 again if it isn't.
    void OnValueChanged()
    {
        const ScaleElementReference& wanted = *_scaleElementReference;
        _scaleTween.Kill();
        // Jumping to a known scale first keeps an interrupted tween from leaving a halfway scale
        // as the base of an additive change. A reset doesn't end the method: the extra scale still
        // goes on top of the original one.
        if (wanted.reset())
            transform().SetLocalScale({_oriScaleX, _oriScaleY, 1});
        else // the change before is over at once
            transform().SetLocalScale(_lastScale);

        Vector3 from = wanted.additive() ? transform().localScale() : Vector3(_oriScaleX, _oriScaleY, 1);
        _lastScale = from + wanted.xtraScale();
        if (!wanted.animate())
            transform().SetLocalScale(_lastScale);
        else if (object().activeInHierarchy())
            _scaleTween = Tween::Scale(transform(), _lastScale, _animDuration)
                              .SetDelay(_animDelay)
                              .SetEase(_tweenEase)
                              .SetRealTime();
    }

    Ref<ScaleElementReference> _scaleElementReference;
    Ease _tweenEase = Ease::InOutBack;
    float _animDuration = 0.6f; // seconds
    float _animDelay = 0;
    float _oriScaleX = 1, _oriScaleY = 1;
    Vector3 _lastScale{1}; // where the last change led
    TweenSlot _scaleTween;
};

COMPONENT(ScaleByCmd)
    .needs("scaleElementReference", &ScaleByCmd::_scaleElementReference)
    .field("tweenEase", &ScaleByCmd::_tweenEase)
    .field("animDuration", &ScaleByCmd::_animDuration)
    .field("animDelay", &ScaleByCmd::_animDelay);

/// Fades when there is a canvas group beside it.
struct ToggleByCmd : Component {
    void OnStart() override
    {
        // Without a canvas group there is nothing to fade, and changes switch the object at once
        // even when they ask for animation.
        _cG = Get<CanvasGroup>();
        _toggleElementReference->OnValueChanged.Add(this, &ToggleByCmd::OnValueChanged);
        // The start goes by _initialVisiblity; the reference is first read when it next changes.
        ResetVisibility();
    }

    void ResetVisibility()
    {
        // The flag converts to an alpha of 1 or 0.
        if (_cG)
            _cG->SetAlpha(_initialVisiblity);
        object().SetActive(_initialVisiblity);
    }

    void OnValueChanged()
    {
        const ToggleElementReference& wanted = *_toggleElementReference;
        _fade.Kill();
        // A reset gives the starting point and the wanted state then follows. With
        // _initialVisiblity false, a reset that shows with animation sets alpha 0 and fades up
        // from there.
        if (wanted.reset())
            ResetVisibility();
        if (wanted.animate() && _cG)
            return Fade(wanted.show());
        if (_cG)
            _cG->SetAlpha(wanted.show()); // a fade may have left it invisible
        object().SetActive(wanted.show());
    }

    void Fade(bool show)
    {
        // An inactive object isn't drawn, so it has to be active before a fade in. A fade out
        // needs it active to the end, which is why switching it off waits for the tween to
        // complete.
        if (show)
            object().SetActive(true);
        _fade = Tween::Fade(*_cG, show, _animDuration).SetEase(_tweenEase).SetRealTime();
        if (!show)
            _fade->OnComplete(this, [this] { object().SetActive(false); });
    }

    Ref<ToggleElementReference> _toggleElementReference;
    Ease _tweenEase = Ease::OutCubic;
    float _animDuration = 0.6f; // seconds
    bool _initialVisiblity = false;
    Ref<CanvasGroup> _cG;
    TweenSlot _fade;
};

COMPONENT(ToggleByCmd)
    .needs("toggleElementReference", &ToggleByCmd::_toggleElementReference)
    .field("tweenEase", &ToggleByCmd::_tweenEase)
    .field("animDuration", &ToggleByCmd::_animDuration)
    .field("initialVisiblity", &ToggleByCmd::_initialVisiblity);
