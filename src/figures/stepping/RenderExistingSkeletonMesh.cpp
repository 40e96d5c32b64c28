#include "figures/stepping/RenderExistingSkeletonMesh.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <algorithm>

using Self = RenderExistingSkeletonMesh;

COMPONENT(RenderExistingSkeletonMesh)
    .needs("referenceRenderer", &Self::_referenceRenderer)
    .field("replacementMaterial", &Self::_replacementMaterial)
    .field("exceptionMaterialComparison", &Self::_exceptionMaterialComparison)
    .field("invisibleMaterial", &Self::_invisibleMaterial);

void Self::UpdateMesh()
{
    auto* own = Get<MeshRenderer>();
    if (!own)
        return;
    own->SetEnabled(_referenceRenderer && _referenceRenderer->enabled());
    if (!own->enabled())
        return;
    own->mesh = _referenceRenderer->mesh;

    const std::vector<Ref<Material>>& seen = _referenceRenderer->materials;
    auto isSame = [](const Ref<Material>& a, const Ref<Material>& b) { return a.get() == b.get(); };
    if (!own->materials.empty() && std::equal(seen.begin(), seen.end(), _seen.begin(), _seen.end(), isSame))
        return;
    _seen = seen;
    own->materials = seen;
    if (own->materials.empty()) // the plain look
        own->materials.emplace_back();
    for (Ref<Material>& each : own->materials) {
        bool isException =
            each && _exceptionMaterialComparison && each->name() == _exceptionMaterialComparison->name();
        if (isException)
            each = _invisibleMaterial;
        else if (_replacementMaterial)
            each = _replacementMaterial;
    }
}
