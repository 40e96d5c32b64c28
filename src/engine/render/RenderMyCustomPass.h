#pragma once

class Material;

/// The last step of each picture, when the cameras have painted it. A material gives it values of its own, such as
/// "_Drained"; without one it has the global ones.
class RenderMyCustomPass {
public:
    static void SetMaterial(Material* material);
    static Material* activeMaterial(); // none when none was set
};
