#include "engine/canvas/controls/InputField.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/window/TextEntry.h"

#include <cmath>

/// Keeps the label from being empty, so that it knows where the caret goes.
static constexpr char32_t nothing = U'\x200B';

/// The caret and what is selected, drawn over the label above it.
class TextCaret : public Graphic {
public:
    int begin = 0;
    int end = 0;

    void Paint(CanvasPainter& painter) override
    {
        const Label* label = object().parent()->Get<Label>();
        if (!label)
            return;
        const TextLayout& layout = label->layout();
        if (begin == end) {
            bool isLit = std::fmod(Time::realNow() - _since, 1.0) < 0.5;
            Rect caret = layout.CaretAt(begin);
            float width = std::max(1.0f, caret.height / 16);
            if (isLit)
                painter.AddQuad({caret.x - width / 2, caret.y, width, caret.height}, {}, label->color());
            return;
        }
        Color faint = label->color();
        faint.a *= 0.3f;
        for (const TextLayout::Line& line : layout.lines())
            for (int i = std::max(begin, line.begin); i < std::min(end, line.end); ++i) {
                const TextLayout::Character& each = layout.character(i);
                painter.AddQuad({each.place.x, line.place.y, each.advance * each.size, line.height}, {},
                                faint);
            }
    }

    void OnUpdate() override
    {
        if (auto half = int((Time::realNow() - _since) * 2); std::exchange(_shownHalf, half) != half)
            Redraw();
    }

    void Select(int from, int to)
    {
        begin = std::min(from, to);
        end = std::max(from, to);
        _since = Time::realNow();
        Redraw();
    }

private:
    double _since = 0; // the caret blinks from here on
    int _shownHalf = 0;
};

COMPONENT(TextCaret).base<Graphic>();

COMPONENT(InputField)
    .base<Selectable>()
    .field("label", &InputField::_label)
    .field("placeholder", &InputField::_placeholder)
    .field("characterLimit", &InputField::_characterLimit)
    .field("isMultiline", &InputField::_isMultiline)
    .property("text", &InputField::text, &InputField::SetText);

std::string InputField::text() const
{
    return ToUtf8(_text);
}

void InputField::SetText(const std::string& text)
{
    std::u32string codes = ToCodePoints(text);
    if (codes == _text)
        return;
    _text = std::move(codes);
    _caret = _anchor = int(_text.size());
    Show();
    onValueChanged(this->text());
}

void InputField::OnCreate()
{
    Input::onText().Add(this, &InputField::OnTyped);
    Input::onControl().Add(this, &InputField::OnControl);
    if (!_label)
        _label = GetInChildren<Label>(true);
    if (!_label)
        return;
    _label->SetMarkup(false);
    _label->SetWraps(_isMultiline);
    _restPosition = _label->rectTransform().anchoredPosition();

    SceneObject& mark = SceneObject::Create("Caret", &_label->object());
    RectTransform& place = RectTransform::Of(mark);
    place.SetPivot(_label->rectTransform().pivot());
    place.SetAnchors({0, 0}, {1, 1});
    place.SetSizeDelta({0, 0});
    place.SetAnchoredPosition({0, 0});
    _mark = &mark.Add<TextCaret>();
    _mark->SetRaycastTarget(false);
    _mark->SetEnabled(false);
    Show();
}

void InputField::BeginWriting()
{
    if (_isWriting || !isUsable() || !isActiveAndEnabled())
        return;
    Select();
    _isWriting = true;
    _changedIn = Time::frame();
    Input::SetWriting(true);
    TextEntry::ShowKeyboard(true);
    _anchor = 0;
    MoveCaret(int(_text.size()), selectsAllOnFocus);
}

void InputField::EndWriting()
{
    if (!_isWriting)
        return;
    _isWriting = false;
    _changedIn = Time::frame();
    _heldKey.clear();
    Input::SetWriting(false);
    TextEntry::ShowKeyboard(false);
    Show();
}

// ---- The pointer ----

void InputField::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    if (_isWriting && event.isMain())
        MoveCaret(IndexAt(event.position), false);
}

void InputField::OnPointerClick(const PointerEvent& event)
{
    if (_isWriting || !event.isMain())
        return;
    BeginWriting();
    if (_isWriting && !selectsAllOnFocus)
        MoveCaret(IndexAt(event.position), false);
}

void InputField::OnDrag(const PointerEvent& event)
{
    if (_isWriting)
        MoveCaret(IndexAt(event.position), true);
}

void InputField::OnDeselect()
{
    Selectable::OnDeselect();
    EndWriting();
}

void InputField::OnDisable()
{
    EndWriting();
    Selectable::OnDisable();
}

int InputField::IndexAt(Vector2 screenPosition) const
{
    Vector3 point;
    if (!_label || !_label->canvas() || !_label->canvas()->ToWorld(screenPosition, point))
        return _caret;
    return _label->layout().IndexAt(Vector2(_label->transform().ToLocal(point)));
}

// ---- The keyboard ----

void InputField::OnTyped(const std::string& text)
{
    if (_isWriting && _changedIn != Time::frame())
        Write(ToCodePoints(text));
}

