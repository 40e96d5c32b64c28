#include "screens/hud/OrvanelMobileHUD.h"

#include "core/messages/PlayerMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"

COMPONENT(OrvanelMobileHUD).needs("interactButton", &OrvanelMobileHUD::_interactButton);

void OrvanelMobileHUD::OnCreate()
{
    Messenger::AddPersistentListener<NPlayerUpdateInteractablesNearby,
                                     &OrvanelMobileHUD::OnInteractablesNearby>(this);
}

void OrvanelMobileHUD::OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message)
{
    using enum MobileInteractTypes;
    bool isUseful = message.iconType != None && message.iconType != Climb && message.iconType != Jump;
    _interactButton->SetAlpha(isUseful);
    _interactButton->SetInteractable(isUseful);
    _interactButton->SetBlocksRaycasts(isUseful);
}
