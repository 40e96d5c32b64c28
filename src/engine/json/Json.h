#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A value of a JSON document. Arrays and objects are shared: a copy refers to the same node, so editing one
/// edits the document it stands in. Objects keep the order in which their keys came.
class Json {
public:
    enum class Kind : uint8_t { Absent, Null, Boolean, Integer, Number, Text, Array, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default; // absent: what a missing key reads as
    Json(bool value);
    Json(int value) : Json(int64_t(value)) {}
    Json(int64_t value);
    Json(float value); // written as short as a float allows
    Json(double value);
    Json(std::string text);
    Json(const char* text) : Json(std::string(text)) {}
    Json(std::string_view text) : Json(std::string(text)) {}

    static Json Null();
    static Json Array();
    static Json Array(std::vector<Json> items);
    static Json Object();
    static Json Object(std::vector<Member> members);

    /// Reads a document; absent, with the reason in `problem`, when the text is none.
    static Json Parse(std::string_view text, std::string* problem = nullptr);
    /// The document's text; an indent of 0 puts it on one line.
    std::string ToText(int indent = 2) const;

    Kind kind() const { return _kind; }
    bool isAbsent() const { return _kind == Kind::Absent; }
    bool isNull() const { return _kind == Kind::Null; }
    bool isText() const { return _kind == Kind::Text; }
    bool isArray() const { return _kind == Kind::Array; }
    bool isObject() const { return _kind == Kind::Object; }
    bool isNumber() const { return _kind == Kind::Integer || _kind == Kind::Number; }
    explicit operator bool() const { return _kind > Kind::Null; }

    // Typed reads answer the fallback when the value is of another kind. Numbers convert among themselves.
    bool AsBool(bool fallback = false) const;
    int AsInt(int fallback = 0) const;
    int64_t AsLong(int64_t fallback = 0) const;
    float AsFloat(float fallback = 0) const;
    double AsDouble(double fallback = 0) const;
    const std::string& AsText() const; // empty when it is no text
    std::string AsText(std::string_view fallback) const;

    /// Number of items or members.
    size_t size() const;

    const std::vector<Json>& items() const; // empty unless an array
    Json At(size_t index) const;
    void Add(Json value); // makes an absent value an array
    void SetAt(size_t index, Json value);

    const std::vector<Member>& members() const; // empty unless an object
    Json operator[](std::string_view key) const;
    bool Has(std::string_view key) const;
    void Set(std::string_view key,
             Json value); // makes an absent value an object; a known key keeps its place
    void Remove(std::string_view key);

    /// A copy that shares nothing.
    Json Clone() const;
    /// Whether both are the very same array or object.
    bool Is(const Json& other) const { return _node == other._node && _node; }
    /// Whether both say the same.
    bool operator==(const Json& other) const;

private:
    struct Node;
    struct Writer;

    Node& Make(Kind kind);

    Kind _kind = Kind::Absent;
    bool _isSingle = false; // came from a float
    union {
        bool _boolean;
        int64_t _integer = 0;
        double _number;
    };
    std::shared_ptr<Node> _node; // of texts, arrays and objects
};
