/*
 * Holds named numbers and textures for shaders, and turns the names into small ids. Setters reach
 * their entry through Make, which adds a missing one; getters use Find and answer a default when
 * there is none. Numbers and texture of one name are kept apart, so setting one leaves the other.
 */
#include "engine/render/ShaderValues.h"

#include "engine/render/Texture.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

struct KnownNames {
    // The keys of `ids` look into these texts. A deque that grows at its end doesn't move them,
    // while a vector would leave the keys dangling.
    std::deque<std::string> texts; // they stay where they are
    std::unordered_map<std::string_view, int> ids;
};

/// Names are not state: they outlive a run, so that kept ones stay good.
static KnownNames& Names()
{
    static KnownNames names;
    return names;
}

ValueName::ValueName(std::string_view text)
{
    KnownNames& names = Names();
    auto found = names.ids.find(text);
    // The id is the text's index: the third new name gets 2 and lies in texts[2]. So nothing may
    // ever be taken out.
    if (found == names.ids.end())
        found = names.ids.emplace(names.texts.emplace_back(text), int(names.ids.size())).first;
    _id = found->second;
}

const std::string& ValueName::text() const
{
    return Names().texts[size_t(_id)];
}

const ShaderValues::Value* ShaderValues::Find(ValueName name) const
{
    for (const Value& each : _values)
        if (each.name == name)
            return &each;
    return nullptr;
}

ShaderValues::Value& ShaderValues::Make(ValueName name)
{
    const Value* known = Find(name);
    return known ? const_cast<Value&>(*known) : _values.emplace_back(Value{name, {}, {}});
}

void ShaderValues::SetVector(ValueName name, Vector4 value)
{
    // Shortens an array of the same name to this one value.
    Make(name).numbers.assign(1, value);
}

void ShaderValues::SetArray(ValueName name, std::vector<Vector4> values)
{
    Make(name).numbers = std::move(values);
}

void ShaderValues::SetTexture(ValueName name, Texture* texture)
{
    Make(name).texture = texture;
}

Vector4 ShaderValues::Vector(ValueName name) const
{
    const Value* value = Find(name);
    return value && !value->numbers.empty() ? value->numbers[0] : Vector4(0);
}

Color ShaderValues::GetColor(ValueName name) const
{
    // Without this a missing colour would come out as the four zeros of Vector, not as the default
    // colour.
    if (!Has(name))
        return {};
    Vector4 value = Vector(name);
    return {value.x, value.y, value.z, value.w};
}

const std::vector<Vector4>& ShaderValues::Array(ValueName name) const
{
    // Outlives the call, so that a reference to it can be answered.
    static const std::vector<Vector4> none;
    const Value* value = Find(name);
    return value ? value->numbers : none;
}

void ShaderValues::Remove(ValueName name)
{
    std::erase_if(_values, [&](const Value& each) { return each.name == name; });
}

ShaderValues& ShaderValues::global()
{
    static PerRun<ShaderValues> values;
    return *values;
}
