/*
 * Keeps a prompt at its target and turned like the main camera, again at each OnLateUpdate. ShowAt
 * activates the object and GrowTo pops it up; HideSoftly shrinks it, and InternalHide deactivates
 * it once that tween is done.
 */
#include "player/interaction/FloatingPrompt.h"

#include "core/messages/LevelMessages.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"

void FloatingPrompt::ShowAt(SceneObject& target)
{
    _target = &target;
    object().SetActive(true);
    Follow();
}

void FloatingPrompt::HideSoftly()
{
    _target = nullptr; // it may be in somebody's hand already
    Tween::KillAll(transform());
    Tween::Scale(transform(), 0, 0.2f).SetEase(Ease::InBack).OnComplete(this, &FloatingPrompt::InternalHide);
}

void FloatingPrompt::GrowTo(float scale)
{
    Tween::KillAll(transform());
    transform().SetLocalScale(Math::zero);
    Tween::Scale(transform(), scale, 0.35f).SetEase(Ease::OutBack);
}

void FloatingPrompt::InternalHide()
{
    object().SetActive(false);
}

void FloatingPrompt::HideAtUnload()
{
    // InternalHide is virtual, so an override runs here as well: for ButtonPrompt this also
    // empties the ring.
    Messenger::AddPersistentListener<NLevelUnloading, &FloatingPrompt::InternalHide>(this);
    InternalHide();
}

void FloatingPrompt::OnLateUpdate()
{
    Follow();
}

void FloatingPrompt::Follow()
{
    if (_target)
        transform().SetPosition(_target->transform().position());
    if (const Camera* camera = Camera::main())
        transform().SetRotation(camera->transform().rotation());
}
