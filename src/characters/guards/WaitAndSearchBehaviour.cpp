#include "ai/minds/MindPage.h"
#include "characters/guards/GuardPost.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "characters/guards/PatrolPattern.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"

/// Stops at the waypoint that he has just reached, as long as that says, and looks around.
class WaitAndSearchBehaviour : public ParkGuardBehaviour {
protected:
    void InternalInitialize() override { _post.Remember(mover()); }

    void InternalOnEnterState(IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        auto* provider = dynamic_cast<IPathNodeDataProvider*>(triggeredEvent);
        auto* stop = dynamic_cast<ParkGuardPatrolPointData*>(provider ? provider->pathNodeData() : nullptr);
        float wait = stop ? stop->ChooseWait() : 0;
        if (wait <= 0)
            return Complete();
        _waitUntil = Time::now() + wait;
        mover().Stop();
        stop->LookAround(mover(), _searcher, _standingSearch, _post.heading());
    }

    void InternalUpdateBehaviour() override
    {
        if (Time::now() >= _waitUntil)
            Complete();
    }

    void InternalOnExitState() override { _searcher.Stop(); }

private:
    friend struct Description<WaitAndSearchBehaviour>;

    StandingSearch _standingSearch; // where the waypoint has none of its own

    GuardPost _post;
    StandingSearcher _searcher;
    double _waitUntil = 0;
};
COMPONENT(WaitAndSearchBehaviour)
    .base<ParkGuardBehaviour>()
    .field("standingSearch", &WaitAndSearchBehaviour::_standingSearch);

static const MindWords words[] = {
    {"waits there and looks around", "WaitAndSearchBehaviour", {{"enableFov", true}}}};
