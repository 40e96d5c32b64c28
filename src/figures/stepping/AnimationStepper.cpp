/*
 * Advances animators by hand and shares out the steps of a frame among all steppers through
 * budget. OnEnable gathers the figures and stops their animators; Step collects time and decides
 * whether to play, wait or skip; Play moves the figures and counts the visible ones. A stepper
 * that waits leaves its collected time in _stepping for a later step.
 */
#include "figures/stepping/AnimationStepper.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "figures/stepping/RenderExistingSkeletonMesh.h"
#include "levels/culling/CullingSystem.h"

#include <algorithm>

COMPONENT(AnimationStepper)
    .needs("anims", &AnimationStepper::_anims)
    .field("framerate", &AnimationStepper::_framerate)
    .field("maxFrameSkip", &AnimationStepper::_maxFrameSkip)
    .field("isOrvanel", &AnimationStepper::_isOrvanel);

static constexpr float FULL_DISABLE_TIME = 10; // real seconds out of sight until nothing happens any more
static constexpr int MAX_STEPS_PER_FRAME = 2;
static constexpr float MAX_DELAY = 0.175f;

/// The figures that have moved in a frame, counted over all steppers.
struct StepBudget {
    int globalStepsPerFrame = 0;
    int64_t globalStepsFrameCount = -1;
    bool globalHadZeroOrOneStepLastFrame = false;

    void Follow(int64_t frame)
    {
        // Only the first stepper to get here in a frame goes on; it closes the count of the last
        // frame that was followed.
        if (std::exchange(globalStepsFrameCount, frame) == frame)
            return;
        globalHadZeroOrOneStepLastFrame = globalStepsPerFrame < MAX_STEPS_PER_FRAME;
        globalStepsPerFrame = 0;
    }

    bool isLeft() const
    {
        // After a frame with fewer than two counted figures the limit is one, otherwise two.
        return globalStepsPerFrame < (globalHadZeroOrOneStepLastFrame ? 1 : MAX_STEPS_PER_FRAME);
    }
};

static PerRun<StepBudget> budget;

void AnimationStepper::OnEnable()
{
    _stepping.Start(_framerate);
    _figures.clear();
    for (Animator* animator : _anims) {
        if (!animator)
            continue;
        Figure& figure = _figures.emplace_back();
        figure.animator = animator;
        figure.renderer = animator->GetInChildren<MeshRenderer>(true);
        for (auto* copy : animator->object().GetAllInChildren<RenderExistingSkeletonMesh>(true))
            figure.copies.push_back(copy);
        animator->speed = 0; // it moves by our steps only
    }
    _hasSkeleton =
        std::any_of(_figures.begin(), _figures.end(), [](const Figure& each) { return bool(each.renderer); });
}

bool AnimationStepper::IsAllOff() const
{
    // True for an empty list as well. One figure without a renderer makes it false, so such a
    // stepper goes on playing.
    return std::all_of(_figures.begin(), _figures.end(),
                       [](const Figure& each) { return each.renderer && !each.renderer->enabled(); });
}

void AnimationStepper::Step(bool force)
{
    // Leaves before time is added, so a long absence does not pile up.
    if ((ForceRenderingOff() && _disabledCounter >= FULL_DISABLE_TIME) || CullingSystem::isPaused())
        return;
    budget->Follow(Time::frame());
    _stepping.Add(Time::delta());
    if (ForceRenderingOff() || IsAllOff()) {
        _wasDisabled = true;
        _disabledCounter += Time::realDelta();
        return;
    }
    _disabledCounter = 0;

    bool isUnderBudget = budget->isLeft();
    if (!_stepping.isDue()) {
        _wasDisabled = false;
        if (force)
            Play(_stepping.TakeOne(), isUnderBudget);
        return;
    }
    // At 60 frames a second the wait ends after 11 frames, when 11/60, about 0.183, has passed
    // 0.175.
    if (!isUnderBudget && delayCounter < MAX_DELAY && _hasSkeleton && !force && !_isOrvanel) {
        delayCounter += Time::realDelta();
        return;
    }
    Play(_stepping.Take(_maxFrameSkip, std::exchange(_wasDisabled, false)), isUnderBudget);
}

void AnimationStepper::Play(float seconds, bool isUnderBudget)
{
    for (const Figure& each : _figures) {
        if (!each.animator || !each.animator->isActiveAndEnabled())
            continue;
        each.animator->speed = 1;
        each.animator->Step(seconds * Time::scale());
        each.animator->speed = 0;
        if (!each.renderer || !each.renderer->enabled())
            continue;
        // Counts figures, not steppers: a stepper with three visible figures uses up three, though
        // the budget was asked once for all of them.
        ++budget->globalStepsPerFrame;
        // A step over the budget keeps the counter, so a stepper that has waited its full time
        // does not wait again until one of its steps fits the budget.
        if (isUnderBudget)
            delayCounter = 0;
        for (RenderExistingSkeletonMesh* copy : each.copies)
            if (copy)
                copy->UpdateMesh();
    }
}
