/*
 * Ties physics materials to step surfaces through a single table. The asset's description walks
 * the table to register its fields, and GetSurface walks it again to find the surface of a
 * material, so a row serves both loading and lookup. A new surface needs a value in the enum, a
 * member for its material and a row here.
 */
#include "figures/ground/SurfaceData.h"

#include "engine/object/Describe.h"
#include "engine/physics/PhysicsMaterial.h"

struct SurfaceData::Row {
    OrvanelStepSurface surface;
    const char* field;
    // A pointer to a member, not to a material: the one table serves every SurfaceData, and the
    // object is supplied on use with ->*.
    Ref<PhysicsMaterial> SurfaceData::*material;
};

constexpr SurfaceData::Row SurfaceData::rows[] = {
    {OrvanelStepSurface::Grass, "grassMaterial", &SurfaceData::_grassMaterial},
    {OrvanelStepSurface::Dirt, "dirtMaterial", &SurfaceData::_dirtMaterial},
    {OrvanelStepSurface::Rock, "rockMaterial", &SurfaceData::_rockMaterial},
    {OrvanelStepSurface::Wood, "woodMaterial", &SurfaceData::_woodMaterial},
    {OrvanelStepSurface::Plank, "plankMaterial", &SurfaceData::_plankMaterial},
    {OrvanelStepSurface::Character, "characterMaterial", &SurfaceData::_characterMaterial},
    {OrvanelStepSurface::SuspensionBridge, "suspensionBridgeMaterial",
     &SurfaceData::_suspensionBridgeMaterial},
    {OrvanelStepSurface::Mud, "mudMaterial", &SurfaceData::_mudMaterial},
    {OrvanelStepSurface::Ice, "iceMaterial", &SurfaceData::_iceMaterial},
    {OrvanelStepSurface::WoodPlank, "woodPlankMaterial", &SurfaceData::_woodPlankMaterial},
    {OrvanelStepSurface::GrassWet, "grassWetMaterial", &SurfaceData::_grassWetMaterial},
    {OrvanelStepSurface::Sand, "sandMaterial", &SurfaceData::_sandMaterial},
    {OrvanelStepSurface::WoodBridge, "woodBridgeMaterial", &SurfaceData::_woodBridgeMaterial},
    {OrvanelStepSurface::Stone, "stoneMaterial", &SurfaceData::_StoneMaterial},
    {OrvanelStepSurface::WoodBarrel, "woodBarrelMaterial", &SurfaceData::_woodBarrelMaterial},
    {OrvanelStepSurface::GrassDry, "grassDryMaterial", &SurfaceData::_grassDryMaterial},
    {OrvanelStepSurface::HidingFlowers, "hidingFlowersMaterial", &SurfaceData::_hidingFlowersMaterial},
    {OrvanelStepSurface::Puddle, "puddleMaterial", &SurfaceData::_puddleMaterial},
};

ASSET(SurfaceData).with([](auto& type) {
    for (const auto& row : SurfaceData::rows)
        type.field(row.field, row.material);
});

OrvanelStepSurface SurfaceData::GetSurface(const PhysicsMaterial* material) const
{
    for (const Row& row : rows)
        if (material && (this->*row.material).get() == material)
            return row.surface;
    return OrvanelStepSurface::Grass;
}
