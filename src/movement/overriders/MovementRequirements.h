#pragma once

#include "core/contracts/Contracts.h"
#include "engine/navigation/NavigationAreas.h"
#include "engine/object/Component.h"

class CharacterMover;
class NavigationAgent;

/// Satisfied while nobody has a character's position.
class PositionOverriderInteractionRequirement : public Component, public IInteractionRequirement {
public:
    bool isSatisfied() const override;

private:
    friend struct Description<PositionOverriderInteractionRequirement>;
    Ref<CharacterMover> _mover;
};

/// Satisfied while a character doesn't sprint.
class SprintingInteractionRequirement : public Component, public IInteractionRequirement {
public:
    bool isSatisfied() const override;

private:
    friend struct Description<SprintingInteractionRequirement>;
    Ref<CharacterMover> _mover;
};

/// Satisfied while somebody stands on ground of certain areas.
class NavMeshInteractionRequirement : public Component, public IInteractionRequirement {
public:
    bool isSatisfied() const override;

private:
    friend struct Description<NavMeshInteractionRequirement>;
    AreaMask _navMeshLayers{0};
    Ref<NavigationAgent> _agent;
};
