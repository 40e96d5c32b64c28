/*
 * Shows the end panel and hides the HUD when an object with the set tag first comes in;
 * _isTriggered stays set, so later ones do nothing.
 */
#include "levels/doors/EndGameTrigger.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "levels/LevelScreens.h"

COMPONENT(EndGameTrigger).field("collisionTag", &EndGameTrigger::_collisionTag);

void EndGameTrigger::OnTriggerEnter(Collider& other)
{
    if (_isTriggered || _collisionTag.empty() || other.object().tag() != _collisionTag)
        return;
    _isTriggered = true;
    Messenger::Dispatch(CShowEndPanel{});
    LevelScreens::HideHud();
}
