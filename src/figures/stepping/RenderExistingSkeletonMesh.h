#pragma once

#include "engine/object/Component.h"

#include <vector>

class Material;
class MeshRenderer;

/// Shows a part of a figure once more, painted otherwise: as an outline or a shadow. It stands below that part, with a
/// renderer of its own, and follows what the part is at each step of an AnimationStepper.
class RenderExistingSkeletonMesh : public Component {
public:
    void UpdateMesh();

    void OnStart() override { UpdateMesh(); }

private:
    friend struct Description<RenderExistingSkeletonMesh>;

    Ref<MeshRenderer> _referenceRenderer;
    Ref<Material> _replacementMaterial;
    Ref<Material> _exceptionMaterialComparison; // what is painted with one of that name
    Ref<Material> _invisibleMaterial;           // gets this one

    std::vector<Ref<Material>> _seen; // of the part, when its own were chosen
};
