#pragma once

#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Layers.h"

class MeshRenderer;
struct NAnimationEvent;

/// Fires a trigger of one animator when the animation of an object reaches a mark.
class AnimationTriggerFromAnimationEvent : public Component {
public:
    void OnStart() override;

protected:
    virtual void OnAnimationEvent(NAnimationEvent& message);

    friend struct Description<AnimationTriggerFromAnimationEvent>;

    Ref<SceneObject> _messageReceiverObject;
    AnimationMark _animationEventName = "animEventName";
    Ref<Animator> _animator;
    AnimationParameter _animatorTrigger = "trigger";
};

/// The same, but only where it stands in a puddle.
class FennickWaterSplashTrigger : public AnimationTriggerFromAnimationEvent {
protected:
    void OnAnimationEvent(NAnimationEvent& message) override;

private:
    friend struct Description<FennickWaterSplashTrigger>;

    LayerMask _groundLayers;
};

/// Gives a surface another chance pattern whenever its clip says so.
class StructureEventListener : public Component {
public:
    void StructureChange();

private:
    friend struct Description<StructureEventListener>;

    Ref<MeshRenderer> _meshRenderer;
};
