/*
 * Decides which of the objects in a guard's view count as the hero, another guard or a sign. The
 * base template walks the visible targets and takes the first one that has the wanted component
 * and passes Filter; the filters here narrow that choice. The words at the end let a mind name
 * each event together with its settings.
 */
#include "characters/guards/GuardSight.h"

#include "ai/minds/MindPage.h"
#include "engine/object/Describe.h"
#include "interactables/pickups/ParkSigns.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

COMPONENT(PlayerInFovEvent)
    .field("fov", &PlayerInFovEvent::_fov)
    .field("guard", &PlayerInFovEvent::_guard)
    .field("requirePlayerInLight", &PlayerInFovEvent::_requirePlayerInLight);
COMPONENT(GuardInFovEvent)
    .field("fov", &GuardInFovEvent::_fov)
    .field("onlyAllerted", &GuardInFovEvent::_onlyAllerted);

/// He sees a sign, standing or lying.
class SignInFovEvent : public ComponentInFovEvent<ParkSignPickup> {
    friend struct Description<SignInFovEvent>;
};
COMPONENT(SignInFovEvent).field("fov", &SignInFovEvent::_fov);

static const MindWords words[] = {
    {"he sees the hero in the light", "PlayerInFovEvent", {{"requirePlayerInLight", true}}},
    {"he sees the hero", "PlayerInFovEvent"},
    {"he sees a guard run", "GuardInFovEvent", {{"onlyAllerted", true}}},
    {"he sees a guard", "GuardInFovEvent"},
    {"he sees a sign", "SignInFovEvent"},
};

bool PlayerInFovEvent::Filter(PlayerCharacter& player) const
{
    // The place is checked only when there is a guard to ask; a hero who stands where that guard
    // may not go is passed over.
    return !player.isHidden() && (!_requirePlayerInLight || player.isInLight()) &&
           (!guard() || guard()->IsLegalTargetPosition(player.mover()->position()));
}

bool GuardInFovEvent::Filter(ParkGuardNewAI& seen) const
{
    // His own body never counts. Without a guard around the event, nobody is left out for that
    // reason.
    return &seen != guard() && (!_onlyAllerted || seen.isChasingPlayer());
}
