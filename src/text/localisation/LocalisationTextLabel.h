#pragma once

#include "engine/object/SceneObject.h"
#include "text/localisation/LocalisedText.h"

#include <string>

class RicherTextfield;
class RichText;

/// Keeps a text component filled with the text of one key, in the current language. A disabled one stays as
/// it is until the next change.
class LocalisationBaseText : public Component {
public:
    const std::string& key() const { return _key; }

    void OnCreate() override;

protected:
    friend struct Description<LocalisationBaseText>;

    virtual void SetText(const std::string& text) = 0;

private:
    void OnLocalisationChanged();

    TextKey _key;
};

/// For plain labels, on canvases and in the world.
class LocalisationTextLabel : public LocalisationBaseText {
protected:
    friend struct Description<LocalisationTextLabel>;

    void SetText(const std::string& text) override;

private:
    Ref<RichText> _textfield; // the one on the same object unless set
};

/// For texts with tags that move them. Shown at once.
class LocalisationRicherTextfield : public LocalisationBaseText {
protected:
    friend struct Description<LocalisationRicherTextfield>;

    void SetText(const std::string& text) override;

private:
    Ref<RicherTextfield> _textfield; // likewise
};
