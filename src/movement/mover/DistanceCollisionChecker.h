#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/math/Math.h"
#include "engine/object/Layers.h"

class Collider;

/// A box around a character, below its mover, by which those who walk wait for each other.
class DistanceCollisionChecker : public RegistryComponent<DistanceCollisionChecker> {
public:
    bool isTooCloseToOthers() const { return !_colliderList.empty(); }
    bool letterOthersPass() const { return _letterOthersPass; }
    /// Whether it is to wait on its way there: it always lets others pass, or one of them is nearer. Two who meet
    /// never wait for each other.
    bool LetOthersGoFirst(Vector3 targetPos);

    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    friend struct Description<DistanceCollisionChecker>;

    LayerMask _collisionLayer;
    float _boxSizeMin = 1.4f;
    float _boxSizeMax = 1.6f;
    bool _letterOthersPass = false;

    std::vector<Ref<Collider>> _colliderList; // the other boxes that it touches
    Ref<SceneObject> _goesFirst;              // whom it lets pass now
};
