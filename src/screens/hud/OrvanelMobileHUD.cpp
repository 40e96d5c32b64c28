#include "screens/hud/OrvanelMobileHUD.h"

#include "core/messages/PlayerMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "story/inventory/InventorySaveDataManager.h"
#include "story/inventory/ItemId.h"
#include "tunes/TuneSettings.h"

COMPONENT(OrvanelMobileHUD)
    .needs("interactButton", &OrvanelMobileHUD::_interactButton)
    .needs("harmoicaIcon", &OrvanelMobileHUD::_harmoicaIcon);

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

static bool HasInstrument()
{
    const TuneSettings* settings = TuneSettings::instance();
    return settings && std::ranges::any_of(std::array{Tune::Lure, Tune::Sleep, Tune::Scare}, [&](Tune tune) {
               return InventorySaveDataManager::HasItem(settings->GetTuneData(tune)->item());
           });
}

void OrvanelMobileHUD::OnUpdate()
{
    bool isUseful = HasInstrument();
    if (_harmoicaIcon->activeSelf() == isUseful)
        return;
    _harmoicaIcon->SetActive(isUseful);
    if (isUseful)
        Tween::PunchScale(_harmoicaIcon->transform(), Vector3(1.3f), 0.5f, 5, 0.5f).SetDelay(1);
}
