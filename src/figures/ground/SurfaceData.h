#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/EnumNames.h"

class PhysicsMaterial;

/// What one walks on. Sounds know them by these numbers, as their parameter "StepSurface".
enum class OrvanelStepSurface : int {
    Grass = 0,
    Dirt = 1,
    Rock = 2,
    Wood = 3,
    Plank = 4,
    Character = 5,
    SuspensionBridge = 6,
    Mud = 7,
    Ice = 8,
    WoodPlank = 9,
    GrassWet = 10,
    Sand = 11,
    WoodBridge = 12,
    Stone = 13,
    WoodBarrel = 14,
    GrassDry = 15,
    HidingFlowers = 16,
    Puddle = 17,
};

/// Which material of colliders is which surface.
class SurfaceData : public Asset {
public:
    /// Grass when it is none of those listed, or none at all.
    OrvanelStepSurface GetSurface(const PhysicsMaterial* material) const;

private:
    friend struct Description<SurfaceData>;
    struct Row;
    static const Row rows[];

    Ref<PhysicsMaterial> _grassMaterial, _dirtMaterial, _rockMaterial, _woodMaterial, _plankMaterial,
        _characterMaterial, _suspensionBridgeMaterial, _mudMaterial, _iceMaterial, _woodPlankMaterial,
        _grassWetMaterial, _sandMaterial, _woodBridgeMaterial, _StoneMaterial, _woodBarrelMaterial,
        _grassDryMaterial, _hidingFlowersMaterial, _puddleMaterial;
};
