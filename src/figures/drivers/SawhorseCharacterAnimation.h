#pragma once

#include "engine/object/Component.h"

class Animator;
class OrvanelSkinChanger;

/// The sawhorse with those who saw at it, the hero among them.
class SawhorseCharacterAnimation : public Component {
public:
    /// How deep the saw is, and where in its stroke, both 0 to 1.
    void SetSawState(float depth, float stride);
    /// A piece falls off; the next one lies ready.
    void TriggerBreak(int newSequenceIndex);
    void SetOrvanelEnabled(bool enabled);
    void SetPappaEnabled(bool enabled);
    void SetSawing(bool sawing);
    void SetLogState(int sequenceIndex);

    void OnStart() override;

private:
    friend struct Description<SawhorseCharacterAnimation>;

    Ref<Animator> _sawHorseAnimator;
    Ref<OrvanelSkinChanger> _skinChanger;
};
