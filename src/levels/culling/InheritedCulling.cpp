/*
 * Lets a thing without a box of its own share the visibility of the box around it. Update keeps
 * that box while it still encloses the thing, else looks for another, and IsVisible asks it.
 */
#include "levels/culling/InheritedCulling.h"

#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "levels/culling/CullingSystem.h"
#include "levels/culling/ICullable.h"

static constexpr int CALC_FREQUENCY = 3; // frames from one search to the next

static PerRun<int> made;

/// They take turns.
InheritedCulling::InheritedCulling() : _enabledTime(Time::frame()), _calcPhase((*made)++ % CALC_FREQUENCY) {}

bool InheritedCulling::IsVisible() const
{
    if (CullingSystem::isPaused())
        return false;
    return !CullingSystem::IsActiveCullable(_currentParentCullable) || _currentParentCullable->IsVisible();
}

void InheritedCulling::Reenabled()
{
    _enabledTime = Time::frame();
}

void InheritedCulling::Update(const Bounds& bounds, bool force)
{
    if (CullingSystem::isPaused() || _enabledTime == Time::frame())
        return;
    Vector3 min = bounds.min(), max = bounds.max();
    if (CullingSystem::IsActiveCullable(_currentParentCullable) && _currentParentCullable->Encloses(min, max))
        return;
    bool isTurn = force || Time::frame() % CALC_FREQUENCY == _calcPhase;
    // Out of turn the box that was left is dropped, not kept, so the thing counts as visible for
    // up to two frames until its turn comes.
    _currentParentCullable = isTurn ? CullingSystem::GetBoundingCullable(min, max) : nullptr;
}