void InputField::OnControl(InputControl& control)
{
    if (!_isWriting || _changedIn == Time::frame() || !control.device().Is("Keyboard"))
        return;
    if (!control.isPressed()) {
        if (control.name() == _heldKey)
            _heldKey.clear();
        return;
    }
    if (control.isNewlyPressed() && !control.isDerived()) {
        _heldKey = control.name();
        _nextRepeat = Time::realNow() + 0.4;
        PressKey(_heldKey);
    }
}

void InputField::OnUpdate()
{
    if (!_isWriting || _heldKey.empty() || Time::realNow() < _nextRepeat)
        return;
    _nextRepeat = Time::realNow() + 0.04;
    PressKey(std::string(_heldKey));
}

static bool IsHeld(const char* key)
{
    InputDevice* keyboard = InputDevices::Current("Keyboard");
    InputControl* control = keyboard ? keyboard->Find(key) : nullptr;
    return control && control->isPressed();
}

void InputField::PressKey(const std::string& key)
{
    if (IsHeld("ctrl"))
        return PressShortcut(key);
    bool selects = IsHeld("shift");
    auto last = int(_text.size());
    if (key == "backspace" || key == "delete") {
        if (_caret == _anchor)
            _anchor = std::clamp(_caret + (key == "delete" ? 1 : -1), 0, last);
        Write({});
    } else if (key == "leftArrow") {
        MoveCaret(_caret == _anchor || selects ? _caret - 1 : std::min(_caret, _anchor), selects);
    } else if (key == "rightArrow") {
        MoveCaret(_caret == _anchor || selects ? _caret + 1 : std::max(_caret, _anchor), selects);
    } else if (key == "upArrow" || key == "downArrow") {
        MoveCaret(NextLine(key == "upArrow" ? -1 : 1), selects);
    } else if (key == "home") {
        MoveCaret(0, selects);
    } else if (key == "end") {
        MoveCaret(last, selects);
    } else if (key == "enter" || key == "numpadEnter") {
        if (_isMultiline)
            Write(U"\n");
        else
            EndWriting();
    } else if (key == "escape") {
        EndWriting();
    }
}

void InputField::PressShortcut(const std::string& key)
{
    if (key == "a") {
        _anchor = 0;
        MoveCaret(int(_text.size()), true);
    } else if ((key == "c" || key == "x") && _caret != _anchor) {
        TextEntry::SetClipboard(ToUtf8(Selected()));
        if (key == "x")
            Write({});
    } else if (key == "v") {
        Write(ToCodePoints(TextEntry::clipboard()));
    }
}

// ---- The text ----

std::u32string InputField::Selected() const
{
    return _text.substr(std::min(_caret, _anchor), std::abs(_caret - _anchor));
}

void InputField::Write(const std::u32string& text)
{
    std::u32string written;
    size_t room = _characterLimit > 0 ? _characterLimit + Selected().size() : SIZE_MAX;
    for (char32_t each : text) {
        bool isLineEnd = each == U'\n' && _isMultiline;
        if ((each >= U' ' || isLineEnd) && each != 0x7F && _text.size() + written.size() < room)
            written += each;
    }
    int begin = std::min(_caret, _anchor);
    std::u32string before = _text;
    _text.replace(begin, std::abs(_caret - _anchor), written);
    _caret = _anchor = begin + int(written.size());
    Show();
    if (_text != before)
        onValueChanged(this->text());
}

void InputField::MoveCaret(int index, bool selects)
{
    _caret = std::clamp(index, 0, int(_text.size()));
    if (!selects)
        _anchor = _caret;
    Show();
}

int InputField::NextLine(int direction) const
{
    if (!_label)
        return _caret;
    Rect caret = _label->layout().CaretAt(_caret);
    return _label->layout().IndexAt({caret.x, caret.center().y + float(direction) * caret.height});
}

void InputField::Show()
{
    if (_placeholder)
        _placeholder->SetEnabled(_text.empty());
    if (!_label)
        return;
    _label->SetText(_text.empty() ? ToUtf8({&nothing, 1}) : text());
    if (!_mark)
        return;
    _mark->SetEnabled(_isWriting);
    _mark->Select(_caret, _anchor);
    KeepCaretInSight();
}

void InputField::KeepCaretInSight()
{
    RectTransform& place = _label->rectTransform();
    if (!_isWriting)
        return place.SetAnchoredPosition(_restPosition);
    // Where the label rests is the window through which its text is seen.
    Vector2 moved = place.anchoredPosition() - _restPosition;
    Rect window = place.rect(), caret = _label->layout().CaretAt(_caret);
    auto keep = [](float& offset, float low, float high, float from, float to) {
        if (high + offset > to)
            offset = to - high;
        if (low + offset < from)
            offset = from - low;
    };
    keep(moved.x, caret.x, caret.x, window.x, window.xMax());
    keep(moved.y, caret.y, caret.yMax(), window.y, window.yMax());
    place.SetAnchoredPosition(_restPosition + moved);
}
