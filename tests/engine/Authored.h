#pragma once

#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Files.h"

/// An object as designers write it, alive.
inline SceneObject& Make(const char* authored)
{
    ObjectBuilder builder("test");
    SceneObject& made = builder.Add(Json::Parse(authored));
    builder.Finish();
    made.Awaken();
    return made;
}

/// What designers copy from a page of content/handbook: the example with an object of that name.
inline std::string Example(const char* page, const std::string& name)
{
    std::string text = Files::Read(Files::Path(CONTENT_DIR) / "handbook" / page).value_or("");
    size_t start = text.rfind("```json\n", text.find("\"name\": \"" + name + "\"")) + 8;
    return text.substr(start, text.find("```", start) - start);
}

/// What a page of the handbook shows of a file that it names.
inline std::string ExampleFile(const char* page, const std::string& file)
{
    std::string text = Files::Read(Files::Path(CONTENT_DIR) / "handbook" / page).value_or("");
    size_t start = text.find("```\n", text.find("`" + file + "`")) + 4;
    return text.substr(start, text.find("```", start) - start);
}
