/*
 * Holds a JSON value as a small handle: booleans and numbers sit in the handle, while text, arrays
 * and objects live in a shared Node. Copies share that node, so a change through one shows in the
 * others, and Clone is the way to a separate tree. Parse lets nlohmann's event reader drive
 * TreeBuilder, which relies on this sharing, and ToText goes the other way with a recursive
 * Writer. Asking for the wrong kind gives a fallback or an absent value, so lookups can be chained
 * without tests in between.
 */
#include "engine/json/Json.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>
#include <unordered_map>

static constexpr int deepest = 200; // documents that nest deeper are refused
// With fewer members Find walks through them; from this many on it uses a hash map.
static constexpr size_t indexedFrom = 16;

struct Json::Node {
    std::string text;
    std::vector<Json> items;
    std::vector<Member> members;
    // Maps each key to its index in `members`. It is built by the first Find that needs it, so
    // whatever changes the members afterwards must extend it or drop it.
    std::unique_ptr<std::unordered_map<std::string, size_t>> places; // of the members, once there are many

    size_t Find(std::string_view key)
    {
        if (members.size() < indexedFrom) {
            for (size_t i = 0; i < members.size(); ++i)
                if (members[i].first == key)
                    return i;
            return std::string::npos;
        }
        if (!places) {
            places = std::make_unique<std::unordered_map<std::string, size_t>>();
            for (size_t i = 0; i < members.size(); ++i)
                places->emplace(members[i].first, i);
        }
        auto found = places->find(std::string(key));
        return found == places->end() ? std::string::npos : found->second;
    }

    void Set(std::string_view key, Json value)
    {
        size_t at = Find(key);
        if (at != std::string::npos) {
            // An existing key keeps its position; only the value changes.
            members[at].second = std::move(value);
            return;
        }
        // Has to come before the member is added, while the size is still the index that the new
        // one will get.
        if (places)
            places->emplace(key, members.size());
        members.emplace_back(key, std::move(value));
    }
};

Json::Json(bool value) : _kind(Kind::Boolean), _boolean(value) {}
Json::Json(int64_t value) : _kind(Kind::Integer), _integer(value) {}
// Remembers that the value came from a float, so that 0.1f is written as 0.1 and not with the
// digits it gains as a double.
Json::Json(float value) : _kind(Kind::Number), _isSingle(true), _number(value) {}
Json::Json(double value) : _kind(Kind::Number), _number(value) {}

Json::Json(std::string text)
{
    Make(Kind::Text).text = std::move(text);
}

Json::Node& Json::Make(Kind kind)
{
    // The node is always a fresh one, so handles that shared the old node keep it unchanged.
    _kind = kind;
    _node = std::make_shared<Node>();
    return *_node;
}

Json Json::Null()
{
    Json json;
    json._kind = Kind::Null;
    return json;
}

Json Json::Array()
{
    return Array({});
}

Json Json::Array(std::vector<Json> items)
{
    Json json;
    json.Make(Kind::Array).items = std::move(items);
    return json;
}

Json Json::Object()
{
    return Object({});
}

Json Json::Object(std::vector<Member> members)
{
    Json json;
    Node& node = json.Make(Kind::Object);
    // Goes through Set, so a key that comes twice appears once, at its first position and with its
    // last value.
    for (Member& member : members)
        node.Set(member.first, std::move(member.second));
    return json;
}

bool Json::AsBool(bool fallback) const
{
    return _kind == Kind::Boolean ? _boolean : fallback;
}

int Json::AsInt(int fallback) const
{
    int64_t value = AsLong(fallback);
    constexpr int64_t low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
    // A value out of range gives the fallback and isn't cut to the nearest int: 3000000000 with
    // the fallback 0 gives 0.
    return value < low || value > high ? fallback : int(value);
}

int64_t Json::AsLong(int64_t fallback) const
{
    if (_kind == Kind::Integer)
        return _integer;
    // The limit lies just below 2^63, beyond which the conversion would be undefined. NaN fails
    // the comparison as well and gives the fallback. Fractions are cut off: 2.9 gives 2 and -2.9
    // gives -2.
    bool fits = _kind == Kind::Number && std::abs(_number) < 9.2e18;
    return fits ? int64_t(_number) : fallback;
}

float Json::AsFloat(float fallback) const
{
    double value = AsDouble(fallback);
    // Doubles too large for a float, and NaN, give the fallback.
    return std::abs(value) <= std::numeric_limits<float>::max() ? float(value) : fallback;
}

double Json::AsDouble(double fallback) const
{
    return _kind == Kind::Number ? _number : _kind == Kind::Integer ? double(_integer) : fallback;
}

const std::string& Json::AsText() const
{
    // Static, so that a reference can be returned for other kinds too.
    static const std::string none;
    return _kind == Kind::Text ? _node->text : none;
}

std::string Json::AsText(std::string_view fallback) const
{
    return _kind == Kind::Text ? _node->text : std::string(fallback);
}

size_t Json::size() const
{
    return isArray() ? _node->items.size() : isObject() ? _node->members.size() : 0;
}

