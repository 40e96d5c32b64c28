#pragma once

#include "engine/math/Math.h"
#include "engine/navigation/NavigationAreas.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

#include <span>

class Collider;
class IDropSnapPoint;
struct Hit;

/// Finds where a carried thing lands when it is put down now: ahead, or just before what is in the way, on
/// ground that can be walked to. Spots that designers made for it come first.
class RaycastPositionSource : public Component {
public:
    /// False when it can't be put down; the position is then endlessly far.
    bool GetDropPosition(Vector3& position, bool allowPlatform, bool allowWater);
    /// None when there is none around.
    IDropSnapPoint* TryGetDropSnapPoint() const;

    LayerMask dropBlockerLayers() const { return _dropBlockerLayers; }
    /// How the last search ended.
    const char* debugMessage() const { return _debugMessage; }

private:
    friend struct Description<RaycastPositionSource>;

    Vector3 reach() const;
    bool Refuse(const char* why);
    bool Accept(const char* how, Vector3 place, Vector3& position);
    bool FindBesideBlockers(std::span<Collider*> blockers, Vector3 point, Vector3& position) const;
    bool FindOnGround(const Hit& ground, bool allowPlatform, bool allowWater, Vector3& position);

    Ref<SceneObject> _raycheckOrigin; // the point ahead; it looks down from there, along its own axis
    float _rayRadius = 0.2f;
    float _minDistance = 0.5f; // nothing is put down when something is nearer
    LayerMask _layers;
    LayerMask _layersNotNeedingNavmesh{0};
    LayerMask _dropBlockerLayers{0};
    LayerMask _waterLayers{0};
    float _navMeshCheckRadius = 0.5f;
    AreaMask _navMeshMask;
    AreaMask _platformNavMeshMask{0}; // added for what may land on platforms
    AreaMask _waterNavMeshMask{0};    // and in water

    const char* _debugMessage = "";
};
