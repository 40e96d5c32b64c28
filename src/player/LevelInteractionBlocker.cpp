#include "player/LevelInteractionBlocker.h"

#include "core/messages/LevelMessages.h"
#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "player/PlayerCharacter.h"

COMPONENT(LevelInteractionBlocker)
    .field("blockedInteractions", &LevelInteractionBlocker::_blockedInteractions);

void LevelInteractionBlocker::OnCreate()
{
    Messenger::AddListener<NLevelReady, &LevelInteractionBlocker::Register>(this);
    if (LevelManager::isReady()) // its chunk came later
        Register();
}

void LevelInteractionBlocker::Register()
{
    PlayerCharacter* hero = FindHero();
    if (_controller || !hero || !hero->interactionBlocker())
        return;
    _controller = hero->interactionBlocker();
    _controller->AddInteractionBlocker(this);
}

void LevelInteractionBlocker::OnDestroy()
{
    if (_controller)
        _controller->RemoveInteractionBlocker(this);
}
