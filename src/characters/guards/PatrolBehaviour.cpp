/*
 * Leads a guard along a chosen pattern of points, or keeps him at his post when there is no
 * pattern. Entering picks the pattern and sends him to its first point; each update then either
 * waits out a stop, checks whether he has arrived, or moves on. WalkOn begins each leg and
 * HandleReachedPathPoint chooses the next. Two motions share his gaze: the tween sways his eyes on
 * the way, and the searcher turns him while he stands, so one is ended before the other begins.
 */
#include "ai/minds/MindPage.h"
#include "characters/guards/GuardPost.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "characters/guards/PatrolPattern.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/TweenSlot.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"

/// Walks one of his ways, stops here and there, and looks around; each time he begins he takes another way. Without
/// any he keeps his post.
class PatrolBehaviour : public ParkGuardBehaviour {
protected:
    void InternalInitialize() override { _post.Remember(mover()); }

    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        // Forgets that he stood at his post, so that Keep places him exactly again when he comes
        // back from another state.
        _post.Leave();
        _waitUntil.reset();
        _pattern = ChoosePattern(_patterns, _patrolChooseType, _patternIndex);
        if (!_pattern)
            return;
        mover().SetSpeedModifier(_moveSpeedModifier);
        // ChoosePattern returns only patterns that have points, so the upper bound is at least 0.
        // With 4 points, a start index of 9 becomes 3 and one of -2 becomes 0.
        _pathIndex = std::clamp(_pattern->startIndex, 0, int(_pattern->patrolPoints.size()) - 1);
        _isReversing = false;
        WalkOn();
    }

    void InternalUpdateBehaviour() override
    {
        if (!_pattern)
            return KeepPost();
        // While he waits, arrival isn't checked; otherwise each frame at the point would begin the
        // wait again.
        if (_waitUntil) {
            if (Time::now() >= *_waitUntil)
                HandleReachedPathPoint();
            return;
        }
        if (Math::FlatDistance(mover().position(), _goal) > 0.1f)
            return;
        const PatrolPoint& point = _pattern->patrolPoints[size_t(_pathIndex)];
        float wait = point.ChooseWait();
        // A point without a wait is passed in the same frame, and his eyes go on swaying.
        if (wait <= 0)
            return HandleReachedPathPoint();
        _waitUntil = Time::now() + wait;
        // The eyes are set straight before the searcher starts, so that the sway isn't added to
        // the turns of his body.
        LookAhead();
        point.LookAround(mover(), _searcher, _standingSearch, _post.heading());
    }

    void InternalOnExitState() override
    {
        // He can be called away in the middle of a leg or a stop, so eyes, searcher and speed are
        // all put back for the next state.
        LookAhead();
        _searcher.Stop();
        mover().SetSpeedModifier(1);
    }

private:
    friend struct Description<PatrolBehaviour>;

    void KeepPost()
    {
        // Keep is true on every frame at the post; the isTurning check keeps the search from
        // starting over each time.
        if (_post.Keep(guard(), _moveSpeedReturningModifier) && !_searcher.isTurning())
            _searcher.Start(mover(), _standingSearch, _post.heading());
    }

    void HandleReachedPathPoint()
    {
        int last = int(_pattern->patrolPoints.size()) - 1;
        // With 3 points a looping way runs 0, 1, 2, 0, while the other kind runs 0, 1, 2, 1, 0, 1,
        // turning at either end. With a single point the index stays 0 and he is sent to the same
        // place again.
        if (_pathIndex == last && _pattern->isLooping) {
            _pathIndex = 0;
        } else if (last > 0) {
            if (_pathIndex == (_isReversing ? 0 : last))
                _isReversing = !_isReversing;
            _pathIndex += _isReversing ? -1 : 1;
        }
        WalkOn();
    }

    void WalkOn()
    {
        _waitUntil.reset();
        _searcher.Stop();
        LookAbout();
        constexpr float offGround = 1; // so far may a point lie beside where he can walk
        const PatrolPoint& point = _pattern->patrolPoints[size_t(_pathIndex)];
        // The snapped point is both the target and what arrival is measured against, so a marker
        // that lies off the ground can still be reached.
        _goal = mover().SnapToNavmesh(point.target->transform().position(), offGround);
        guard().TryMoverSetTarget(_goal);
    }

    // ---- His eyes, while his feet follow the way ----

    void LookAbout()
    {
        auto [left, right] = std::pair(_walkSearch.angles.x, _walkSearch.angles.y);
        // A sway that is already running carries on over points without a stop; with both angles 0
        // he has none.
        if (_gaze.active() || (left == 0 && right == 0))
            return;
        Transform& eyes = guard().fov()->transform();
        auto look = [&](float angle) {
            return Tween::RotateLocal(eyes, {0, angle, 0}, _walkSearch.duration)
                .SetEase(_walkSearch.ease)
                .SetDelay(_walkSearch.wait);
        };
        _gaze = Tween::InTurn({look(left), look(right)}).SetLoops(-1).SetOwner(this);
    }

    void LookAhead()
    {
        if (!_gaze.active())
            return;
        _gaze.Kill();
        // Killing the tween leaves the eyes at whatever angle they had, so they are turned back to
        // face with his body.
        guard().fov()->transform().SetLocalRotation(Math::identity);
    }

    float _moveSpeedModifier = 1;
    float _moveSpeedReturningModifier = 1.3f;
    StandingSearch _walkSearch;
    StandingSearch _standingSearch;
    std::vector<Ref<PatrolPattern>> _patterns;
    PatternChooseTypes _patrolChooseType = PatternChooseTypes::InOrder;

    GuardPost _post;
    StandingSearcher _searcher;
    Ref<PatrolPattern> _pattern;
    // Kept between visits, so the next one takes the next way; it starts at -1 because
    // ChoosePattern counts up before it picks.
    int _patternIndex = -1;
    int _pathIndex = 0;
    bool _isReversing = false;
    Vector3 _goal{0}; // the point that he walks to, on the ground
    std::optional<double> _waitUntil;
    Tween _gaze;
};
COMPONENT(PatrolBehaviour)
    .base<ParkGuardBehaviour>()
    .field("moveSpeedModifier", &PatrolBehaviour::_moveSpeedModifier)
    .field("moveSpeedReturningModifier", &PatrolBehaviour::_moveSpeedReturningModifier)
    .field("walkSearch", &PatrolBehaviour::_walkSearch)
    .field("standingSearch", &PatrolBehaviour::_standingSearch)
    .field("patterns", &PatrolBehaviour::_patterns)
    .field("patrolChooseType", &PatrolBehaviour::_patrolChooseType);

static const MindWords words[] = {{"walks his round", "PatrolBehaviour", {{"enableFov", true}}}};
