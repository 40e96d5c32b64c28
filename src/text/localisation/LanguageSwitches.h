#pragma once

#include "engine/event/Listening.h"
#include "engine/object/SceneObject.h"

#include <vector>

class Image;
class Sprite;
class SpriteRenderer;

// What looks different from language to language. Languages are known by their index.

/// Shows the picture of the current language.
class LocalizedSprite : public Component {
public:
    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<LocalizedSprite>;

    struct LangSpriteRef {
        int languageIndex = 0;
        Ref<Sprite> sprite;
    };
    friend struct Description<LangSpriteRef>;

    void OnLocalisationChanged();

    Ref<Sprite> _defaultSprite;
    std::vector<LangSpriteRef> _localizedVariants; // of several for a language, the last counts
    Ref<SpriteRenderer> _spriteRenderer;
    Ref<Image> _image;
    Listening _whileEnabled;
};

/// Its object is there in one language only, or in all others.
class EnableForLanguage : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<EnableForLanguage>;

    void Apply();

    int _languageIndex = 0;
    bool _negateLanguage = false;
};

/// Sets the game to a language when its scene begins. What the player chose stays stored.
class PredefineLanguage : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<PredefineLanguage>;

    int _languageIndex = 0;
};
