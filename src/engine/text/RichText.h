#pragma once

#include "engine/event/Event.h"
#include "engine/text/TextLayout.h"

#include <climits>

/// A marked-up text that is seen somewhere: what `Label` and `WorldText` have in common. See Markup.h for the
/// marks, TextLayout.h for how it finds its place.
class RichText {
public:
    virtual ~RichText() = default;

    /// Told when a text or the space that it takes has changed, once it has been set anew.
    static Event<RichText&>& onChanged();

    /// Turns marks that only the game knows into those of Markup.h, whenever a text is read. None unless set.
    using Translation = std::string (*)(const std::string& text, const RichText& of);
    static void SetTranslation(Translation translation);
    /// For when the same marks have come to mean something else.
    void Reread();

    const std::string& text() const { return _text; }
    void SetText(std::string text);
    /// Whether the text's marks are followed, or shown.
    bool hasMarkup() const { return _hasMarkup; }
    void SetMarkup(bool hasMarkup);

    /// The default one when none.
    Font* font() const { return _font; }
    void SetFont(Font* font);

    /// As large as fits between the two limits, or always `size`.
    bool isAutoSized() const { return _settings.isAutoSized; }
    void SetAutoSized(bool isAutoSized) { Set(_settings.isAutoSized, isAutoSized); }
    float size() const { return _settings.size; }
    void SetSize(float size) { Set(_settings.size, size); }
    float minSize() const { return _settings.minSize; }
    void SetMinSize(float size) { Set(_settings.minSize, size); }
    float maxSize() const { return _settings.maxSize; }
    void SetMaxSize(float size) { Set(_settings.maxSize, size); }

    TextAlign align() const { return _settings.align; }
    void SetAlign(TextAlign align) { Set(_settings.align, align); }
    TextAnchor anchor() const { return _settings.anchor; }
    void SetAnchor(TextAnchor anchor) { Set(_settings.anchor, anchor); }
    bool wraps() const { return _settings.wraps; }
    void SetWraps(bool wraps) { Set(_settings.wraps, wraps); }
    TextOverflow overflow() const { return _settings.overflow; }
    void SetOverflow(TextOverflow overflow) { Set(_settings.overflow, overflow); }
    float lineSpacing() const { return _settings.lineSpacing; }
    void SetLineSpacing(float spacing) { Set(_settings.lineSpacing, spacing); }

    /// Around the letters, for texts before changing grounds. None when it is transparent.
    Color outline() const { return _outline; }
    void SetOutline(Color outline);

    // ---- What it comes to, whatever of it is visible ----

    /// Code points, line breaks and pictures; marks don't count.
    int characterCount() const { return layout().characterCount(); }
    int lineCount() const { return int(layout().lines().size()); }
    /// The room that it takes as it is.
    Vector2 renderedSize() const { return layout().size(); }
    /// Without any line broken for want of width.
    float preferredWidth() const;
    /// With every word in one piece.
    float leastWidth() const;
    /// At its present width.
    float preferredHeight() const;
    /// Up to date with all that was set.
    const TextLayout& layout() const;

    // ---- Showing it bit by bit ----

    static constexpr int all = INT_MAX;

    /// Only so many characters from the beginning are drawn.
    int visibleCharacters() const { return _visibleCharacters; }
    void SetVisibleCharacters(int count);

    /// What to do to each character when it is drawn, one entry for each; free to be changed until then. A
    /// new text begins with plain ones.
    std::vector<CharacterLook>& EditLooks();

protected:
    /// The rectangle that it has to keep to.
    virtual Rect box() const = 0;
    /// To be drawn anew.
    virtual void OnLooksChanged() = 0;
    /// The same, and it may need more or less room.
    virtual void OnTextChanged() = 0;

    void Paint(DrawList& list, Color color);

private:
    template <class T>
    void Set(T& setting, T value)
    {
        if (setting == value)
            return;
        setting = value;
        _isArranged = false;
        OnTextChanged();
    }
    const TextLayout& read() const;

    std::string _text;
    bool _hasMarkup = true;
    Ref<Font> _font;
    TextSettings _settings;

    Color _outline{0, 0, 0, 0};
    int _visibleCharacters = all;
    std::vector<CharacterLook> _looks;

    mutable TextLayout _layout;
    mutable bool _isRead = false;
    mutable bool _isArranged = false;
    mutable Rect _arrangedBox;

    // What was told last.
    std::string _toldText;
    Vector2 _toldSize{0};
};
