#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/AnimationNames.h"
#include "player/interaction/SimpleGrabableBase.h"

class Animator;
class SoundEventEmitter;
struct ActionEvent;

/// A place that the hero settles into: a seat, a crank. He stays when he lets go of the button; the next press lets
/// him go again.
class GrabOnOffSpot : public SimpleGrabableBase, public IOrvanelBehaviour {
public:
    bool releaseOnInteractEnd() const override { return true; }
    bool keepInteractionPrompt() const override { return true; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

    Routine ManualStart() override;
    void OnUpdate() override;
    void OnDisable() override;

protected:
    std::string animationBool() const override { return _playerAnimBool; }

    /// He settles in, or gets up.
    virtual void TriggerAction();
    // The spot's own animation. States without a name are ignored.
    virtual void StartAnim(const std::string& animBool);
    virtual void StopAnim(const std::string& animBool);
    virtual void ResetAnim();
    virtual void ReleasePlayer();
    virtual void OnInteractBegin(const ActionEvent& press);

    void EndAnimMode() { _isInAnimMode = false; }
    SoundEventEmitter* releaseSound() const { return _releaseSound; }

private:
    friend struct Description<GrabOnOffSpot>;

    void GetUp();

    Ref<Animator> _animator;
    Ref<SceneObject> _standPosition;
    AnimationParameter _playerAnimBool;
    Ref<SoundEventEmitter> _grabSound;
    Ref<SoundEventEmitter> _releaseSound;

    bool _isInAnimMode = false; // he sits here, and has let go of the button
    int64_t _gotUpAt = -1;      // the frame
};
