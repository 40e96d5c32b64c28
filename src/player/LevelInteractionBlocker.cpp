#include "player/LevelInteractionBlocker.h"

#include "core/level/LevelManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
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
    QGetPlayer query;
    Messenger::Dispatch(query);
    if (_controller || !query.player || !query.player->interactionBlocker())
        return;
    _controller = query.player->interactionBlocker();
    _controller->AddInteractionBlocker(this);
}

void LevelInteractionBlocker::OnDestroy()
{
    if (_controller)
        _controller->RemoveInteractionBlocker(this);
}
