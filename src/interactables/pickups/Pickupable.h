#pragma once

#include "core/spawn/Spawnable.h"
#include "interactables/pickups/Carryable.h"

/// A thing that can be carried and that the save keeps wherever it lies. It stands on templates.
class Pickupable : public Spawnable, public Carryable {
public:
    SceneObject& sceneObject() override { return object(); }
    bool CanInteract(IInteractor& interactor) override
    {
        return !_isFixed && Carryable::CanInteract(interactor);
    }

    /// From now on it belongs to where it is, also after a load.
    void Fix();

    void Save(Json node) override;
    void Load(const Json& node) override;

private:
    friend struct Description<Pickupable>;

    bool _isFixed = false;
};

/// A thing that stands in a scene, and comes back to its home whenever that is loaded, until it has been used up.
class NonSpawningPickupable : public Component, public Carryable {
public:
    SceneObject& sceneObject() override { return object(); }

    /// By the GUID of its home; empty until it has one.
    const std::string& identifier() const { return _identifier; }
    Vector3 startPosition() const { return _startPosition; }
    SceneObject* startParent() const { return _startParent; }

    /// Its home puts it there.
    virtual void Initialise(const std::string& identifier, Vector3 position);
    /// It is used up, for good.
    virtual void Complete();
    bool itemComplete() const;
    static bool IsComplete(const std::string& identifier);

    void OnDestroy() override;

private:
    friend struct Description<NonSpawningPickupable>;

    std::string _identifier;
    Vector3 _startPosition{0};
    Ref<SceneObject> _startParent;
};

/// Opens a KeyDoor.
class KeyPickup : public NonSpawningPickupable {};

/// Grows on a tree. It faces the same way wherever it lies.
class FruitPickup : public NonSpawningPickupable {
public:
    /// Not before it has dropped.
    bool CanInteract(IInteractor& interactor) override;
    void OnEnable() override;
    void OnDestroy() override;
};
