#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"
#include "core/spawn/Spawnable.h"
#include "engine/tween/Ease.h"
#include "player/interaction/SimpleInteractableBase.h"

class Agent;
class ItemId;
class SoundEventEmitter;

/// Goes into the hero's bag when he uses it, once.
class Collectable : public SimpleInteractableBase {
public:
    bool CanInteract(IInteractor& interactor) override;
    void OnInteract(IInteractor& interactor) override;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }

    bool collected() const { return _collected; }
    void SetInteractable(bool interactable) { _interactable = interactable; }

    Event<> OnCollected;

protected:
    bool _collected = false;

private:
    friend struct Description<Collectable>;

    Ref<ItemId> _itemId;
    int _count = 1;
    Ref<SoundEventEmitter> _pickupSound;
    bool _interactable = true;
};

/// Also completes an agent.
class AgentCollectable : public Collectable {
public:
    void OnInteract(IInteractor& interactor) override;

private:
    friend struct Description<AgentCollectable>;
    Ref<Agent> _agent;
};

/// The save remembers that it was taken.
class SpawningCollectable : public Collectable, public ISaveable, public IOrvanelBehaviour {
public:
    std::string identifier() const override;
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;
    Routine ManualStart() override;
};

/// Flies in along a path whenever it is switched on.
class SpawningCollectableAnimated : public SpawningCollectable {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<SpawningCollectableAnimated>;

    Ref<SceneObject> _movingTransform;
    std::vector<Ref<SceneObject>> _path;
    Ease _easeMode = Ease::OutCubic;
    float _duration = 1;
};

/// The same on a template, for what is made during play: the save keeps it until it is taken.
class SpawnedCollectable : public Spawnable, public IActvatable {
public:
    SceneObject& sceneObject() override { return object(); }
    bool CanInteract(IInteractor& interactor) override;
    void OnInteract(IInteractor& interactor) override;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }
    void SetInteractable(bool interactable) { _interactable = interactable; }

private:
    friend struct Description<SpawnedCollectable>;

    std::vector<Ref<IInteractionRequirement>> _requirements;
    DialogueRequirements _otherRequirements;
    Ref<ItemId> _itemId;
    int _count = 1;
    Ref<SoundEventEmitter> _pickupSound;
    bool _interactable = true;
};
