/*
 * Fills a text component from a key, once on creation and again at language changes. Both ways
 * lead through OnLocalisationChanged, which fetches the text and leaves showing it to the SetText
 * of the subclass.
 */
#include "text/localisation/LocalisationTextLabel.h"

#include "engine/object/Describe.h"
#include "engine/text/RichText.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/richer/RicherTextfield.h"

COMPONENT(LocalisationBaseText).field("key", &LocalisationBaseText::_key);

COMPONENT(LocalisationTextLabel)
    .base<LocalisationBaseText>()
    .field("textfield", &LocalisationTextLabel::_textfield);

COMPONENT(LocalisationRicherTextfield)
    .base<LocalisationBaseText>()
    .field("textfield", &LocalisationRicherTextfield::_textfield);

void LocalisationBaseText::OnCreate()
{
    Messenger::AddPersistentListener<NLocalisationChange, &LocalisationBaseText::OnLocalisationChanged>(this);
    OnLocalisationChanged();
}

void LocalisationBaseText::OnLocalisationChanged()
{
    if (enabled())
        SetText(LocalisationSettings::GetTextValue(_key, true));
}

void LocalisationTextLabel::SetText(const std::string& text)
{
    if (!_textfield)
        _textfield = Get<RichText>();
    // If the object has no such component, the text is dropped and the next call looks again.
    if (_textfield)
        _textfield->SetText(text);
}

void LocalisationRicherTextfield::SetText(const std::string& text)
{
    if (!_textfield)
        _textfield = Get<RicherTextfield>();
    if (!_textfield)
        return;
    _textfield->SetText(text);
    // SetText by itself leaves the characters hidden; this brings them up together, a moment later
    // and without the pauses.
    _textfield->RevealAllText();
}
