/*
 * Keeps a ghost's size and picks the renderers, idle sound and scare sound that belong to it.
 * StartGrowAnimation sets off the animation, a GROWTH_CHANGE event moves the size up one step, and
 * GROWTH_COMPLETE allows the next. _growthReady is the lock between the two; SetGhostGrowth sets a
 * size directly and opens it.
 */
#include "figures/drivers/GhostCharacterAnimation.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"

using Self = GhostCharacterAnimation;

COMPONENT(GhostCharacterAnimation)
    .base<BaseCharacterAnimation>()
    .field("ghostSmallRenderer", &Self::_ghostSmallRenderer)
    .field("ghostSmallShadowRenderer", &Self::_ghostSmallShadowRenderer)
    .field("ghostMediumRenderer", &Self::_ghostMediumRenderer)
    .field("ghostMediumShadowRenderer", &Self::_ghostMediumShadowRenderer)
    .field("ghostLargeRenderer", &Self::_ghostLargeRenderer)
    .field("ghostLargeShadowRenderer", &Self::_ghostLargeShadowRenderer)
    .field("ghostScareSmall", &Self::_ghostScareSmall)
    .field("ghostScareMedium", &Self::_ghostScareMedium)
    .field("ghostScareLarge", &Self::_ghostScareLarge)
    .field("ghostIdleObjectSmall", &Self::_ghostIdleObjectSmall)
    .field("ghostIdleObjectMedium", &Self::_ghostIdleObjectMedium)
    .field("ghostIdleObjectLarge", &Self::_ghostIdleObjectLarge)
    .field("ghostSize", &Self::_ghostSize);

void Self::OnStart()
{
    BaseCharacterAnimation::OnStart();
    ChooseIdleSound();
}

void Self::SetGhostGrowth(GhostSize size)
{
    SetGhostSize(size);
    // A size set from outside must not leave the lock closed by a growth that was cut short.
    _growthReady = true;
}

void Self::SetGhostSize(GhostSize size)
{
    _ghostSize = size;
    const struct {
        GhostSize size;
        MeshRenderer *body, *shadow;
    } bodies[] = {{GhostSize::Small, _ghostSmallRenderer, _ghostSmallShadowRenderer},
                  {GhostSize::Medium, _ghostMediumRenderer, _ghostMediumShadowRenderer},
                  {GhostSize::Large, _ghostLargeRenderer, _ghostLargeShadowRenderer}};
    // Goes through all three sizes, so the old body and shadow go off as the new ones come on; a
    // renderer that isn't set is skipped.
    for (const auto& each : bodies)
        for (MeshRenderer* renderer : {each.body, each.shadow})
            if (renderer)
                renderer->SetEnabled(each.size == size);
    ChooseIdleSound();
}

void Self::ChooseIdleSound()
{
    SceneObject* chosen = _ghostSize == GhostSize::Large    ? _ghostIdleObjectLarge
                          : _ghostSize == GhostSize::Medium ? _ghostIdleObjectMedium
                                                            : _ghostIdleObjectSmall;
    // A size without its own idle object uses the small one. The loop below leaves that on,
    // because it compares with the chosen object and not with the size.
    if (!chosen)
        chosen = _ghostIdleObjectSmall;
    for (SceneObject* each :
         {_ghostIdleObjectSmall.get(), _ghostIdleObjectMedium.get(), _ghostIdleObjectLarge.get()})
        if (each && each != chosen)
            each->SetActive(false);
    if (chosen)
        chosen->SetActive(true);
}

void Self::TriggerScareAudio()
{
    SoundEventEmitter* voice = _ghostSize == GhostSize::Large    ? _ghostScareLarge
                               : _ghostSize == GhostSize::Medium ? _ghostScareMedium
                                                                 : _ghostScareSmall;
    AudioUtils::PlaySound(voice ? voice : _ghostScareSmall.get());
}

void Self::OnAnimationEvent(NAnimationEvent& message)
{
    BaseCharacterAnimation::OnAnimationEvent(message);
    if (message.eventName == "GROWTH_COMPLETE")
        _growthReady = true;
    // One growth gives one step: a small ghost that gets GROWTH_CHANGE twice before
    // GROWTH_COMPLETE ends up medium, not large. Large is turned away here, so the sum below stays
    // within the enum.
    if (message.eventName != "GROWTH_CHANGE" || _ghostSize == GhostSize::Large || !_growthReady)
        return;
    _growthReady = false;
    SetGhostSize(GhostSize(int(_ghostSize) + 1));
}
