#pragma once

#include "engine/assets/ObjectBuilder.h"

/// An object as designers write it, alive.
inline SceneObject& Make(const char* authored)
{
    ObjectBuilder builder("test");
    SceneObject& made = builder.Add(Json::Parse(authored));
    builder.Finish();
    made.Awaken();
    return made;
}
