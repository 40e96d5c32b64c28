#include "screens/popups/BasePopup.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/run/PerRun.h"
#include "engine/text/Label.h"
#include "text/localisation/LocalisationSettings.h"
#include "ui/buttons/StandardButton.h"
#include "ui/effects/RevealBgEffect.h"

COMPONENT(BasePopup)
    .base<RootPanel>()
    .needs("btnClose", &BasePopup::_btnClose)
    .field("btnCloseContent", &BasePopup::_btnCloseContent)
    .field("itemIcon", &BasePopup::_itemIcon)
    .field("title", &BasePopup::_title)
    .field("description", &BasePopup::_description)
    .field("bgEffect", &BasePopup::_bgEffect)
    .field("contentCG", &BasePopup::_contentCG)
    .field("particleSystem", &BasePopup::_particleSystem)
    .field("stopPlayerInput", &BasePopup::stopPlayerInput);

/// What was said last, of all popups together.
static PerRun<NPopupChangedShowing> showing;

void BasePopup::OnCreate()
{
    RootPanel::OnCreate();
    if (_itemIcon)
        _usualIcon = _itemIcon->sprite();
}

/// Also one that still waits for its delay goes with the level.
void BasePopup::Show(float delay)
{
    _whileInLevel.End();
    _whileInLevel.To<NLevelUnloading, &BasePopup::HideForced>(this);
    _whileInLevel.To<NLocalisationChange, &BasePopup::OnLanguageChanged>(this);
    RootPanel::Show(delay);
}

void BasePopup::OnShowStart()
{
    RootPanel::OnShowStart();
    if (showing->isShowing && (showing->stopPlayerInput || !stopPlayerInput))
        return;
    *showing = {.isShowing = true, .stopPlayerInput = stopPlayerInput};
    Messenger::Dispatch(*showing);
}

void BasePopup::OnShowComplete()
{
    RootPanel::OnShowComplete();
    Messenger::Dispatch(NPopupShowing{.popup = this, .isInstruction = isInstruction()});
}

void BasePopup::OnHideComplete()
{
    _whileInLevel.End();
    RootPanel::OnHideComplete();
    *showing = {.isShowing = false, .stopPlayerInput = stopPlayerInput};
    Messenger::Dispatch(*showing);
}

void BasePopup::SetIcon(Sprite* sprite)
{
    if (_itemIcon)
        _itemIcon->SetSprite(sprite ? sprite : _usualIcon.get());
}

void BasePopup::SetTitle(const std::string& text)
{
    if (_title)
        _title->SetText(text);
}

void BasePopup::SetDescription(const std::string& text)
{
    if (_description)
        _description->SetText(text);
}
