/*
 * Gives StandardButton four labelled variants. Two of them pass their text on to the label they
 * hold, which keeps the only copy of it. The other two add a handler to onClickDirect while they
 * initialise, so their action runs from the base's click routine and not inside the pointer event
 * itself.
 */
#include "ui/buttons/LabelledButtons.h"

#include "core/levels/LevelSettings.h"
#include "core/levels/LevelStart.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "text/richer/RicherTextfield.h"

COMPONENT(LevelButton)
    .base<StandardButton>()
    .needs("levelSettings", &LevelButton::_levelSettings)
    .field("textfield", &LevelButton::_textfield);
COMPONENT(TextButton).base<StandardButton>().needs("txtLabel", &TextButton::_txtLabel);
COMPONENT(RicherTextButton).base<StandardButton>().needs("txtLabel", &RicherTextButton::_txtLabel);
COMPONENT(SaveStateButton).base<StandardButton>().needs("textfield", &SaveStateButton::_textfield);

void LevelButton::Initialise()
{
    // This check must come before the base call, which sets the flag. Behind it the handler would
    // never be added.
    if (isInitialised())
        return;
    StandardButton::Initialise();
    onClickDirect.Add(this,
                      [this](StandardButton&) { Messenger::Dispatch(CLoadLevel{.level = _levelSettings}); });
}

const std::string& TextButton::text() const
{
    return _txtLabel->text();
}

void TextButton::SetText(const std::string& text)
{
    _txtLabel->SetText(text);
}

const std::string& RicherTextButton::text() const
{
    return _txtLabel->text();
}

void RicherTextButton::SetText(const std::string& text)
{
    _txtLabel->SetText(text);
}

void SaveStateButton::Initialise()
{
    if (isInitialised())
        return;
    StandardButton::Initialise();
    // The lambda looks up onClick at the time of the click, so a callback set after Initialise
    // still counts.
    onClickDirect.Add(this, [this](StandardButton&) { onClick(); });
}

void SaveStateButton::SetText(const std::string& text)
{
    _textfield->SetText(text);
}
