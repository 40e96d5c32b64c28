#pragma once

#include "core/contracts/Contracts.h"
#include "player/interaction/InteractionContracts.h"
#include "scripting/DialogueRequirement.h"

/// Base of what the hero uses with the interact button, once its requirements are satisfied.
class SimpleInteractableBase : public Component, public IActvatable {
public:
    SceneObject& sceneObject() override { return object(); }
    bool CanInteract(IInteractor& interactor) override;

private:
    friend struct Description<SimpleInteractableBase>;

    std::vector<Ref<IInteractionRequirement>> _requirements;
    DialogueRequirements _otherRequirements;
};
