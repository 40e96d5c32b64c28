/*
 * Turns completion and progress into light, animation and material values. Each component
 * subscribes to its provider in ManualStart, and its handlers write the new value straight to what
 * is shown. They differ in how they treat a state that was reached before they started: the lamp
 * and the sign take it over at once, the whole picture does so if progress isn't 0, and the single
 * surface waits for the next change. Nothing here stores progress; the providers own it.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/RenderMyCustomPass.h"
#include "engine/render/Renderer.h"
#include "engine/tween/TweenSlot.h"
#include "figures/BaseCharacterAnimation.h"
#include "presentation/PainterlyLightSource.h"

// How the world shows what a tune, or anything else, has achieved. Code never asks for these components, so they have
// no header.

// ---- A lamp of fireflies ----

/// Shines brighter, and its fireflies dance, while something is complete.
struct FireflyPole : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _completable->OnCompleteChanged().Add(this, &FireflyPole::OnChanged);
        // Sets the light without a tween, so that a lamp which is complete from the start shines
        // at full strength right away.
        _lightSource->SetLightIntensity(IntensityWhen(_completable->isComplete()));
        ShowFireflies();
        co_return;
    }

    float IntensityWhen(bool isComplete) const
    {
        return isComplete ? _lightIntensityActive : _lightIntensityStart;
    }

    void OnChanged()
    {
        bool isComplete = _completable->isComplete();
        // Runs from the intensity of the opposite state, not from the one the light has just now:
        // with the defaults 4 to 8 on completion and 8 to 4 when it is undone, each in half a
        // second. This relies on being called for real changes; a call without one would replay
        // the fade.
        _lightTween =
            Tween::Between(_lightSource.get(), IntensityWhen(!isComplete), IntensityWhen(isComplete), 0.5f,
                           [this](float value) { _lightSource->SetLightIntensity(value); })
                .SetEase(Ease::OutCirc)
                .SetOwner(this);
        ShowFireflies();
    }

    void ShowFireflies()
    {
        bool isExcited = _completable->isComplete();
        for (const Ref<BaseCharacterAnimation>& each : _fireFlies)
            if (each) {
                each->SetState("isExcited", isExcited);
                // The flag goes in as a number here: 1 while excited, otherwise 0.
                each->SetMaterialBlockFloat("_Emissive", isExcited);
            }
    }

    Ref<ICompleteStateProvider> _completable;
    Ref<PainterlyLightSource> _lightSource;
    float _lightIntensityStart = 4;
    float _lightIntensityActive = 8;
    std::vector<Ref<BaseCharacterAnimation>> _fireFlies;
    TweenSlot _lightTween;
};

COMPONENT(FireflyPole)
    .needs("completable", &FireflyPole::_completable)
    .needs("lightSource", &FireflyPole::_lightSource)
    .field("lightIntensityStart", &FireflyPole::_lightIntensityStart)
    .field("lightIntensityActive", &FireflyPole::_lightIntensityActive)
    .field("fireFlies", &FireflyPole::_fireFlies);

// ---- A sign ----

/// Dissolves when something completes.
struct DisappearingSignAnimation : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // The trigger is optional; a sign without one simply stays.
        if (!_trigger)
            co_return;
        _trigger->OnComplete().Add(this, &DisappearingSignAnimation::Dissolve);
        if (!_trigger->isComplete())
            co_return;
        // Completed earlier, so there is no fade to watch: the sprites' objects are switched off
        // at once, whereas Dissolve leaves them active and changes only their material value.
        _signAnimator->SetTrigger("dissolve");
        for (const Ref<SpriteRenderer>& each : _signRenderers)
            if (each)
                each->object().SetActive(false);
    }

    void Dissolve()
    {
        _signAnimator->SetTrigger("dissolve");
        // Puts the sprites at the undissolved end right away, before the tween takes them to 1
        // within two seconds.
        Show(0);
        Tween::Between(this, 0.0f, 1.0f, 2, [this](float value) { Show(value); });
    }

    void Show(float dissolved)
    {
        for (const Ref<SpriteRenderer>& each : _signRenderers)
            if (each)
                each->overrides.SetFloat("_Dissolve", dissolved);
    }

    Ref<ICompleteStateProvider> _trigger;
    Ref<Animator> _signAnimator;
    std::vector<Ref<SpriteRenderer>> _signRenderers;
};

COMPONENT(DisappearingSignAnimation)
    .field("trigger", &DisappearingSignAnimation::_trigger)
    .needs("signAnimator", &DisappearingSignAnimation::_signAnimator)
    .field("signRenderers", &DisappearingSignAnimation::_signRenderers);

// ---- Any surface ----

/// Lets a value of a surface follow a progress, from its first change on.
struct RendererMaterialProgressVisual : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // Progress picks a point between the two values: from 2 to 6, a progress of 0.25 gives 3.
        // The renderer is tested at each change, since it may be gone by then. The second argument
        // isn't needed, as the value follows from progress alone.
        _progressProvider->OnProgressChanged().Add(this, [this](float progress, float) {
            if (_renderer)
                _renderer->OwnMaterial().values.SetFloat(_materialProperty,
                                                         Math::Lerp(_fromValue, _toValue, progress));
        });
        co_return;
    }

    Ref<IProgressProvider> _progressProvider;
    Ref<Renderer> _renderer;
    std::string _materialProperty;
    float _fromValue = 0;
    float _toValue = 1;
};

COMPONENT(RendererMaterialProgressVisual)
    .needs("progressProvider", &RendererMaterialProgressVisual::_progressProvider)
    .needs("renderer", &RendererMaterialProgressVisual::_renderer)
    .field("materialProperty", &RendererMaterialProgressVisual::_materialProperty)
    .field("fromValue", &RendererMaterialProgressVisual::_fromValue)
    .field("toValue", &RendererMaterialProgressVisual::_toValue);

// ---- The whole picture ----

/// The same for the last step of each picture, when that has a material. It goes back when this goes.
struct PostProcessMaterialProgress : Component, IOrvanelBehaviour {
    // The material belongs to the render pass and can outlive this component. What is written back
    // is _fromValue, not whatever the material held before, so _fromValue should be its neutral
    // value.
    void OnDestroy() override { Show(0); }

    Routine ManualStart() override
    {
        _progressProvider->OnProgressChanged().Add(this, [this](float progress, float) { Show(progress); });
        // At 0 nothing is written, and the material keeps its own value until the first change.
        if (_progressProvider->progress() != 0)
            Show(_progressProvider->progress());
        co_return;
    }

    void Show(float progress)
    {
        // Asked for anew each time, because the active material may change or be absent; without
        // one the progress is dropped, not kept for later.
        if (Material* material = RenderMyCustomPass::activeMaterial())
            material->values.SetFloat(_materialProperty, Math::Lerp(_fromValue, _toValue, progress));
    }

    Ref<IProgressProvider> _progressProvider;
    std::string _materialProperty;
    float _fromValue = 0;
    float _toValue = 1;
};

COMPONENT(PostProcessMaterialProgress)
    .needs("progressProvider", &PostProcessMaterialProgress::_progressProvider)
    .field("materialProperty", &PostProcessMaterialProgress::_materialProperty)
    .field("fromValue", &PostProcessMaterialProgress::_fromValue)
    .field("toValue", &PostProcessMaterialProgress::_toValue);
