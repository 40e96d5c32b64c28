#pragma once

#include "engine/object/Component.h"
#include "engine/render/Mesh.h"
#include "engine/tween/TweenSlot.h"
#include "levels/culling/InheritedCulling.h"
#include "movement/vision/FieldOfViewRayBone.h"
#include "movement/vision/IMaterialOverridable.h"
#include "movement/vision/IVisionArea.h"

#include <vector>

class MeshRenderer;

/// A disc painted on the ground that shows how far somebody sees, or is heard. Its rim stops at walls; it grows
/// when it appears and shrinks when it goes.
class FieldOfViewController : public Component, public IVisionArea, public IMaterialOverridable {
public:
    void SetVisible(bool visible, bool isAnimating) override;
    bool IsPositionVisible(Vector3 position) const override;
    float MaxExtent(Vector3) const override { return _maxDiscRadius; }
    void UpdateFade(float progress) override;

    void SetMaterialOverride(Material* material) override;

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    friend struct Description<FieldOfViewController>;

    void DelayRemoveDisc();
    void DrawDisc(const FieldOfViewRayBone::Place& place);

    Ref<MeshRenderer> _discMesh;
    float _maxDiscRadius = 1;
    float _startDiscRadius = 0; // before it is first shown or hidden
    bool _isCheckingCloseProximity = false;
    float _proximityRadius = 1; // there it also sees what is behind
    float _viewAngle = 360;     // from one side to the other
    Ref<SceneObject> _centerTransform;
    LayerMask _rayColliderMasks{0}; // cut the disc, and the view
    LayerMask _groundMask{0};       // what the disc lies on
    int _boneCount = 45;            // rays from one side to the other

    std::vector<FieldOfViewRayBone> _bones;
    Mesh _disc;
    InheritedCulling _culling;
    TweenSlot _removal;
    Ref<Material> _originalMaterial;
    bool _materialOverrideActive = false;
};
