#pragma once

#include <string>

/// A scene that designers chose by its plain name. DescribeSceneReference.h lets them.
struct SceneReferenceField {
    std::string sceneName;
    std::string scenePath; // its address

    operator const std::string&() const { return sceneName; }
};
