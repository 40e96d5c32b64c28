#pragma once

#include "core/utils/HeroVolume.h"
#include "engine/event/Event.h"
#include "engine/math/Math.h"

#include <vector>

class BoxCollider;
class Park;

/// A part of the ground, made of the boxes on its object and below.
class ParkBoundsArea : public Component {
public:
    /// Heights don't count.
    bool IsPositionWithinBounds(Vector3 position) const;

private:
    const std::vector<Ref<BoxCollider>>& boxes() const;

    mutable std::vector<Ref<BoxCollider>> _c; // those that were active when it was first asked
};

/// Tells when the hero comes into its boxes, which are trigger volumes, and when he has left all of them. Boxes on
/// objects below it need a kinematic `RigidBody` beside it.
class ParkCompoundCollider : public ParkBoundsArea {
public:
    Event<> onEnter;
    Event<> onExit;

    /// Says nothing before.
    bool isActivated = false;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    friend struct Description<ParkCompoundCollider>;

    LayerMask _maskPlayer{Layers::Mask("Player")};
    int _numCollidersEntered = 0;
};

/// The last one that the hero came through is where he begins anew when he was caught. It stands below its park.
class ParkCheckpoint : public HeroVolume<> {
public:
    SceneObject& entry() const { return _entry ? *_entry : object(); }

    void OnHeroEnter() override;

private:
    friend struct Description<ParkCheckpoint>;

    Ref<SceneObject> _entry; // itself unless set
};

/// Marks the walkways of a park by trigger volumes.
class ParkPath : public Component {
public:
    /// On any path of any park.
    static bool isPlayerSteppingOnPath();

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    friend struct Description<ParkPath>;

    bool IsStep(const Collider& collider) const;

    LayerMask _targetMask{Layers::Mask("Player")};
    int _numCollidersEntered = 0; // on this one
};
