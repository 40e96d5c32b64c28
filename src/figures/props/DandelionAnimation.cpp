/*
 * Hides the seeds and sets the animator's "impact" trigger when Impact is called; HidePappus can
 * also be called by itself, which removes the seeds without the animation. Nothing here shows them
 * again.
 */
#include "figures/props/DandelionAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"

COMPONENT(DandelionAnimation)
    .needs("dandelionAnimator", &DandelionAnimation::_dandelionAnimator)
    .needs("pappusRenderer", &DandelionAnimation::_pappusRenderer)
    .call("Impact", &DandelionAnimation::Impact)
    .call("HidePappus", &DandelionAnimation::HidePappus);

void DandelionAnimation::Impact()
{
    HidePappus();
    if (_dandelionAnimator)
        _dandelionAnimator->SetTrigger("impact");
}

void DandelionAnimation::HidePappus()
{
    if (_pappusRenderer)
        _pappusRenderer->SetEnabled(false);
}
