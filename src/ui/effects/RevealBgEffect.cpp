/*
 * Moves a reveal value between 0, hidden, and 1, fully shown, and hands it to the materials of up
 * to two images. ShowBg and HideBg choose a curve, and Reveal either jumps to the end or runs a
 * tween whose steps go through SetReveal. OnCreate must have given the images their own materials
 * before that.
 */
#include "ui/effects/RevealBgEffect.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"

ASSET(RevealBgCurveSettings)
    .field("revealCurveIn", &RevealBgCurveSettings::_revealCurveIn)
    .field("revealCurveOut", &RevealBgCurveSettings::_revealCurveOut);

COMPONENT(RevealBgEffect)
    .field("blobImage", &RevealBgEffect::_blobImage)
    .field("arrowImage", &RevealBgEffect::_arrowImage)
    .field("settings", &RevealBgEffect::_settings)
    .field("useCustomCurves", &RevealBgEffect::_useCustomCurves)
    .field("revealCurveIn", &RevealBgEffect::_revealCurveIn)
    .showIf("useCustomCurves")
    .field("revealCurveOut", &RevealBgEffect::_revealCurveOut)
    .showIf("useCustomCurves");

// Defined here because the header only declares Material, and destroying the unique_ptrs needs the
// whole type.
RevealBgEffect::RevealBgEffect() = default;
RevealBgEffect::~RevealBgEffect() = default;

void RevealBgEffect::OnCreate()
{
    // Materials of its own, so that no other background moves with it.
    for (Graphic* image : {_blobImage.get(), _arrowImage.get()}) {
        if (!image)
            continue;
        std::unique_ptr<Material> own =
            image->material() ? image->material()->Copy() : std::make_unique<Material>();
        // Has to be asked before SetMaterial, after which the image does have a material.
        if (!image->material())
            own->shader = "Reveal";
        image->SetMaterial(own.get());
        // The image gets a bare pointer and this list owns the material. Moving the unique_ptr
        // doesn't move the material, so the pointer stays valid.
        _materials.push_back(std::move(own));
    }
    SetReveal(0);
}

void RevealBgEffect::OnDisable()
{
    KillBgTween();
}

/// Where an image is on its canvas: lower left corner and size.
static Vector4 AreaOf(const Graphic& image)
{
    const Canvas* canvas = image.canvas();
    if (!canvas)
        return Vector4(0);
    auto corners = image.rectTransform().worldCorners();
    // Opposite corners, in whichever order a turned or mirrored image yields them: (300, 50) and
    // (100, 150) give the corner (100, 50) and the size (200, 100).
    Vector2 a = canvas->transform().ToLocal(corners[0]), b = canvas->transform().ToLocal(corners[2]);
    return Vector4(glm::min(a, b), glm::abs(b - a));
}

void RevealBgEffect::SetReveal(float value)
{
    for (const Ref<Graphic>& image : {_blobImage, _arrowImage}) {
        if (!image)
            continue;
        image->material()->values.SetFloat("_RevealDriver", value);
        // Sent with each step, so the area follows an image that moves or is resized during the
        // tween.
        image->material()->values.SetVector("_RevealArea", AreaOf(*image));
        image->Redraw();
    }
}

void RevealBgEffect::ShowBg(float delay, Delegate<> callback, bool doSkipFadeBg, bool setRevealOnKill)
{
    // HideBg leaves this as it is, so a hide after such a show also jumps to its end when stopped.
    _setRevealOnKill = setRevealOnKill;
    // The curves of the component also serve when no settings are assigned.
    const Curve& curve = _useCustomCurves || !_settings ? _revealCurveIn : _settings->revealCurveIn();
    Reveal(curve, false, delay, std::move(callback), doSkipFadeBg);
}

void RevealBgEffect::HideBg(float delay, Delegate<> callback, bool doSkipFadeBg)
{
    const Curve& curve = _useCustomCurves || !_settings ? _revealCurveOut : _settings->revealCurveOut();
    Reveal(curve, true, delay, std::move(callback), doSkipFadeBg);
}

void RevealBgEffect::Reveal(const Curve& curve, bool isHiding, float delay, Delegate<> callback,
                            bool doSkipFadeBg)
{
    // An empty curve has to leave here, as it has no first or last key to read below.
    if (isFading() || doSkipFadeBg || curve.empty()) {
        KillBgTween();
        // Set after the kill, which may have put the end value of the former move there.
        SetReveal(isHiding ? 0 : 1);
        callback();
        return;
    }
    // A hide is drawn from 0 to 1 as well, and shown the other way round.
    auto seen = [isHiding](float value) { return isHiding ? 1 - value : value; };
    float first = curve.keys().front().value, last = curve.keys().back().value;
    _revealDuration = curve.endTime();
    // Hiding with a curve from 0 to 1 starts at 1 and has 0 as its end value, for KillBgTween to
    // jump to.
    _endValue = seen(last);
    // Shown at once, so the start is right during the delay, too.
    SetReveal(seen(first));
    _bgTween = Tween::Between(this, first, last, _revealDuration,
                              [this, seen](float value) { SetReveal(seen(value)); })
                   .SetDelay(delay)
                   .SetEase(curve)
                   .SetRealTime()
                   .OnComplete(nullptr, std::move(callback));
}

void RevealBgEffect::KillBgTween()
{
    if (!isFading())
        return;
    _bgTween.Kill();
    if (_setRevealOnKill)
        SetReveal(_endValue);
}

void RevealBgEffect::ShowWithNoTween()
{
    // Stopped first, or the next step of the tween would overwrite the value.
    KillBgTween();
    SetReveal(1);
}

void RevealBgEffect::HideWithNoTween()
{
    KillBgTween();
    SetReveal(0);
}
