/*
 * Reads references to content files and marks those that can be loaded as assets; scenes are left
 * unmarked, so value() gives none for them.
 */
#include "core/lifetime/StringReferenceField.h"

#include "engine/object/Describe.h"

std::string StringReference::AssetName() const
{
    std::string address = Assets::AddressOf(path);
    // Without a slash rfind gives npos, and npos + 1 is 0: the whole address stays.
    return address.substr(address.rfind('/') + 1);
}

void Value::ReadStringReference(const Json& json, StringReference& value, FieldReader& reader)
{
    Kind<std::string>::Read(json, value.path, reader);
    bool isScene = Assets::File(value.path).string().ends_with(".scene.json");
    value.isInResources = !value.path.empty() && !isScene;
    value.resourcesPath = value.isInResources ? value.path : "";
    if (reader.isChecking() && !value.path.empty() && !Assets::Exists(value.path))
        reader.Problem("there is no file \"" + value.path + "\"");
}
