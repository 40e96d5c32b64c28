#include "engine/event/Listening.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "movement/navigation/MovingPlatform.h"

/// A small piece of ground, like a gangplank, that can be walked on only while one of its ends touches other ground.
/// Where it lies over that and over its platform, one walks across. Code never asks for it, so it has no header.
struct SurfaceBridge : Component {
    void OnEnable() override
    {
        if (_connectedPlatform) {
            MovingPlatform::Register(&object(), _connectedPlatform);
            _whileEnabled.To(_connectedPlatform->OnMoved, this, &SurfaceBridge::OnPlatformMoved);
        }
        BuildNavmesh();
    }

    void OnDisable() override
    {
        _whileEnabled.End();
        if (_connectedPlatform)
            MovingPlatform::Unregister(&object());
    }

    void OnStart() override { _navmeshLayers = AreaMask::Of("Walkable", "Platform"); }

    void OnUpdate() override
    {
        IsConnected = Touches();
        if (!surfaceToActivate)
            return;
        surfaceToActivate->SetEnabled(IsConnected);
        surfaceToActivate->FollowTransform(); // a load moves its platform without a word
    }

    void BuildNavmesh()
    {
        if (surfaceToActivate)
            surfaceToActivate->Bake();
    }

    void OnPlatformMoved(const MoveFunc&)
    {
        if (surfaceToActivate)
            surfaceToActivate->FollowTransform();
    }

    bool Touches() const
    {
        for (const Ref<SceneObject>& point : connectionPoints)
            if (point &&
                Navigation::Nearest(point->transform().position(), radius, _navmeshLayers, surfaceToActivate))
                return true;
        return false;
    }

    Ref<NavigationSurface> surfaceToActivate;
    std::vector<Ref<SceneObject>> connectionPoints; // beyond the platform's own ground
    Ref<MovingPlatform> _connectedPlatform;
    float radius = 0.2f;
    bool IsConnected = false;
    AreaMask _navmeshLayers;
    Listening _whileEnabled;
};

COMPONENT(SurfaceBridge)
    .needs("surfaceToActivate", &SurfaceBridge::surfaceToActivate)
    .needs("connectionPoints", &SurfaceBridge::connectionPoints)
    .field("connectedPlatform", &SurfaceBridge::_connectedPlatform)
    .field("radius", &SurfaceBridge::radius);
