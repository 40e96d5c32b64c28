#pragma once

#include "core/save/Guid.h"
#include "engine/object/Layers.h"
#include "input/prompts/MobileInteractTypes.h"
#include "movement/mover/MoverContracts.h"

#include <optional>
#include <string>
#include <vector>

class CharacterAnimation;
class CharacterMover;
class IDropTarget;
class IGrabable;
class IPickupable;
class Sprite;

// What the hero can use, carry, place, grab and climb. His interactor finds these things around him, chooses one,
// and calls what it offers.

/// The one who interacts.
class IInteractor {
public:
    virtual ~IInteractor() = default;
    virtual SceneObject& sceneObject() = 0;
    virtual CharacterMover* mover() = 0;
    virtual CharacterAnimation* Anim() = 0;

    /// Lets go of what it holds; that may refuse unless forced.
    virtual void Release(bool force) = 0;
    /// Holds another thing from now on.
    virtual void Regrab(IGrabable& grabbable) = 0;
    virtual void PickUpItem(IPickupable& pickup) = 0;
};

/// Shows that its object is the chosen one.
class IHighlight {
public:
    virtual ~IHighlight() = default;
    virtual void SetHighlight(bool active) = 0;
};

class IHighlightable {
public:
    virtual ~IHighlightable() = default;
    /// Where it stands counts for distances.
    virtual SceneObject& sceneObject() = 0;
    /// Those on its object and below, as they were when first asked for.
    virtual const std::vector<Ref<IHighlight>>& highlights();

private:
    std::optional<std::vector<Ref<IHighlight>>> _highlights;
};

/// Whatever the hero's interactor may choose.
class IInteractionObject : public virtual IHighlightable {
public:
    /// Added to the interactor's reach.
    virtual float additionalInteractDistance() const { return 0; }
    /// The hero has it on. As it is always nearest to him, everything in view comes before it.
    virtual bool isWorn() const { return false; }
    /// What between the two keeps them apart; nothing when empty.
    virtual LayerMask interactionRaycastBlockingLayers() const
    {
        return {Layers::Mask("Interaction Raycast Blocker")};
    }
    /// What the interact button shows beside it.
    virtual MobileInteractTypes interactIcon() const { return MobileInteractTypes::Talk; }
};

class IInteractable : public virtual IInteractionObject {
public:
    virtual bool CanInteract(IInteractor& interactor) = 0;
};

/// Does something of its own when it is used.
class IActvatable : public virtual IInteractable {
public:
    virtual void OnInteract(IInteractor& interactor) = 0;
};

/// A kind of thing that can be carried.
class PickupableId : public GuidAsset {};

/// Something that can be carried. Its bearer goes at its speed, and doesn't sprint.
class IPickupable : public virtual IInteractable, public virtual IMovementSpeedModifier {
public:
    /// How long the button is to be held, in seconds; 0 takes it at once.
    virtual float pickupTime() const = 0;
    virtual Sprite* carrySprite() const = 0; // shown in the hand
    virtual bool allowDropOnPlatform() const = 0;
    virtual bool allowDropInWater() const = 0;
    virtual PickupableId* id() const = 0;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }

    /// The button is being held.
    virtual void OnBeginGrab() = 0;
    virtual void OnPickup() = 0;
    /// It has been put into the world.
    virtual void OnDrop(Vector3 forward) = 0;
    /// Before the target receives it.
    virtual void OnPlace(IDropTarget& target) = 0;

    bool isActive() const override { return true; } // although its object is hidden
    bool blockSprint() const override { return true; }
};

/// Takes over the one who grabs it.
class IGrabable {
public:
    virtual ~IGrabable() = default;
    virtual void OnGrab(IInteractor& interactor) = 0;
    /// Whether it has let go.
    virtual bool OnRelease(IInteractor& interactor, bool force) = 0;
    /// Where its holder is put down.
    virtual std::optional<Vector3> releasePosition() const = 0;
};

/// Grabbed with the interact button.
class IInteractionGrabable : public virtual IInteractable, public virtual IGrabable {
public:
    virtual bool releaseOnInteract() const = 0;
    virtual bool releaseOnInteractEnd() const = 0;
    virtual bool keepInteractionPrompt() const = 0;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::Hold; }
    /// The holder's animation state that ends with the button.
    virtual std::string completeAnimationTrigger() const { return ""; }
};

/// Climbed with the jump button, or by walking against it.
class IJumpInteractSpot : public virtual IGrabable, public virtual IHighlightable {
public:
    virtual bool interactable() const = 0;
    /// How long the hero has to push, in seconds.
    virtual float movementWaitTime() const = 0;
};

/// A place for something that is carried.
class IDropTarget : public virtual IInteractionObject {
public:
    virtual bool IsAcceptingItem(IPickupable* item) const = 0;
    virtual void ReceiveItem(IPickupable& item) = 0;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::Drop; }
};

/// Does something with what is carried, which stays in the hand.
class IPickupInteractionSpot : public virtual IInteractionObject {
public:
    virtual bool AcceptItem(IPickupable* item) = 0;
    virtual void UseItem(IPickupable& item) = 0;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }
};

/// The same for one class of things that are carried; others are refused.
template <class T>
class IPickupInteractionSpotFor : public IPickupInteractionSpot {
public:
    virtual bool AcceptItem(T& item) = 0;
    virtual void UseItem(T& item) = 0;

    bool AcceptItem(IPickupable* item) override
    {
        T* fitting = dynamic_cast<T*>(item);
        return fitting && AcceptItem(*fitting);
    }
    void UseItem(IPickupable& item) override
    {
        if (T* fitting = dynamic_cast<T*>(&item))
            UseItem(*fitting);
    }
};

/// Draws what is dropped near it.
class IDropSnapPoint {
public:
    virtual ~IDropSnapPoint() = default;
    virtual Vector3 targetPosition() const = 0;
};
