/*
 * Makes objects in a scene follow the current language, which LocalisationSettings holds as an
 * index. LocalizedSprite and EnableForLanguage apply it when enabled and again at
 * NLocalisationChange; PredefineLanguage asks for an index when it is created, and
 * LocalisationSettings passes an accepted one on to the others by that message.
 */
#include "text/localisation/LanguageSwitches.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"
#include "text/localisation/LocalisationSettings.h"

RECORD(LocalizedSprite::LangSpriteRef)
    .field("languageIndex", &LocalizedSprite::LangSpriteRef::languageIndex)
    .field("sprite", &LocalizedSprite::LangSpriteRef::sprite);

COMPONENT(LocalizedSprite)
    .field("defaultSprite", &LocalizedSprite::_defaultSprite)
    .field("localizedVariants", &LocalizedSprite::_localizedVariants);

COMPONENT(EnableForLanguage)
    .field("languageIndex", &EnableForLanguage::_languageIndex)
    .field("negateLanguage", &EnableForLanguage::_negateLanguage);

COMPONENT(PredefineLanguage).field("languageIndex", &PredefineLanguage::_languageIndex);

// ---- LocalizedSprite ----

void LocalizedSprite::OnEnable()
{
    _spriteRenderer = Get<SpriteRenderer>();
    _image = Get<Image>();
    if (!_spriteRenderer && !_image)
        return;
    _whileEnabled.ToPersistent<NLocalisationChange, &LocalizedSprite::OnLocalisationChanged>(this);
    // The language may have changed while this was disabled and not listening.
    OnLocalisationChanged();
}

void LocalizedSprite::OnLocalisationChanged()
{
    // Stays if no variant has the current index. A variant that has it wins even with an empty
    // sprite.
    Sprite* sprite = _defaultSprite;
    for (const LangSpriteRef& variant : _localizedVariants)
        if (variant.languageIndex == LocalisationSettings::languageIndex())
            sprite = variant.sprite;
    if (_spriteRenderer)
        _spriteRenderer->sprite = sprite;
    if (_image)
        _image->SetSprite(sprite);
}

// ---- EnableForLanguage ----

void EnableForLanguage::OnEnable()
{
    Apply();
}

void EnableForLanguage::OnDisable()
{
    // Runs also when Apply switches its own object off, so Apply must add the listener after
    // SetActive.
    Messenger::RemoveListener<NLocalisationChange, &EnableForLanguage::Apply>(this);
}

void EnableForLanguage::Apply()
{
    int current = LocalisationSettings::languageIndex();
    Log::Info("Will check if language is " + std::to_string(_languageIndex) + " : and it is actually " +
              std::to_string(current));
    // The negation flips the comparison: for index 1 with _negateLanguage, language 1 gives true
    // != true, so off, and language 0 gives false != true, so on.
    object().SetActive((current == _languageIndex) != _negateLanguage);
    // Also when that has just disabled it: the right language has to bring it back.
    Messenger::AddPersistentListener<NLocalisationChange, &EnableForLanguage::Apply>(this);
}

// ---- PredefineLanguage ----

void PredefineLanguage::OnCreate()
{
    LocalisationSettings::SetLanguageIndex(_languageIndex);
}
