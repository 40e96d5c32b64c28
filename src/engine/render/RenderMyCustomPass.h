#pragma once

#include "engine/object/Component.h"

class Material;

/// The last step of each picture, when the cameras have painted it. A material gives it values of its own, such as
/// "_Drained"; without one it has the global ones. As a component it names the material that is used while nobody has
/// set another.
class RenderMyCustomPass : public Component {
public:
    static void SetMaterial(Material* material);
    static Material* activeMaterial(); // may be none

    void OnCreate() override;

private:
    friend struct Description<RenderMyCustomPass>;

    Ref<Material> materialToBlit;
};
