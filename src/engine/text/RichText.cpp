/*
 * Keeps a text and brings its layout up to date only when someone asks. Setters store a value,
 * drop what depends on it and call a hook; read() then reads the text anew if needed, and layout()
 * arranges it for the present box. Paint draws through layout() and raises onChanged when text or
 * size differ from what was told last.
 */
#include "engine/text/RichText.h"

#include "engine/run/PerRun.h"

static PerRun<Event<RichText&>> changed;

static PerRun<RichText::Translation> translation;

void RichText::SetTranslation(Translation ofTheGame)
{
    *translation = ofTheGame;
}

Event<RichText&>& RichText::onChanged()
{
    return *changed;
}

void RichText::SetText(std::string text)
{
    if (text == _text)
        return;
    _text = std::move(text);
    // The looks belong to the old characters by index.
    _looks.clear();
    Reread();
}

void RichText::SetMarkup(bool hasMarkup)
{
    if (hasMarkup == _hasMarkup)
        return;
    _hasMarkup = hasMarkup;
    Reread();
}

void RichText::SetFont(Font* font)
{
    if (font == _font.get())
        return;
    _font = font;
    Reread();
}

void RichText::Reread()
{
    _isRead = false;
    OnTextChanged();
}

const TextLayout& RichText::read() const
{
    if (!_isRead) {
        _layout.Read(!_hasMarkup    ? ReadPlain(_text)
                     : *translation ? ReadMarkup((*translation)(_text, *this))
                                    : ReadMarkup(_text),
                     _font ? _font.get() : Font::Default());
        _isRead = true;
        // What was arranged belongs to the old reading, so Reread need not clear this flag itself.
        _isArranged = false;
    }
    return _layout;
}

const TextLayout& RichText::layout() const
{
    read();
    Rect box = this->box();
    // The box has no setter here, so a change of it is noticed only by comparing.
    if (!_isArranged || box != _arrangedBox) {
        _layout.Arrange(_settings, box);
        _isArranged = true;
        _arrangedBox = box;
    }
    return _layout;
}

float RichText::preferredWidth() const
{
    return read().Measure(_settings, 0).x;
}

float RichText::leastWidth() const
{
    return read().WidestWord(_settings);
}

float RichText::preferredHeight() const
{
    return read().Measure(_settings, box().width).y;
}

void RichText::SetOutline(Color outline)
{
    if (outline == _outline)
        return;
    _outline = outline;
    OnLooksChanged();
}

void RichText::SetVisibleCharacters(int count)
{
    if (count == _visibleCharacters)
        return;
    _visibleCharacters = count;
    OnLooksChanged();
}

std::vector<CharacterLook>& RichText::EditLooks()
{
    _looks.resize(read().characterCount());
    OnLooksChanged();
    return _looks;
}

void RichText::Paint(DrawList& list, Color color)
{
    layout().Draw(list, color, _outline, _looks, _visibleCharacters);
    if (_text == _toldText && _layout.size() == _toldSize)
        return;
    // Noted before the event, so a listener that leads back here with the same text and size
    // raises no second one.
    _toldText = _text;
    _toldSize = _layout.size();
    onChanged()(*this);
}
