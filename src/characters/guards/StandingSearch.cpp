#include "characters/guards/StandingSearch.h"

#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "movement/mover/CharacterMoverNavmesh.h"

RECORD(StandingSearch)
    .field("angles", &StandingSearch::angles)
    .alone()
    .field("duration", &StandingSearch::duration)
    .field("ease", &StandingSearch::ease)
    .field("wait", &StandingSearch::wait);

// ---- Looking to and fro ----

void StandingSearcher::Start(CharacterMoverNavmesh& mover, const StandingSearch& search, float middle,
                             StartRotationDirection first)
{
    Stop();
    _mover = &mover;
    _search = search;
    _middle = middle;
    auto [left, right] = std::pair(search.angles.x, search.angles.y);
    if (left == 0 && right == 0)
        return;
    if (first == StartRotationDirection::Random)
        first = Random::Range(0, 2) ? StartRotationDirection::Clockwise
                                    : StartRotationDirection::CounterClockWise;
    float offset = Offset();
    if (offset == left || offset == right)
        TurnTo(offset == left ? right : left, true);
    else
        TurnTo(first == StartRotationDirection::Clockwise ? right : left, true);
}

void StandingSearcher::Stop()
{
    if (_mover && isTurning())
        _mover->KillRotationTween();
}

/// Where he looks, from the middle.
float StandingSearcher::Offset() const
{
    return float(Math::Round(Math::DeltaAngle(_middle, Math::ToEuler(_mover->rotation()).y)));
}

/// The first time the short way, then always past the middle, also when that is farther.
void StandingSearcher::TurnTo(float offset, bool isFirst)
{
    float heading = Math::ToEuler(_mover->rotation()).y;
    heading += offset - Math::DeltaAngle(_middle, heading);
    _turn = _mover->TweenRotation({0, heading, 0}, _search.duration, isFirst)
                .SetEase(_search.ease)
                .SetDelay(isFirst ? 0 : _search.wait)
                .OnComplete(this, [this] {
                    const Vector2& ends = _search.angles;
                    TurnTo(Offset() == ends.x ? ends.y : ends.x, false);
                });
}
