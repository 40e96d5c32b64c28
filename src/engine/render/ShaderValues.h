#pragma once

#include "engine/math/Math.h"
#include "engine/object/Ref.h"

#include <string>
#include <string_view>
#include <vector>

class Texture;

/// The name by which shaders know a value, such as "_Color". Made from its text anywhere; keep it where speed
/// counts.
class ValueName {
public:
    ValueName(std::string_view text);
    ValueName(const char* text) : ValueName(std::string_view(text)) {}
    ValueName(const std::string& text) : ValueName(std::string_view(text)) {}

    const std::string& text() const;
    bool operator==(const ValueName&) const = default;

private:
    int _id;
};

/// Named values for shaders. A shader takes each value from the renderer's overrides, else from its material,
/// else from the global ones; numbers that nobody set are 0, pictures white. In authored files:
///
///     { "_Color": [1, 0.8, 0.6], "_Glow": 0.5, "_MainTex": "art/Leaf", "WINDY": true }
class ShaderValues {
public:
    void SetFloat(ValueName name, float value) { SetVector(name, Vector4(value, 0, 0, 0)); }
    void SetVector(ValueName name, Vector4 value);
    void SetColor(ValueName name, Color value) { SetVector(name, {value.r, value.g, value.b, value.a}); }
    void SetArray(ValueName name, std::vector<Vector4> values);
    void SetTexture(ValueName name, Texture* texture);
    /// A keyword is a value that is 1 where it is enabled.
    void SetKeyword(ValueName name, bool enabled) { SetFloat(name, enabled); }

    // Those that are not set read as 0, none and white.
    float Float(ValueName name) const { return Vector(name).x; }
    Vector4 Vector(ValueName name) const;
    Color GetColor(ValueName name) const;
    const std::vector<Vector4>& Array(ValueName name) const;
    bool Keyword(ValueName name) const { return Float(name) != 0; }

    bool Has(ValueName name) const { return Find(name); }
    void Remove(ValueName name);

    struct Value {
        ValueName name;
        std::vector<Vector4> numbers; // one, unless it is an array
        Ref<Texture> texture;
    };
    const Value* Find(ValueName name) const;
    const std::vector<Value>& all() const { return _values; }

    /// What all shaders see.
    static ShaderValues& global();

private:
    Value& Make(ValueName name);

    std::vector<Value> _values; // few: a walk finds them fastest
};
