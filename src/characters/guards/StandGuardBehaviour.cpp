#include "ai/minds/MindPage.h"
#include "characters/guards/GuardPost.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "characters/guards/StandingSearch.h"
#include "engine/math/Curve.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"

// Guards who keep the place where they were put, and look around there.

static const MindWords words[] = {
    {"keeps his post and looks around", "NewStandGuardBehaviour", {{"enableFov", true}}},
    {"keeps his post", "StandGuardBehaviour", {{"enableFov", true}}},
};

static void Turn(CharacterMoverNavmesh& mover, float degrees)
{
    mover.SetRotation(Math::AngleAxis(degrees, Math::up) * mover.rotation());
}

/// Looks from one side to the other, or turns round and round. Pushed away, he comes back.
class StandGuardBehaviour : public ParkGuardBehaviour {
protected:
    void InternalInitialize() override { _post.Remember(mover()); }
    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override { _post.Leave(); }
    void InternalUpdateBehaviour() override
    {
        if (!_post.Keep(guard(), _moveSpeedReturningModifier))
            return;
        if (_continousRotation)
            Turn(mover(), _rotationSpeed * Time::delta());
        else if (!_searcher.isTurning())
            _searcher.Start(mover(), _standingSearch, _post.heading(), _standingSearchStartRotationDirection);
    }
    void InternalOnExitState() override
    {
        _searcher.Stop();
        mover().SetSpeedModifier(1);
    }

private:
    friend struct Description<StandGuardBehaviour>;

    float _moveSpeedReturningModifier = 1.3f;
    bool _continousRotation = false;
    float _rotationSpeed = 90; // degrees a second
    StandingSearch _standingSearch;
    StartRotationDirection _standingSearchStartRotationDirection = StartRotationDirection::Random;

    GuardPost _post;
    StandingSearcher _searcher;
};
COMPONENT(StandGuardBehaviour)
    .base<ParkGuardBehaviour>()
    .field("moveSpeedReturningModifier", &StandGuardBehaviour::_moveSpeedReturningModifier)
    .field("continousRotation", &StandGuardBehaviour::_continousRotation)
    .field("rotationSpeed", &StandGuardBehaviour::_rotationSpeed)
    .field("standingSearch", &StandGuardBehaviour::_standingSearch)
    .field("standingSearchStartRotationDirection",
           &StandGuardBehaviour::_standingSearchStartRotationDirection);

// ---- By a pattern ----

/// How a guard looks around at his post.
class GuardSearchPattern {
public:
    virtual ~GuardSearchPattern() = default;
    virtual void Restart(CharacterMoverNavmesh&) {}
    virtual void Update(CharacterMoverNavmesh& mover) = 0;
};
RECORD(GuardSearchPattern);

class ContinousRotationGuardSearchPattern : public GuardSearchPattern {
public:
    void Update(CharacterMoverNavmesh& mover) override { Turn(mover, _rotationSpeed * Time::delta()); }

private:
    friend struct Description<ContinousRotationGuardSearchPattern>;
    float _rotationSpeed = 90; // degrees a second
};
RECORD(ContinousRotationGuardSearchPattern)
    .base<GuardSearchPattern>()
    .field("rotationSpeed", &ContinousRotationGuardSearchPattern::_rotationSpeed);

/// From one heading to the next, with a rest at each. A turn goes through all angles between the two as they are
/// written: from 0 to 350 nearly all the way round.
class AngleListGuardSearchPattern : public GuardSearchPattern {
public:
    struct AngleEntry {
        int angle = 0;
        float waitTime = 0;
        bool useClosestAngle = false; // the short way there
    };

    void Restart(CharacterMoverNavmesh& mover) override
    {
        _sourceAngle = Math::ToEuler(mover.rotation()).y;
        _index = 0;
        _t = _timer = 0;
        _first = true;
    }

    void Update(CharacterMoverNavmesh& mover) override
    {
        if (_angles.empty())
            return;
        const AngleEntry& entry = _angles[_index % _angles.size()];
        auto angle = float(entry.angle);
        if (std::exchange(_first, false) || (entry.useClosestAngle && _t == 0))
            _sourceAngle = angle - Math::DeltaAngle(_sourceAngle, angle);

        if (_t < 1 && _sourceAngle != angle) {
            _t = std::min(_t + _rotationSpeed / std::abs(angle - _sourceAngle) * Time::delta(), 1.0f);
            Vector3 angles = Math::ToEuler(mover.rotation());
            angles.y = _t == 1 ? angle : std::lerp(_sourceAngle, angle, _ease.At(_t));
            return mover.SetRotation(Math::Euler(angles));
        }
        _timer += Time::delta();
        if (_timer < entry.waitTime)
            return;
        _sourceAngle = angle;
        _t = _timer = 0;
        ++_index;
    }

private:
    friend struct Description<AngleListGuardSearchPattern>;

    std::vector<AngleEntry> _angles;
    float _rotationSpeed = 90; // degrees a second
    Curve _ease{{{0, 0, 0, 0}, {1, 1, 0, 0}}};

    size_t _index = 0;
    bool _first = true;
    float _sourceAngle = 0;
    float _t = 0;     // of the turn
    float _timer = 0; // since he looks there
};
RECORD(AngleListGuardSearchPattern::AngleEntry)
    .field("angle", &AngleListGuardSearchPattern::AngleEntry::angle)
    .field("waitTime", &AngleListGuardSearchPattern::AngleEntry::waitTime)
    .field("useClosestAngle", &AngleListGuardSearchPattern::AngleEntry::useClosestAngle);
RECORD(AngleListGuardSearchPattern)
    .base<GuardSearchPattern>()
    .field("angles", &AngleListGuardSearchPattern::_angles)
    .field("rotationSpeed", &AngleListGuardSearchPattern::_rotationSpeed)
    .field("ease", &AngleListGuardSearchPattern::_ease);

/// Once he stands there, nothing brings him back.
class NewStandGuardBehaviour : public ParkGuardBehaviour {
protected:
    void InternalInitialize() override { _post.Remember(mover()); }
    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        _post.Leave();
        _isInPosition = false;
    }
    void InternalUpdateBehaviour() override
    {
        if (_isInPosition) {
            if (_searchPattern)
                _searchPattern->Update(mover());
        } else if (_post.Keep(guard(), _moveSpeedReturningModifier)) {
            _isInPosition = true;
            if (_searchPattern)
                _searchPattern->Restart(mover());
        }
    }
    void InternalOnExitState() override { mover().SetSpeedModifier(1); }

private:
    friend struct Description<NewStandGuardBehaviour>;

    float _moveSpeedReturningModifier = 1.3f;
    std::unique_ptr<GuardSearchPattern> _searchPattern;

    GuardPost _post;
    bool _isInPosition = false;
};
COMPONENT(NewStandGuardBehaviour)
    .base<ParkGuardBehaviour>()
    .field("moveSpeedReturningModifier", &NewStandGuardBehaviour::_moveSpeedReturningModifier)
    .field("searchPattern", &NewStandGuardBehaviour::_searchPattern);
