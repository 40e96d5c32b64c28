#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/SceneObject.h"

class NonSpawningPickupable;

/// The home of a thing that stands in the scene. The thing goes when it has been used up, or while it is still
/// somewhere else in the world.
class NonSpawningPickupSpot : public Component, public IOrvanelBehaviour {
public:
    bool itemComplete() const;
    static void ReportDestroyedSpawnable(const std::string& id);

    Routine ManualStart() override;

private:
    friend struct Description<NonSpawningPickupSpot>;

    Ref<NonSpawningPickupable> _pickup;
};

/// The home of a sign.
class ValleySignSpot : public NonSpawningPickupSpot {
public:
    bool isBurnt() const { return itemComplete(); }
};

/// Gives the thing on the same object an identity of its own.
class NonSpawningPickupableId : public Component, public IOrvanelBehaviour {
public:
    Routine ManualStart() override;
};
