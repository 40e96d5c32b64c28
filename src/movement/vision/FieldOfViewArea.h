#pragma once

#include "engine/object/Component.h"
#include "engine/object/Layers.h"
#include "engine/render/Mesh.h"
#include "movement/vision/IVisionArea.h"

class MeshRenderer;

/// A flat cone before its object, cut by obstacles, that can be drawn.
class FieldOfViewArea : public Component, public IVisionArea {
public:
    float viewRadius() const { return _viewRadius; }
    LayerMask obstacleMask() const { return _obstacleMask; }

    void SetVisible(bool visible, bool isAnimating) override;
    bool IsPositionVisible(Vector3 position) const override;
    float MaxExtent(Vector3 position) const override;
    void UpdateFade(float) override {}

    void OnLateUpdate() override;

protected:
    friend struct Description<FieldOfViewArea>;

    float _viewRadius = 5;
    float _viewAngle = 90; // from one side to the other
    bool _isCheckingCloseProximity = false;
    float _proximityRadius = 1; // there it also sees what is behind
    LayerMask _obstacleMask{0};

private:
    void DrawCone();

    bool _isDrawingMesh = false;
    Ref<MeshRenderer> _meshRenderer;
    int _drawRayCount = 2; // steps from one side to the other
    Mesh _mesh;
};
