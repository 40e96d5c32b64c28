#pragma once

#include "engine/assets/Asset.h"
#include "engine/render/ShaderValues.h"

#include <memory>

/// How a surface is painted: a shader and its values.
///
///     { "type": "Material", "shader": "Painted", "values": { "_Color": [0.9, 0.7, 0.4] } }
///
/// The shaders, and what each of them reads, stand in Shaders.cpp. "_Color" and "_MainTex" work with all of
/// them.
class Material : public Asset {
public:
    std::string shader = "Painted";
    ShaderValues values;
    /// Drawn after the solid things, from back to front, and seen through where its alpha is low. A "_Color"
    /// with some alpha has the same effect, so that things can fade.
    bool transparent = false;

    /// A private copy, to be changed without a trace in other things.
    std::unique_ptr<Material> Copy() const;

    void Check(FieldReader& reader) const;
};
