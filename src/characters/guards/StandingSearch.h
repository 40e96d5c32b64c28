#pragma once

#include "engine/object/EnumNames.h"
#include "engine/object/Ref.h"
#include "engine/tween/Tween.h"

class CharacterMoverNavmesh;

enum class StartRotationDirection { Clockwise, CounterClockWise, Random };

ENUM_NAMES(StartRotationDirection, {StartRotationDirection::Clockwise, "Clockwise"},
           {StartRotationDirection::CounterClockWise, "CounterClockWise"},
           {StartRotationDirection::Random, "Random"})

/// How a guard who stands looks from one side to the other: `[-60, 60]`, or all of it.
struct StandingSearch {
    Vector2 angles{0}; // degrees from where he looks at rest; twice 0 is not at all
    float duration = 0.3f;
    Ease ease = Ease::InOutQuad;
    float wait = 0.2f; // before each turn but the first
};

/// Turns a guard to and fro until it is stopped, or the guard is turned by something else.
class StandingSearcher : public Object {
public:
    /// `middle` is the heading at rest.
    void Start(CharacterMoverNavmesh& mover, const StandingSearch& search, float middle,
               StartRotationDirection first = StartRotationDirection::Random);
    void Stop();
    bool isTurning() const { return _turn.active(); }

private:
    float Offset() const;
    void TurnTo(float offset, bool isFirst);

    Ref<CharacterMoverNavmesh> _mover;
    StandingSearch _search;
    float _middle = 0;
    Tween _turn;
};
