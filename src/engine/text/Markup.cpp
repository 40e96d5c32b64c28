/*
 * Turns text with tags into characters, each with the number of the mark that holds its style.
 * ReadMarkup cuts the text at angle brackets, ReadTag takes a tag apart, and MarkupReader keeps
 * the list of open tags. A style tag only makes the current mark stale; the next character builds
 * a new one by applying the open tags from oldest to newest. So the inner tag wins, and tags with
 * no text between them add no marks. Unknown tags vanish, while brackets that form no tag stay as
 * text.
 */
#include "engine/text/Markup.h"

#include "engine/text/SpriteSheet.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <charconv>

/// `name`, its value, and further attributes: <sprite="Sheet" index=2>.
struct Tag {
    std::string name; // in lower case
    std::vector<std::pair<std::string, std::string>> attributes;
    bool isEnd = false;

    std::string_view Get(std::string_view attribute) const
    {
        for (const auto& [key, value] : attributes)
            if (key == attribute)
                return value;
        return {};
    }
    // The tag's name is also the key of its first attribute: <size=20> has "size" with the value
    // "20".
    std::string_view value() const { return Get(name); }
};

static std::string Lower(std::string_view text)
{
    std::string lower(text);
    // Changes ASCII letters only, so the bytes of longer UTF-8 characters stay intact.
    for (char& each : lower)
        if (each >= 'A' && each <= 'Z')
            each += 'a' - 'A';
    return lower;
}

static Tag ReadTag(std::string_view text)
{
    Tag tag;
    if (text.starts_with('/')) {
        tag.isEnd = true;
        text.remove_prefix(1);
    }
    if (text.starts_with('#')) { // <#FF0000>
        tag.name = "color";
        // The '#' stays in the value, because ReadColor expects it before digits.
        tag.attributes.emplace_back("color", text);
        return tag;
    }
    // Each round takes one key with its value, if it has one, and the spaces behind. A key without
    // '=' gets an empty value.
    while (!text.empty()) {
        size_t end = std::min(text.find_first_of("= "), text.size());
        std::string key = Lower(text.substr(0, end)), value;
        text.remove_prefix(end);
        if (text.starts_with('=')) {
            text.remove_prefix(1);
            bool isQuoted = text.starts_with('"');
            text.remove_prefix(isQuoted);
            // Without a closing quote the value runs to the end of the tag.
            end = std::min(text.find(isQuoted ? '"' : ' '), text.size());
            value = text.substr(0, end);
            text.remove_prefix(end);
            text.remove_prefix(isQuoted && !text.empty());
        }
        if (tag.name.empty())
            tag.name = key;
        if (!key.empty())
            tag.attributes.emplace_back(std::move(key), std::move(value));
        while (text.starts_with(' '))
            text.remove_prefix(1);
    }
    return tag;
}

template <class T>
static bool ReadNumber(std::string_view text, T& value, int base)
{
    auto result = std::from_chars(text.data(), text.data() + text.size(), value, base);
    // The number must fill the whole text: "12px" gives false, although `value` is 12 by then.
    // With no digits at all `value` keeps what it held.
    return !text.empty() && result.ec == std::errc() && result.ptr == text.data() + text.size();
}

