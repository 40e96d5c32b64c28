/*
 * Reads and writes a material's shader values as JSON, checks that its shader exists, and copies
 * materials. The kind of each JSON value alone decides whether it becomes a texture, a vector, a
 * number or a keyword; the shader isn't asked.
 */
#include "engine/render/Material.h"

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/render/gpu/Shaders.h"

template <>
struct Value::Kind<ShaderValues> : Value::Plain<ShaderValues> {
    static constexpr const char* form = "the shader's values by their names";
    static void Read(const Json& json, ShaderValues& values, FieldReader& reader)
    {
        if (!json.isObject())
            return reader.Problem("needs an object of named values");
        for (const auto& [name, value] : json.members()) {
            if (value.isText()) {
                Ref<Texture> texture;
                Kind<Ref<Texture>>::Read(value, texture, reader);
                values.SetTexture(name, texture);
            } else if (value.isArray()) {
                // Numbers missing from the list keep these defaults, so a colour of three, such as
                // [0.9, 0.7, 0.4], gets an alpha of 1.
                Vector4 numbers{0, 0, 0, 1};
                ReadNumbers(value, &numbers.x, 1, 4, reader);
                values.SetVector(name, numbers);
            } else if (value.isNumber()) {
                values.SetFloat(name, value.AsFloat());
            } else if (value.kind() == Json::Kind::Boolean) {
                values.SetKeyword(name, value.AsBool());
            } else {
                FieldReader::Part part(reader, name);
                reader.Problem("needs a number, up to four in a list, a picture, true or false");
            }
        }
    }

    static Json Write(const ShaderValues& values)
    {
        Json json = Json::Object();
        for (const ShaderValues::Value& each : values.all()) {
            // What has no texture is written as a list of four, even if it was read as a single
            // number.
            Vector4 numbers = values.Vector(each.name);
            json.Set(each.name.text(),
                     each.texture ? Json(each.texture->address()) : WriteNumbers(&numbers.x, 4));
        }
        return json;
    }
};

ASSET(Material)
    .field("shader", &Material::shader)
    .field("values", &Material::values)
    .field("transparent", &Material::transparent)
    .check(&Material::Check);

void Material::Check(FieldReader& reader) const
{
    // An empty source means that the name is unknown. Only the form for meshes is looked up.
    if (Shaders::Fragment(Shaders::Form::Mesh, shader).empty())
        reader.Problem("there is no shader \"" + shader + "\"");
}

std::unique_ptr<Material> Material::Copy() const
{
    // Fields are copied one by one, so a new field of Material has to be added here too.
    auto copy = std::make_unique<Material>();
    copy->SetName(name());
    copy->shader = shader;
    copy->values = values;
    copy->transparent = transparent;
    return copy;
}
