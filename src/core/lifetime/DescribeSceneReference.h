#pragma once

#include "core/lifetime/SceneReferenceField.h"
#include "engine/object/Describe.h"

/// For the .cpp files of classes that have such fields.
template <>
struct Value::Kind<SceneReferenceField> : Value::Plain<SceneReferenceField> {
    static constexpr const char* form = "name of a scene";
    static void Read(const Json& json, SceneReferenceField& value, FieldReader& reader);
    static Json Write(const SceneReferenceField& value) { return value.sceneName; }
};
