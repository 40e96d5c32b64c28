#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/Event.h"

#include <string>

class InputControl;
class Label;
class TextCaret;

/// A text that the player writes. Clicking or submitting it begins the writing; leaving it, the enter key or
/// escape ends it. Until then the keyboard does nothing else.
class InputField : public Selectable,
                   public IPointerClickHandler,
                   public IDragHandler,
                   public ISubmitHandler,
                   public ICancelHandler {
public:
    Event<const std::string&> onValueChanged;

    bool selectsAllOnFocus = false; // what is written then takes the place of what was there

    std::string text() const;
    /// Tells of it when it is another.
    void SetText(const std::string& text);

    bool isWriting() const { return _isWriting; }
    void BeginWriting();
    void EndWriting();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnSubmit() override { BeginWriting(); }
    void OnCancel() override { EndWriting(); }
    void OnDeselect() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<InputField>;

    void OnTyped(const std::string& text);
    void OnControl(InputControl& control);
    /// What a key other than those of letters does.
    void PressKey(const std::string& key);
    void PressShortcut(const std::string& key);

    void MoveCaret(int index, bool selects);
    /// To the line above or below.
    int NextLine(int direction) const;
    int IndexAt(Vector2 screenPosition) const;
    /// In place of what is selected.
    void Write(const std::u32string& text);
    std::u32string Selected() const;
    /// Brings text, caret and placeholder up to date.
    void Show();
    void KeepCaretInSight();

    Ref<Label> _label;
    Ref<Graphic> _placeholder; // shown while there is no text
    int _characterLimit = 0;   // none when 0
    bool _isMultiline = false;

    std::u32string _text;
    int _caret = 0;
    int _anchor = 0; // the other end of what is selected
    bool _isWriting = false;
    int64_t _changedIn = -1; // the frame in which writing began or ended: its key must not do more

    std::string _heldKey;
    double _nextRepeat = 0;
    Ref<TextCaret> _mark;
    Vector2 _restPosition{0}; // of the label, before it was moved to keep the caret in sight
};
