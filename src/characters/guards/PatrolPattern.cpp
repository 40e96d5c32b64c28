/*
 * Holds what designers set for patrol ways and answers three questions about them: how long to
 * stay at a point, where to look there, and which way to take next.
 */
#include "characters/guards/PatrolPattern.h"

#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "movement/mover/CharacterMoverNavmesh.h"

COMPONENT(ParkGuardPatrolPointData).with(GuardStop::describe);
RECORD(PatrolPoint).with(GuardStop::describe).needs("target", &PatrolPoint::target).alone();

COMPONENT(PatrolPattern)
    .field("patrolPoints", &PatrolPattern::patrolPoints)
    .field("startIndex", &PatrolPattern::startIndex)
    .field("isLooping", &PatrolPattern::isLooping);

float GuardStop::ChooseWait() const
{
    if (waitRange.x <= 0 && waitRange.y <= 0)
        return 0;
    // A range of 2 to 5 gives a random time between them. When the second isn't greater, as with 3
    // and 0, the first is used, here 3.
    return waitRange.x < waitRange.y ? Random::Range(waitRange.x, waitRange.y) : waitRange.x;
}

void GuardStop::LookAround(CharacterMoverNavmesh& mover, StandingSearcher& searcher,
                           const StandingSearch& usual, float middle) const
{
    // Any heading but -1 is set at once and no search starts; middle counts only for the search.
    if (facingDirection == -1)
        searcher.Start(mover, isOverridingStandingSearch ? standingSearch : usual, middle);
    else
        mover.SetRotation(Math::Euler({0, float(facingDirection), 0}));
}

PatrolPattern* ChoosePattern(const std::vector<Ref<PatrolPattern>>& patterns, PatternChooseTypes order,
                             int& last)
{
    std::vector<PatrolPattern*> ways;
    // Empty slots and ways without points are dropped, so callers may index the points of what
    // they get.
    for (const Ref<PatrolPattern>& each : patterns)
        if (each && !each->patrolPoints.empty())
            ways.push_back(each);
    if (ways.empty())
        return nullptr;
    if (order == PatternChooseTypes::Random)
        return Random::Pick(ways);
    // The count goes on and the remainder wraps it: with 3 ways, a last of -1 gives 0, then 1, 2
    // and 0 again. None is treated like InOrder; Random leaves last alone.
    return ways[size_t(++last) % ways.size()];
}
