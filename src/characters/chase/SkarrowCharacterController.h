#pragma once

#include "characters/chase/FireSpot.h"
#include "core/save/Guid.h"
#include "movement/mover/CharacterMoverNavmesh.h"

#include <optional>

class PlayerCharacter;

/// Leads from one range of numbers into another.
struct FloatMapperData {
    float _fromMin = 0, _fromMax = 1;
    float _toMin = 0, _toMax = 1;

    /// Never beyond the second range.
    float Map(float value, bool clamp) const;
};

/// The lit and unlit fires near the Skarrow.
class SkarrowFireSpotDettector : public ComponentSetTrigger<FireSpot> {
public:
    /// The nearest of those that the filter lets through; false when there is none.
    bool TryGetClosestFirespot(FireSpot*& closest, const std::function<bool(const FireSpot&)>& filter) const;
};

/// The big creature that chases the hero. Somebody can send it away; else it turns aside to a fire that burns near him,
/// and without one it is after him, faster while it has fallen behind.
class SkarrowCharacterController : public Component {
public:
    /// How often it has caught the hero, in all games since the program started.
    static int& deathCounter();

    CharacterMoverNavmesh* mover() const { return _mover; }

    // Where it was sent.
    const std::optional<Vector3>& target() const { return _explicitTarget; }
    bool hasTarget() const { return _explicitTarget.has_value(); }
    void SetTarget(Vector3 target);
    /// It is after that hero now, wherever it was sent before.
    void SetPlayer(PlayerCharacter* player);

    void OnUpdate() override;

private:
    friend struct Description<SkarrowCharacterController>;

    void GoTo(Vector3 target);
    FireSpot* FindFire() const;
    void WatchFire(const FireSpot& fire);
    void Follow();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<SkarrowFireSpotDettector> _fireSpotDettector;
    float _fireSpotTrackingOffsett = 2;   // how far from a fire it stops
    float _maxFirespotPlayerDistance = 5; // farther fires don't help him
    float _followDistance = 0;
    float _outOfScreenDistance = 8;
    float _outOfScreenSpeedModifier = 5; // beyond that distance
    bool _useDeathCountSpeedModifier = false;
    FloatMapperData _deathCountSpeedModifier; // from how often it has caught him to a factor

    Ref<PlayerCharacter> _player;
    std::optional<Vector3> _explicitTarget;
};
