/*
 * Shows a vision area as a mesh on the ground and tells whether a position lies in it. Creation
 * lays out a fan of rays; the late update lets them look and ease their lengths, then rebuilds the
 * mesh from their joints. Showing and hiding therefore only give the rays a new goal. Visibility
 * queries go another way, through a SightCone with the full radius, and don't depend on how far
 * the drawn disc has grown.
 */
#include "movement/vision/FieldOfViewController.h"

#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "levels/culling/CullingSystem.h"
#include "movement/vision/SightCone.h"

COMPONENT(FieldOfViewController)
    .needs("discMesh", &FieldOfViewController::_discMesh)
    .field("maxDiscRadius", &FieldOfViewController::_maxDiscRadius)
    .field("startDiscRadius", &FieldOfViewController::_startDiscRadius)
    .field("isCheckingCloseProximity", &FieldOfViewController::_isCheckingCloseProximity)
    .field("proximityRadius", &FieldOfViewController::_proximityRadius)
    .field("viewAngle", &FieldOfViewController::_viewAngle)
    .needs("centerTransform", &FieldOfViewController::_centerTransform)
    .field("rayColliderMasks", &FieldOfViewController::_rayColliderMasks)
    .field("groundMask", &FieldOfViewController::_groundMask)
    .field("boneCount", &FieldOfViewController::_boneCount);

void FieldOfViewController::OnCreate()
{
    // The angle is shared out over one gap less than there are rays, so a single ray would divide
    // by zero here and in DrawDisc.
    _boneCount = std::max(_boneCount, 2);
    for (int i = 0; i < _boneCount; ++i) {
        // With 90 degrees and 3 rays these are -45, 0 and 45; at 360 the first and the last ray
        // coincide and close the circle.
        float angle = _viewAngle * (float(i) / float(_boneCount - 1) - 0.5f);
        _bones.emplace_back(Math::AngleAxis(angle, Math::up) * Math::forward, _startDiscRadius, i);
    }
    _discMesh->mesh = &_disc;
}

void FieldOfViewController::SetVisible(bool visible, bool isAnimating)
{
    for (FieldOfViewRayBone& bone : _bones)
        bone.SetMaxRadius(visible ? _maxDiscRadius : 0, isAnimating);
    // A removal that is still waiting would switch the disc off after it was shown again.
    _removal.Kill();
    if (!_discMesh)
        return;
    // The late update skips a disabled mesh, so hiding leaves it enabled for another 0.2 seconds
    // while the rays shrink.
    if (visible || !_discMesh->enabled())
        _discMesh->SetEnabled(visible);
    else // it is seen to shrink
        _removal = Tween::Call(this, 0.2f, &FieldOfViewController::DelayRemoveDisc);
}

void FieldOfViewController::DelayRemoveDisc()
{
    if (_discMesh)
        _discMesh->SetEnabled(false);
}

bool FieldOfViewController::IsPositionVisible(Vector3 position) const
{
    // No distance is below 0, so -1 turns the proximity test off.
    float proximity = _isCheckingCloseProximity ? _proximityRadius : -1;
    return SightCone{_maxDiscRadius, _viewAngle, proximity, _rayColliderMasks}.Sees(transform(), position);
}

void FieldOfViewController::UpdateFade(float progress)
{
    static const ValueName fade("_Invert_UV_Fade");
    if (_discMesh)
        _discMesh->overrides.SetFloat(fade, progress * 0.5f);
}

void FieldOfViewController::SetMaterialOverride(Material* material)
{
    if (!_discMesh || (!material && !_materialOverrideActive))
        return;
    std::vector<Ref<Material>>& materials = _discMesh->materials;
    materials.resize(1);
    // Kept on the first override only: a second one would otherwise save the first as the
    // original.
    if (!_materialOverrideActive)
        _originalMaterial = materials[0];
    materials[0] = material ? material : _originalMaterial.get();
    _materialOverrideActive = material;
}

// ---- The disc ----

void FieldOfViewController::OnLateUpdate()
{
    if (!_discMesh || !_discMesh->enabled() || !_centerTransform)
        return;
    const Transform& center = _centerTransform->transform();
    Bounds box{center.position(), Vector3(_maxDiscRadius)};
    _culling.Update(box);
    // Both culling tests must pass. While the disc is out of sight the rays cast nothing and keep
    // their last state.
    _discMesh->renderingOff = !_culling.IsVisible() || !CullingSystem::IsVisible(box);
    if (_discMesh->renderingOff)
        return;
    FieldOfViewRayBone::Place place{center.position(), center.rotation(), _rayColliderMasks, _groundMask};
    for (FieldOfViewRayBone& bone : _bones)
        bone.Update(place);
    DrawDisc(place);
}

/// A fan around the center, then a strip between each two rays. The texture's place tells how far out a point is: 1
/// at the rim.
void FieldOfViewController::DrawDisc(const FieldOfViewRayBone::Place& place)
{
    constexpr int joints = FieldOfViewRayBone::joints;
    constexpr float lift = 0.06f; // above the ground
    Matrix4 toDisc = glm::inverse(_discMesh->transform().matrix());
    float middle = 0;
    // The first vertex is the center, filled in last since its height is the mean of the rays'
    // innermost joints.
    std::vector<Mesh::Vertex> vertices(1);
    for (size_t i = 0; i < _bones.size(); ++i) {
        float angle = glm::radians(_viewAngle) * float(i) / float(_bones.size() - 1);
        for (int j = 0; j < joints; ++j) {
            Vector3 joint = _bones[i].Joint(j, place) + Math::up * lift;
            middle += j == 0 ? joint.y / float(_bones.size()) : 0;
            float share = float(j + 1) / joints;
            Vector2 uv = Vector2(std::cos(angle), std::sin(angle)) * share;
            vertices.push_back({Math::Transform(toDisc, joint), Math::up, uv, {}});
        }
    }
    vertices[0].position = Math::Transform(toDisc, {place.center.x, middle, place.center.z});

    std::vector<uint32_t> indices;
    // Ray i has its joints at 1 + 6i to 6 + 6i. Each two neighbours give one triangle at the
    // center and 5 quads, so 45 rays make 271 vertices and 44 * 11 = 484 triangles.
    for (uint32_t left = 1; left + joints < vertices.size(); left += joints) {
        uint32_t right = left + joints;
        indices.insert(indices.end(), {0, left, right});
        for (uint32_t j = 0; j + 1 < joints; ++j)
            indices.insert(indices.end(),
                           {left + j, left + j + 1, right + j, right + j, left + j + 1, right + j + 1});
    }
    _disc.Set(std::move(vertices), std::move(indices));
}