const std::vector<Json>& Json::items() const
{
    static const std::vector<Json> none;
    return isArray() ? _node->items : none;
}

Json Json::At(size_t index) const
{
    return index < items().size() ? items()[index] : Json();
}

void Json::Add(Json value)
{
    // An absent value becomes an array on the first Add. Copies made before that stay absent,
    // since there was no node to share yet. Other kinds, null among them, ignore the call.
    if (isAbsent())
        Make(Kind::Array);
    if (isArray())
        _node->items.push_back(std::move(value));
}

void Json::SetAt(size_t index, Json value)
{
    if (index < items().size())
        _node->items[index] = std::move(value);
}

const std::vector<Json::Member>& Json::members() const
{
    static const std::vector<Member> none;
    return isObject() ? _node->members : none;
}

Json Json::operator[](std::string_view key) const
{
    if (!isObject())
        return {};
    size_t at = _node->Find(key);
    // The result shares its node with the tree, so adding to an array obtained this way changes
    // this object too. A number or boolean is a separate copy and has to be put back with Set.
    return at == std::string::npos ? Json() : _node->members[at].second;
}

bool Json::Has(std::string_view key) const
{
    return isObject() && _node->Find(key) != std::string::npos;
}

void Json::Set(std::string_view key, Json value)
{
    if (isAbsent())
        Make(Kind::Object);
    if (isObject())
        _node->Set(key, std::move(value));
}

void Json::Remove(std::string_view key)
{
    size_t at = isObject() ? _node->Find(key) : std::string::npos;
    if (at == std::string::npos)
        return;
    _node->members.erase(_node->members.begin() + at);
    // The members behind the removed one have moved up by one, so the stored indices are wrong.
    // The next Find builds the map again if there are still enough members.
    _node->places.reset();
}

Json Json::Clone() const
{
    // A text keeps sharing its node, which does no harm because no method here changes a text in
    // place.
    if (!isArray() && !isObject())
        return *this;
    Json copy;
    Node& node = copy.Make(_kind);
    for (const Json& item : items())
        node.items.push_back(item.Clone());
    for (const Member& member : members())
        node.members.emplace_back(member.first, member.second.Clone());
    return copy;
}

bool Json::operator==(const Json& other) const
{
    // Integers and fractions compare by value, so 1 equals 1.0. AsLong is compared too because
    // large integers can round to the same double, as 9007199254740992 and 9007199254740993 do.
    if (isNumber() && other.isNumber())
        return AsDouble() == other.AsDouble() && AsLong() == other.AsLong();
    if (_kind != other._kind)
        return false;
    switch (_kind) {
    case Kind::Boolean:
        return _boolean == other._boolean;
    case Kind::Text:
        return _node->text == other._node->text;
    case Kind::Array:
        return items() == other.items();
    case Kind::Object:
        // Compares the members in order, so two objects with the same members in a different order
        // are not equal.
        return members() == other.members();
    default:
        return true;
    }
}

struct Json::Writer {
    std::string& out;
    int indent;

    void Write(const Json& json, int depth)
    {
        switch (json._kind) {
        case Kind::Absent:
        case Kind::Null:
            out += "null";
            break;
        case Kind::Boolean:
            out += json._boolean ? "true" : "false";
            break;
        case Kind::Integer:
            WriteDigits(json._integer);
            break;
        case Kind::Number:
            WriteNumber(json);
            break;
        case Kind::Text:
            WriteText(json._node->text);
            break;
        case Kind::Array:
            WriteAll(json._node->items, "[]", depth, [&](const Json& item) { Write(item, depth + 1); });
            break;
        case Kind::Object:
            WriteAll(json._node->members, "{}", depth, [&](const Member& member) {
                WriteText(member.first);
                out += indent > 0 ? ": " : ":";
                Write(member.second, depth + 1);
            });
            break;
        }
    }

    template <class Items, class WriteOne>
    void WriteAll(const Items& items, const char* brackets, int depth, WriteOne writeOne)
    {
        out += brackets[0];
        // The comma is written before each item but the first, so none is left at the end. An
        // empty list gets no line break and stays "[]" or "{}".
        const char* comma = "";
        for (const auto& item : items) {
            out += comma;
            comma = ",";
            NewLine(depth + 1);
            writeOne(item);
        }
        if (!items.empty())
            NewLine(depth);
        out += brackets[1];
    }

    void NewLine(int depth)
    {
        // An indent of 0 puts everything on one line; an indent of 2 at depth 3 gives 6 blanks.
        if (indent > 0)
            out.append("\n").append(size_t(indent * depth), ' ');
    }

    template <class Number>
    std::string_view WriteDigits(Number value)
    {
        char buffer[40];
        // to_chars writes the fewest digits that read back as the same value, whatever the locale.
        // The returned view points into `out` and is valid only until something more is appended.
        char* end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
        size_t start = out.size();
        out.append(buffer, end);
        return std::string_view(out).substr(start);
    }

