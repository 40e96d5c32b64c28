#pragma once

#include "core/bus/Messenger.h"
#include "core/contracts/Contracts.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

/// A place where characters may jump to another piece of ground. Ways between such places come and go by themselves,
/// as they move and the ground changes.
class DynamicNavMeshLinkPoint : public Component, public ITriggerEffect {
public:
    /// Where it is on the ground; looked for anew when forced.
    virtual Vector3 GetPosition(bool forceUpdate);
    /// The ground around it has changed.
    void ForceUpdate();
    void Trigger() override { ForceUpdate(); }

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void Announce();

    Vector3 _lastPosition{0}; // as last told
};

/// One that finds the ground below itself.
class RaycastedDynamicNavMeshLinkPoint : public DynamicNavMeshLinkPoint {
public:
    Vector3 GetPosition(bool forceUpdate) override;

private:
    friend struct Description<RaycastedDynamicNavMeshLinkPoint>;

    LayerMask _raycastLayers;
    float _maxRayDistance = 0;
    bool _localRaycast = false; // towards its own feet
    bool _allwaysForceUpdatePosition = false;
    Vector3 _lastHitPosition{0};
};

struct NDynamicLinkPointAdd : IMessage {
    DynamicNavMeshLinkPoint* linkPoint = nullptr;
};

struct NDynamicLinkPointRemove : IMessage {
    DynamicNavMeshLinkPoint* linkPoint = nullptr;
};

/// It has moved, or wants its links anew.
struct NDynamicLinkPointUpdate : IMessage {
    DynamicNavMeshLinkPoint* linkPoint = nullptr;
};

/// Every point shall tell that it is there.
struct NGatherDynamicLinkPoints : IMessage {};
