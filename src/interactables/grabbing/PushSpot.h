#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/AnimationNames.h"
#include "player/interaction/SimpleGrabableBase.h"
#include "scripting/CompleteState.h"

class Animator;
class SoundEventEmitter;

/// What the hero topples by holding the button long enough: a trunk, a stone. It stays fallen.
class PushSpot : public SimpleGrabableBase, public CompleteState, public ISaveable, public IOrvanelBehaviour {
public:
    bool CanInteract(IInteractor& interactor) override;
    bool releaseOnInteractEnd() const override { return true; }
    bool keepInteractionPrompt() const override { return true; }
    std::string completeAnimationTrigger() const override { return _completeAnimationTrigger; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

    Routine ManualStart() override;
    void OnUpdate() override;

protected:
    std::string animationBool() const override { return _animationBool; }

private:
    friend struct Description<PushSpot>;

    void SetState(bool isPushed, bool isAnimated);
    const SceneObject* NearestStandPosition(Vector3 position);
    bool isMirroring() const { return _animator && !_useMirroredAnimBool.empty(); }

    Ref<Animator> _animator;
    float _pushTime = 0;      // seconds
    float _overrideSpeed = 0; // that the hero shows meanwhile
    AnimationParameter _animationBool = "isPushing";
    AnimationParameter _completeAnimationTrigger; // of the hero, when it falls
    Ref<SceneObject> _standPosition;
    std::vector<Ref<SceneObject>> _standPositions; // further ones
    AnimationParameter _useMirroredAnimBool;       // true while he pushes from a further one
    Ref<SoundEventEmitter> _pushingSound;
    Ref<SoundEventEmitter> _tippingSound;

    double _grabTime = -1; // -1 while nobody pushes
};