    void WriteNumber(const Json& json)
    {
        if (!std::isfinite(json._number)) {
            out += "null"; // JSON has no word for it
            return;
        }
        std::string_view written =
            json._isSingle ? WriteDigits(float(json._number)) : WriteDigits(json._number);
        // Keeps a whole number such as 2 recognizable as a fraction: it is written "2.0" and so is
        // read back as Number, not as Integer.
        if (written.find_first_of(".e") == written.npos)
            out += ".0";
    }

    void WriteText(const std::string& text)
    {
        static const char* const digits = "0123456789abcdef";
        out += '"';
        for (unsigned char c : text) {
            if (c == '"' || c == '\\')
                out.append(1, '\\').append(1, char(c));
            else if (c == '\n')
                out += "\\n";
            else if (c < 0x20)
                out.append("\\u00").append(1, digits[c >> 4]).append(1, digits[c & 15]);
            else
                out += char(c);
        }
        out += '"';
    }
};

std::string Json::ToText(int indent) const
{
    std::string out;
    Writer{out, indent}.Write(*this, 0);
    return out;
}

/// What the library says of a mistake, shorter: "line 7, column 12: a comma is missing before this".
static std::string InPlainWords(std::string problem)
{
    auto has = [&](const char* words) { return problem.find(words) != std::string::npos; };
    // Erases from `begin` up to and including the text `from`, which was found at `end`. If it
    // wasn't found, nothing changes.
    auto cut = [&](std::string_view from, size_t begin, size_t end) {
        if (begin != std::string::npos && end != std::string::npos)
            problem.erase(begin, end + from.size() - begin);
    };
    cut("parse error at ", 0, problem.find("parse error at "));
    // In these cases a missing comma would be a wrong guess, even though the library also says
    // that it expected a closing bracket.
    bool isOtherwise =
        has("end of input") || has("invalid") || has("unexpected '}'") || has("unexpected ']'");
    bool lacksComma = !isOtherwise && (has("; expected '}'") || has("; expected ']'"));
    bool hasCommaTooMany = has("unexpected ','") || has("unexpected '}'; expected string") ||
                           has("unexpected ']'; expected '['");
    size_t words = problem.find(": ");
    if (lacksComma || hasCommaTooMany)
        return problem.substr(0, words) +
               (lacksComma ? ": a comma is missing before this" : ": there is a comma too many before this");
    // Keeps the position before the colon and drops what the library says about its own state, up
    // to the dash.
    cut(" - ", words + 2, problem.find(" - "));
    return problem;
}

/// Builds the tree while the library reads, so that no depth of nesting can exhaust the stack.
struct TreeBuilder : nlohmann::json_sax<nlohmann::json> {
    Json root;
    std::string problem;
    std::vector<std::pair<Json, std::string>> open; // the nodes around, each with its latest key

    bool Place(Json value)
    {
        // With no node open, the value is the document itself. Otherwise it goes into the
        // innermost open node, for an object under the key that was read last.
        if (open.empty())
            root = std::move(value);
        else if (open.back().first.isArray())
            open.back().first.Add(std::move(value));
        else
            open.back().first.Set(open.back().second, std::move(value));
        return true;
    }

    bool Open(Json node)
    {
        // 200 levels may be open at once, and the next one is refused. Returning false makes the
        // library stop reading.
        if (open.size() == size_t(deepest)) {
            problem = "nests deeper than " + std::to_string(deepest) + " levels";
            return false;
        }
        // Places a copy of the handle before moving the node into `open`. Both share one node, so
        // what is added to the open one later appears in the tree as well.
        Place(node);
        open.emplace_back(std::move(node), "");
        return true;
    }

    bool Close()
    {
        open.pop_back();
        return true;
    }

    bool null() override { return Place(Json::Null()); }
    bool boolean(bool value) override { return Place(value); }
    bool number_integer(int64_t value) override { return Place(value); }
    bool number_unsigned(uint64_t value) override
    {
        // An integer too large for int64_t is kept as a double, with its last digits rounded,
        // rather than wrapping to a negative number.
        return value > uint64_t(std::numeric_limits<int64_t>::max()) ? Place(double(value))
                                                                     : Place(int64_t(value));
    }
    bool number_float(double value, const std::string&) override { return Place(value); }
    bool string(std::string& value) override { return Place(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(Json::Object()); }
    bool key(std::string& key) override
    {
        open.back().second = std::move(key);
        return true;
    }
    bool end_object() override { return Close(); }
    bool start_array(size_t) override { return Open(Json::Array()); }
    bool end_array() override { return Close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override
    {
        problem = InPlainWords(error.what());
        return false;
    }
};

Json Json::Parse(std::string_view text, std::string* problem)
{
    TreeBuilder builder;
    // The two flags demand that nothing follows the document and allow comments in it. The root is
    // returned only on success, so a half-read tree never gets out.
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &builder, nlohmann::json::input_format_t::json,
                                  true, true))
        return builder.root;
    if (problem)
        *problem = builder.problem;
    // A failure gives an absent value, which differs from the Null that the text "null" parses to.
    return {};
}
