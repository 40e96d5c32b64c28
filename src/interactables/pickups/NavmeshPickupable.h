#pragma once

#include "core/spawn/Spawnable.h"
#include "engine/run/RoutineSlot.h"
#include "interactables/pickups/Carryable.h"

class DynamicNavMeshLinkPoint;
class IDetectionRadius;
class NavigationSurface;

/// A thing that can be carried, and stood on wherever it lies: a stone, a crate. Nobody takes it from under
/// somebody's feet.
class NavmeshPickupable : public Spawnable, public Carryable {
public:
    NavmeshPickupable() { _allowDropOnPlatform = false; }

    SceneObject& sceneObject() override { return object(); }
    bool CanInteract(IInteractor& interactor) override;

    void OnPickup() override;
    void OnDrop(Vector3 forward) override;
    void OnPlace(IDropTarget& target) override;

    void Load(const Json& node) override;

    void OnEnable() override;

private:
    friend struct Description<NavmeshPickupable>;

    void BuildGround();
    Routine JoinGround();

    Ref<NavigationSurface> _navMesh;                                // its top
    std::vector<Ref<DynamicNavMeshLinkPoint>> _dependentLinkPoints; // from where one jumps on and off
    Ref<IDetectionRadius> _moverDettector;                          // notices who stands on it
    RoutineSlot _joinRoutine;
};
