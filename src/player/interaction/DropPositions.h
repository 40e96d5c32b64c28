#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "player/interaction/InteractionContracts.h"

/// What is dropped lands on what is below it.
class DropSnapRaycastPosition : public Component, public IDropSnapPoint {
public:
    Vector3 targetPosition() const override;

private:
    friend struct Description<DropSnapRaycastPosition>;

    LayerMask _raycastLayers;
    float _maxDistance = 1;
};

/// On something that nothing can be dropped on: where it goes instead.
class AlternateDropPositions : public RegistryComponent<AlternateDropPositions> {
public:
    /// The nearest to a point; none when there are none.
    Transform* TryGetClosestDropPosition(Vector3 position, float& distance) const;

private:
    friend struct Description<AlternateDropPositions>;

    std::vector<Ref<SceneObject>> _dropPositions;
};
