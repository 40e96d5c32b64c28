#pragma once

#include "engine/object/Describe.h"

#include <string>

/// A scene that designers chose by its plain name.
struct SceneReferenceField {
    std::string sceneName;
    std::string scenePath; // its address

    operator const std::string&() const { return sceneName; }
};

template <>
struct Value::Kind<SceneReferenceField> : Value::Plain<SceneReferenceField> {
    static void Read(const Json& json, SceneReferenceField& value, FieldReader& reader);
    static Json Write(const SceneReferenceField& value) { return value.sceneName; }
};
