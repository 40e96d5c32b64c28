#pragma once

#include "ai/hero/TransferTargetOverrider.h"
#include "core/lifetime/RegistryComponent.h"
#include "engine/navigation/Navigation.h"

#include <memory>
#include <vector>

class CharacterMoverNavmesh;
class IMovementSpeedModifier;
class IPositionProvider;
class TuneRelay;

/// One of a group; it hops at each beat of the drum.
class FennickCharacter : public RegistryComponent<FennickCharacter> {
public:
    CharacterMoverNavmesh* mover() const { return _mover; }
    void OnStart() override;

private:
    friend struct Description<FennickCharacter>;
    Ref<CharacterMoverNavmesh> _mover;
    Ref<TuneRelay> _tuneRelay;
};

/// How the creatures of a group stand around its place: each has a spot on a disc, which can turn.
class FennickFormation {
public:
    struct Disc {
        Vector3 center;
        float radius;
        AreaMask ground;
    };

    /// It gets the spot with the most room. Who is in it already stays where he is.
    void Join(FennickCharacter& fennick, IMovementSpeedModifier& speed, const Disc& disc);
    /// Sends all to their spots.
    void Gather(const Disc& disc) const;
    /// Half a turn each second, every other one the other way round.
    void Turn(float seconds) { _circlingTime += seconds; }
    /// None to look ahead.
    void LookAt(IPositionProvider* target) const;
    /// Through a passage: they walk in, or are there at once when it has no entrance.
    void Transfer(SceneObject* enterPosition, SceneObject& exitPosition);

private:
    struct FennickListElement {
        Ref<FennickCharacter> fennick;
        Vector2 groupPosition{0}; // in the unit disc
        int circleDirection = 1;
        std::unique_ptr<TransferTargetOverrider> transfer;
    };

    Vector2 GetNewGroupPosition() const;
    float GetMinDistance(Vector2 groupPosition) const;
    Vector3 GetFennickPosition(const FennickListElement& element, const Disc& disc) const;

    std::vector<FennickListElement> _fennicks;
    float _circlingTime = 0;
};
