/*
 * Keeps the interact button's picture in step with what the player can do nearby. Messages arrive
 * only while the component is enabled, and an override shuts them out.
 */
#include "input/prompts/OrvanelMobilePromptIcon.h"

#include "core/messages/PlayerMessages.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"

COMPONENT(OrvanelMobilePromptIcon)
    .field("icon", &OrvanelMobilePromptIcon::_icon)
    .field("spriteIndexReference", &OrvanelMobilePromptIcon::_spriteIndexReference);

void OrvanelMobilePromptIcon::OnEnable()
{
    _whileEnabled.To<NPlayerUpdateInteractablesNearby, &OrvanelMobilePromptIcon::OnInteractablesNearby>(this);
}

void OrvanelMobilePromptIcon::OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message)
{
    // With nothing nearby, the last picture stays.
    if (!_isOverriding && object().activeInHierarchy() && message.iconType != MobileInteractTypes::None)
        Show(message.iconType);
}

void OrvanelMobilePromptIcon::SetIconOverride(MobilePath path)
{
    if (path != MobilePath::climb && path != MobilePath::jump)
        return;
    // Nothing here resets this, so the pin outlasts disabling and enabling.
    _isOverriding = true;
    Show(MobileInteractTypes::Jump);
}

void OrvanelMobilePromptIcon::Show(MobileInteractTypes type)
{
    // It is sent every frame.
    if (_lastType == type)
        return;
    _lastType = type;
    // Jump is 7, so its sprite needs a list of at least eight; a shorter list clears the image.
    if (_icon)
        _icon->SetSprite(size_t(type) < _spriteIndexReference.size()
                             ? _spriteIndexReference[size_t(type)].get()
                             : nullptr);
}
