#include "movement/MovingActor.h"

#include "engine/object/Describe.h"

ASSET(MovingActorType).base<GuidAsset>();
COMPONENT(MovingActor).field("actorType", &MovingActor::_actorType);
