#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/RenderMyCustomPass.h"
#include "engine/run/PerRun.h"

/// The material last installed by any setter.
static PerRun<Ref<Material>> _sharedMaterial;

/// Gives the finished picture of a level its own colours, by a material with a table of them.
struct LutMaterialSetter : Component {
    void OnStart() override { CheckForUsingCorrectMaterial(); }
    void OnDestroy() override { CleanCopiedMaterial(); }

    void CheckForUsingCorrectMaterial()
    {
        if (!_lutMaterial ||
            (RenderMyCustomPass::activeMaterial() && _copiedMaterial && *_sharedMaterial == _lutMaterial))
            return;
        CleanCopiedMaterial();
        *_sharedMaterial = _lutMaterial;
        _copiedMaterial = _lutMaterial->Copy();
        RenderMyCustomPass::SetMaterial(_copiedMaterial.get());
    }

    void CleanCopiedMaterial() { _copiedMaterial.reset(); }

    Ref<Material> _lutMaterial;
    Ref<Material> _editorLutMaterial; // for an editor's picture, unless that shows the game's colours too
    bool _useCorrectMaterialInEditor = true;
    std::unique_ptr<Material> _copiedMaterial; // so that what a level does to it ends with the level
};

COMPONENT(LutMaterialSetter)
    .needs("lutMaterial", &LutMaterialSetter::_lutMaterial)
    .field("editorLutMaterial", &LutMaterialSetter::_editorLutMaterial)
    .field("useCorrectMaterialInEditor", &LutMaterialSetter::_useCorrectMaterialInEditor);
