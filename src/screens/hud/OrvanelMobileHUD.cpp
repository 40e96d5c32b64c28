/*
 * Switches the touch buttons on and off by two ways. The interact button follows a message about
 * what is near, while the music buttons are checked against the gameplay data on each update.
 */
#include "screens/hud/OrvanelMobileHUD.h"

#include "core/messages/PlayerMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "progress/inventory/UIGameplayData.h"

COMPONENT(OrvanelMobileHUD)
    .needs("interactButton", &OrvanelMobileHUD::_interactButton)
    .needs("harmoicaIcon", &OrvanelMobileHUD::_harmoicaIcon)
    .field("nextInstrumentButton", &OrvanelMobileHUD::_nextInstrumentButton)
    .needs("uiGameplayData", &OrvanelMobileHUD::_uiGameplayData);

void OrvanelMobileHUD::OnCreate()
{
    Messenger::AddPersistentListener<NPlayerUpdateInteractablesNearby,
                                     &OrvanelMobileHUD::OnInteractablesNearby>(this);
}

void OrvanelMobileHUD::OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message)
{
    using enum MobileInteractTypes;
    // Climbing and jumping count as nothing to interact with, just like None.
    bool isUseful = message.iconType != None && message.iconType != Climb && message.iconType != Jump;
    // Alpha becomes 1 or 0. The object stays active, so the other two switches keep the unseen
    // button from taking touches.
    _interactButton->SetAlpha(isUseful);
    _interactButton->SetInteractable(isUseful);
    _interactButton->SetBlocksRaycasts(isUseful);
}

void OrvanelMobileHUD::OnUpdate()
{
    // This button is optional, unlike the others.
    if (_nextInstrumentButton)
        _nextInstrumentButton->SetActive(_uiGameplayData->hasMoreThanOneInstrument());
    bool isUseful = _uiGameplayData->hasInstrument();
    // Past this point the state has just changed, so the icon hops once when the instrument comes
    // and not on every frame.
    if (_harmoicaIcon->activeSelf() == isUseful)
        return;
    _harmoicaIcon->SetActive(isUseful);
    if (isUseful)
        Tween::PunchScale(_harmoicaIcon->transform(), Vector3(1.3f), 0.5f, 5, 0.5f).SetDelay(1);
}
