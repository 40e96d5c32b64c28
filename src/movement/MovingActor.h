#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "core/save/Guid.h"

/// A kind of character that rules of a level apply to.
class MovingActorType : public GuidAsset {};

/// Says of which kind a character is.
class MovingActor : public RegistryComponent<MovingActor> {
public:
    const MovingActorType* type() const { return _actorType; }

private:
    friend struct Description<MovingActor>;
    Ref<MovingActorType> _actorType;
};
