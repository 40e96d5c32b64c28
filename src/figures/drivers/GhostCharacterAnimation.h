#pragma once

#include "engine/object/EnumNames.h"
#include "figures/BaseCharacterAnimation.h"

class MeshRenderer;
class SoundEventEmitter;

enum class GhostSize : int { Small = 0, Medium = 1, Large = 2 };

ENUM_NAMES(GhostSize, {GhostSize::Small, "Small"}, {GhostSize::Medium, "Medium"}, {GhostSize::Large, "Large"})

/// A ghost that grows in steps: each size has a body and a voice of its own.
class GhostCharacterAnimation : public BaseCharacterAnimation {
public:
    /// It is of that size now, and may grow again.
    void SetGhostGrowth(GhostSize size);
    void StartGrowAnimation() { SetTrigger("grow"); }
    void TriggerScareAudio();

    void OnStart() override;

protected:
    void OnAnimationEvent(NAnimationEvent& message) override;

private:
    friend struct Description<GhostCharacterAnimation>;

    void SetGhostSize(GhostSize size);
    void ChooseIdleSound();

    Ref<MeshRenderer> _ghostSmallRenderer, _ghostSmallShadowRenderer;
    Ref<MeshRenderer> _ghostMediumRenderer, _ghostMediumShadowRenderer;
    Ref<MeshRenderer> _ghostLargeRenderer, _ghostLargeShadowRenderer;
    // The small one's when there is none.
    Ref<SoundEventEmitter> _ghostScareSmall, _ghostScareMedium, _ghostScareLarge;
    Ref<SceneObject> _ghostIdleObjectSmall, _ghostIdleObjectMedium, _ghostIdleObjectLarge;
    GhostSize _ghostSize = GhostSize::Small;
    bool _growthReady = true;
};
