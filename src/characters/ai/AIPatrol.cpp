#include "characters/ai/CharacterAI.h"
#include "characters/guards/PatrolPattern.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "engine/tween/TweenSlot.h"
#include "movement/mover/CharacterMover.h"
#include "movement/vision/FieldOfView.h"

/// Walks one of its patterns, another each time, and looks about meanwhile with its eyes alone. Without any it keeps its
/// place, and goes back there when it was moved away. Code never asks for it, so it has no header.
struct AIPatrol : AIBehaviour {
    enum class PatrolState { None, Walking, Waiting };

    void OnBegin() override
    {
        if (!_home)
            _home = {_mover->position(), _mover->rotation()};
        _pattern = ChoosePattern(_patterns, _patrolChooseType, _patternIndex);
        if (_pattern) {
            _pathIndex = Math::Clamp(_pattern->startIndex, 0, lastIndex());
            _isReversing = false;
            WalkToPoint();
        } else {
            WalkHome();
        }
    }

    void OnFrame() override
    {
        if (!_pattern)
            return KeepHome();
        if (_patrolState == PatrolState::Waiting && Time::now() >= _waitEnd)
            GoOn();
        else if (_patrolState == PatrolState::Walking && HasArrived(PointPlace()) && !TryWait())
            GoOn();
    }

    void OnEnd() override
    {
        if (!_fov)
            return;
        Tween::KillAll(_fov->transform());
        Tween::RotateLocal(_fov->transform(), Math::zero, 0.3f).SetEase(Ease::InOutQuad).SetDelay(0.05f);
    }

    void OnDestroy() override
    {
        if (_fov)
            Tween::KillAll(_fov->transform());
    }

    // ---- Along a pattern ----

    int lastIndex() const { return int(_pattern->patrolPoints.size()) - 1; }
    const PatrolPoint& point() const { return _pattern->patrolPoints[_pathIndex]; }
    Vector3 PointPlace() const
    {
        return point().target ? point().target->transform().position() : _mover->position();
    }

    void WalkToPoint()
    {
        _patrolState = PatrolState::Walking;
        StartScanningFieldOfView(_walkSearch, true);
        WalkTo(PointPlace());
    }

    void GoOn()
    {
        int last = lastIndex();
        if (last > 0 && _pathIndex + (_isReversing ? -1 : 1) > last)
            _isReversing = !_pattern->isLooping;
        else if (_pathIndex == 0)
            _isReversing = false;
        if (last > 0)
            _pathIndex = _isReversing ? _pathIndex - 1 : (_pathIndex + 1) % (last + 1);
        WalkToPoint();
    }

    bool TryWait()
    {
        const PatrolPoint& here = point();
        if (here.waitRange.x <= 0)
            return false;
        _waitEnd = Time::now() + here.ChooseWait();
        _patrolState = PatrolState::Waiting;
        StartScanningFieldOfView(here.isOverridingStandingSearch ? here.standingSearch : _standingSearch,
                                 true);
        if (here.facingDirection != -1)
            _mover->SetRotation(Math::Euler({0, float(here.facingDirection), 0}));
        return true;
    }

    // ---- At home ----

    void WalkHome()
    {
        _patrolState = PatrolState::Walking;
        _mover->SetSpeedModifier(_moveSpeedReturningModifier);
        WalkTo(_home->position);
    }

    void KeepHome()
    {
        bool isThere = HasArrived(_home->position);
        if (_patrolState != PatrolState::Walking) {
            if (!isThere)
                WalkHome();
        } else if (isThere) {
            _mover->SetPosition(_home->position, _home->rotation, true);
            _patrolState = PatrolState::None;
            StartScanningFieldOfView(_standingSearch, true);
        }
    }

    /// It stands where its mind doesn't let it go on.
    void WalkTo(Vector3 place)
    {
        if (_ai->IsPositionLegal(place, true))
            _mover->SetTarget(place, 0);
    }

    bool HasArrived(Vector3 place) const { return Math::FlatDistance(place, _mover->position()) <= 0.1f; }

    // ---- Its eyes ----

    /// They turn from one side to the other, again and again.
    void StartScanningFieldOfView(const StandingSearch& search, bool isFirst)
    {
        if (!_fov)
            return;
        Transform& eyes = _fov->transform();
        Tween::KillAll(eyes);
        if (search.angles == Vector2(0))
            return eyes.SetLocalRotation(Math::identity);
        float left = search.angles.x, right = search.angles.y;
        auto isAt = [yaw = eyes.localEuler().y](float side) {
            return std::abs(Math::DeltaAngle(yaw, side)) <= 0.5f;
        };
        bool isAnywhere = isFirst && !isAt(left) && !isAt(right);
        float goal = isAt(left) || (isAnywhere && Random::Value() < 0.5f) ? right : left;
        Tween::RotateLocal(eyes, {0, goal, 0}, search.duration)
            .SetEase(search.ease)
            .SetDelay(isFirst ? 0 : search.wait)
            .OnComplete(this, [this, search] { StartScanningFieldOfView(search, false); });
    }

    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };

    float _moveSpeedReturningModifier = 1.3f;
    Ref<FieldOfView> _fov;
    StandingSearch _walkSearch;
    StandingSearch _standingSearch;
    PatternChooseTypes _patrolChooseType = PatternChooseTypes::InOrder;
    std::vector<Ref<PatrolPattern>> _patterns;

    std::optional<Pose> _home; // where it was first
    Ref<PatrolPattern> _pattern;
    int _patternIndex = -1;
    int _pathIndex = 0;
    bool _isReversing = false;
    PatrolState _patrolState = PatrolState::None;
    double _waitEnd = 0;
};

COMPONENT(AIPatrol)
    .base<AIBehaviour>()
    .field("moveSpeedReturningModifier", &AIPatrol::_moveSpeedReturningModifier)
    .field("fov", &AIPatrol::_fov)
    .field("walkSearch", &AIPatrol::_walkSearch)
    .field("standingSearch", &AIPatrol::_standingSearch)
    .field("patrolChooseType", &AIPatrol::_patrolChooseType)
    .field("patterns", &AIPatrol::_patterns);
