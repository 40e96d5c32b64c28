#pragma once

class Material;

/// Can be painted otherwise for a while.
class IMaterialOverridable {
public:
    virtual ~IMaterialOverridable() = default;
    /// None brings back what it looked like before.
    virtual void SetMaterialOverride(Material* material) = 0;
};
