#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Random.h"

// Small differences between things of one kind. Nobody asks for these components, so they have no header.

using MeshRenderers = std::vector<Ref<MeshRenderer>>;

/// Gives renderers a colour, one in each frame.
struct MaterialColorOverride : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        Start(Paint());
        co_return;
    }

    Routine Paint()
    {
        for (size_t i = 0; i < _renderers.size(); ++i) {
            if (_renderers[i])
                _renderers[i]->overrides.SetColor(_colorParameterName, _newColor);
            co_await NextFrame{};
        }
    }

    MeshRenderers _renderers;
    std::string _colorParameterName = "_Color";
    Color _newColor;
};

COMPONENT(MaterialColorOverride)
    .needs("renderers", &MaterialColorOverride::_renderers)
    .field("colorParameterName", &MaterialColorOverride::_colorParameterName)
    .field("newColor", &MaterialColorOverride::_newColor);

/// Lets shaders begin elsewhere in their patterns.
struct ShaderRandomSeed : Component {
    void OnStart() override
    {
        Vector4 seed{Random::Value(), Random::Value(), 0, 0};
        for (MeshRenderer* each : _meshRenderers)
            if (each)
                each->overrides.SetVector("_RandomSeed", seed);
    }

    MeshRenderers _meshRenderers;
};

COMPONENT(ShaderRandomSeed).needs("meshRenderers", &ShaderRandomSeed::_meshRenderers);
