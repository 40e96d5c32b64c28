#pragma once

#include "characters/guards/StandingSearch.h"
#include "engine/object/EnumNames.h"
#include "engine/object/SceneObject.h"
#include "movement/navigation/PathNodeData.h"

#include <vector>

/// How long a guard stays at a place on his way, and where he looks meanwhile.
struct GuardStop {
    Vector2 waitRange{0};     // seconds, at least and at most; he goes on at once when both are 0
    int facingDirection = -1; // a heading; -1 is the one he comes with
    bool isOverridingStandingSearch = false;
    StandingSearch standingSearch; // then

    /// For how long, this time; 0 when he doesn't stop.
    float ChooseWait() const;
    /// Faces where he shall; else he looks around, unless told otherwise in the usual way.
    void LookAround(CharacterMoverNavmesh& mover, StandingSearcher& searcher, const StandingSearch& usual,
                    float middle) const;

    static constexpr auto describe = [](auto& type) {
        type.field("waitRange", &GuardStop::waitRange)
            .field("facingDirection", &GuardStop::facingDirection)
            .field("isOverridingStandingSearch", &GuardStop::isOverridingStandingSearch)
            .field("standingSearch", &GuardStop::standingSearch)
            .showIf("isOverridingStandingSearch");
    };
};

/// On a waypoint, for the guards who come by.
class ParkGuardPatrolPointData : public Component, public IPathNodeData, public GuardStop {};

/// One place on the way that a guard patrols.
struct PatrolPoint : GuardStop {
    Ref<SceneObject> target;
};

/// A way for guards: round and round, or there and back.
class PatrolPattern : public Component {
public:
    std::vector<PatrolPoint> patrolPoints;
    int startIndex = 0;
    bool isLooping = false;
};

/// Which of his ways somebody takes.
enum class PatternChooseTypes : int { None, InOrder, Random };

ENUM_NAMES(PatternChooseTypes, {PatternChooseTypes::None, "None"}, {PatternChooseTypes::InOrder, "InOrder"},
           {PatternChooseTypes::Random, "Random"})

/// One with a point on it; none when there is none. `last` is the number of the one before.
PatrolPattern* ChoosePattern(const std::vector<Ref<PatrolPattern>>& patterns, PatternChooseTypes order,
                             int& last);