static std::optional<Color> ReadColor(std::string_view text)
{
    static constexpr std::pair<const char*, uint32_t> named[] = {
        {"black", 0x000000FF},  {"white", 0xFFFFFFFF},  {"red", 0xFF0000FF},
        {"green", 0x008000FF},  {"blue", 0x0000FFFF},   {"grey", 0x808080FF},
        {"yellow", 0xFFFF00FF}, {"orange", 0xFF8000FF}, {"purple", 0xA020F0FF}};
    uint32_t code = 0;
    auto found = std::find_if(std::begin(named), std::end(named),
                              [&](auto& each) { return each.first == Lower(text); });
    if (found != std::end(named)) {
        code = found->second;
    } else {
        if (!text.starts_with('#') || !ReadNumber(text.substr(1), code, 16))
            return {};
        // Multiplying by 17 doubles a hex digit: #F80 becomes FF8800, and the step below adds the
        // full alpha, FF8800FF.
        if (text.size() == 4 || text.size() == 5) { // each digit stands for two
            uint32_t wide = 0;
            for (int shift = int(text.size() - 2) * 4; shift >= 0; shift -= 4)
                wide = wide << 8 | (code >> shift & 15) * 17;
            code = wide;
        } else if (text.size() != 7 && text.size() != 9) {
            return {};
        }
        if (text.size() == 4 || text.size() == 7)
            code = code << 8 | 255;
    }
    auto part = [&](int shift) { return float(code >> shift & 255) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

static void ApplySize(std::string_view value, TextMark& mark)
{
    bool isChange = value.starts_with('+') || value.starts_with('-');
    bool isShare = value.ends_with('%');
    // from_chars reads a minus but no plus, so only the plus is cut off, along with the percent
    // sign.
    std::string_view digits =
        value.substr(value.starts_with('+'), value.size() - isShare - value.starts_with('+'));
    float number = 0;
    auto result = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // Written as a negated comparison so that it also refuses "nan", which from_chars accepts.
    if (result.ec != std::errc() || !(std::abs(number) < 10000))
        return;
    // "50%" gives share 0.5 and 0 points, "+4" share 1 and 4 points, "20" share 0 and 20 points.
    // An inner size replaces the outer one; they don't add up.
    if (isShare) {
        mark.sizeShare = number / 100;
        mark.sizePoints = 0;
    } else {
        mark.sizeShare = isChange ? 1 : 0;
        mark.sizePoints = number;
    }
}

// The tags that stay open until their end tag. Each needs its branch in Apply; a name that is
// missing here is ignored by the reader.
static constexpr const char* spans[] = {"b", "i", "nobr", "color", "alpha", "size", "align", "font"};

static void Apply(const Tag& tag, TextMark& mark)
{
    std::string_view value = tag.value();
    if (tag.name == "b") {
        mark.isBold = true;
    } else if (tag.name == "i") {
        mark.isItalic = true;
    } else if (tag.name == "nobr") {
        mark.isUnbroken = true;
    } else if (tag.name == "color") {
        // An unreadable colour changes nothing, so that of an outer tag remains.
        if (std::optional<Color> color = ReadColor(value))
            mark.color = color;
    } else if (tag.name == "alpha") {
        int alpha = 0;
        if (value.size() == 3 && value[0] == '#' && ReadNumber(value.substr(1), alpha, 16))
            mark.alpha = float(alpha) / 255;
    } else if (tag.name == "size") {
        ApplySize(value, mark);
    } else if (tag.name == "align") {
        std::string side = Lower(value);
        if (side == "left" || side == "center" || side == "right")
            mark.align = side == "left"     ? TextAlign::Left
                         : side == "center" ? TextAlign::Center
                                            : TextAlign::Right;
    } else if (tag.name == "font") {
        if (!value.empty())
            mark.font = Font::Named(std::string(value));
    }
}

namespace {
/// Collects characters under the marks that are open.
class MarkupReader {
public:
    MarkedText result;

    // The first mark is the plain one, for text before any tag. Add relies on there being at least
    // one.
    MarkupReader() { result.marks.emplace_back(); }

    void Add(std::string_view text)
    {
        // Carriage returns are left out, so "\r\n" makes a single line break.
        for (char32_t character : ToCodePoints(text))
            if (character != '\r')
                Add(character);
    }

    void Add(const Tag& tag)
    {
        if (tag.name == "br") {
            Add(U'\n');
        } else if (tag.name == "sprite") {
            AddPicture(tag);
        } else if (std::find(std::begin(spans), std::end(spans), tag.name) != std::end(spans)) {
            if (!tag.isEnd) {
                _open.push_back(tag);
            } else {
                // Closes the newest tag of that name even if others were opened since: after
                // <b><i></b> the i is still open. An end tag without a beginning does nothing.
                auto last = std::find_if(_open.rbegin(), _open.rend(),
                                         [&](auto& each) { return each.name == tag.name; });
                if (last == _open.rend())
                    return;
                // The base of a reverse iterator stands one element behind it, hence the step by
                // one before erase gets it.
                _open.erase(std::next(last).base());
            }
            _isMarkStale = true;
        }
    }

private:
    void Add(char32_t character)
    {
        if (_isMarkStale) {
            TextMark mark;
            for (const Tag& each : _open)
                Apply(each, mark);
            Begin(std::move(mark));
            _isMarkStale = false;
        }
        result.characters += character;
        result.markOf.push_back(uint16_t(result.marks.size() - 1));
    }

    void AddPicture(const Tag& tag)
    {
        SpriteSheet* sheet =
            tag.isEnd || tag.value().empty() ? nullptr : SpriteSheet::Named(std::string(tag.value()));
        if (!sheet)
            return;
        int index = sheet->IndexOf(tag.Get("name"));
        // An index in the tag overrides the name; without one, the index found by name stays.
        ReadNumber(tag.Get("index"), index, 10);
        Sprite* sprite = sheet->At(index);
        if (!sprite)
            return;
        TextMark mark;
        for (const Tag& each : _open)
            Apply(each, mark);
        mark.sheet = sheet;
        mark.sprite = sprite;
        Begin(std::move(mark));
        // Cleared so that Add doesn't replace the picture's mark with a plain one, then set again
        // so that the text behind it doesn't inherit the sprite.
        _isMarkStale = false;
        Add(MarkedText::picture);
        _isMarkStale = true;
    }

    void Begin(TextMark mark)
    {
        // Keeps the number of a mark within 16 bits. Once the list is full, further characters
        // share the last mark.
        if (result.marks.size() < UINT16_MAX)
            result.marks.push_back(std::move(mark));
    }

    std::vector<Tag> _open;
    bool _isMarkStale = false;
};
} // namespace

static bool BeginsTag(char first)
{
    return (first >= 'a' && first <= 'z') || (first >= 'A' && first <= 'Z') || first == '/' || first == '#';
}

MarkedText ReadMarkup(std::string_view text)
{
    MarkupReader reader;
    while (!text.empty()) {
        size_t begin = text.find('<');
        // Looks for the next bracket of either kind behind the '<'. In "1 < 2 <b>" that is another
        // '<', so "1 < 2 " is added as text and the next round begins at the tag. With no '<' left
        // the search starts at npos and fails, so the rest is text.
        size_t end = text.find_first_of("<>", begin == text.npos ? begin : begin + 1);
        if (end == text.npos) {
            reader.Add(text);
            break;
        }
        // The letter check keeps "a < b > c" as it is, since a space follows the bracket.
        if (text[end] == '>' && BeginsTag(text[begin + 1])) {
            reader.Add(text.substr(0, begin));
            reader.Add(ReadTag(text.substr(begin + 1, end - begin - 1)));
            text.remove_prefix(end + 1);
        } else {
            reader.Add(text.substr(0, end));
            // `end` is at least 1 here, so each round shortens the text.
            text.remove_prefix(end);
        }
    }
    // A member isn't moved on return by itself; without std::move the whole text would be copied.
    return std::move(reader.result);
}

MarkedText ReadPlain(std::string_view text)
{
    MarkupReader reader;
    // No tag is ever open here, so all characters share the first mark.
    reader.Add(text);
    return std::move(reader.result);
}
