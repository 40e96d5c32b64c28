/*
 * Tells whether a place lies in a cone of sight, and draws that cone as a flat fan. The test
 * passes the settings to SightCone, while the drawing casts its own rays against the same
 * obstacles. SetVisible only sets a flag; OnLateUpdate applies it and rebuilds the mesh on each
 * call while it is on.
 */
#include "movement/vision/FieldOfViewArea.h"

#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "movement/vision/SightCone.h"

COMPONENT(FieldOfViewArea)
    .field("viewRadius", &FieldOfViewArea::_viewRadius)
    .field("viewAngle", &FieldOfViewArea::_viewAngle)
    .field("isCheckingCloseProximity", &FieldOfViewArea::_isCheckingCloseProximity)
    .field("proximityRadius", &FieldOfViewArea::_proximityRadius)
    .field("obstacleMask", &FieldOfViewArea::_obstacleMask)
    .field("isDrawingMesh", &FieldOfViewArea::_isDrawingMesh)
    .field("meshRenderer", &FieldOfViewArea::_meshRenderer)
    .field("drawRayCount", &FieldOfViewArea::_drawRayCount);

void FieldOfViewArea::SetVisible(bool visible, bool)
{
    _isDrawingMesh = visible;
}

bool FieldOfViewArea::IsPositionVisible(Vector3 position) const
{
    // No distance is below zero, so -1 stands for no close sight.
    float proximity = _isCheckingCloseProximity ? _proximityRadius : -1;
    return SightCone{_viewRadius, _viewAngle, proximity, _obstacleMask}.Sees(transform(), position);
}

float FieldOfViewArea::MaxExtent(Vector3 position) const
{
    // No point within the view radius is farther from the position than this: with a radius of 5
    // and the object 3 away, 8.
    return _viewRadius + glm::distance(position, transform().position());
}

void FieldOfViewArea::OnLateUpdate()
{
    if (!_meshRenderer)
        return;
    _meshRenderer->SetEnabled(_isDrawingMesh);
    if (_isDrawingMesh)
        DrawCone();
}

/// The cone from left to right, then the small circle behind it.
void FieldOfViewArea::DrawCone()
{
    int count = std::max(_drawRayCount, 1), behind = 0;
    float step = _viewAngle / float(count);
    // An angle of 90 in 2 steps gives steps of 45 and 270 / 45 + 1 = 7 more points. They go on
    // from 90 degrees, and the last is set to 315, where the cone began.
    if (_isCheckingCloseProximity && step > 0)
        behind = int((360 - _viewAngle) / step) + 1;

    // The first vertex is the eye, at the origin of the mesh.
    std::vector<Mesh::Vertex> vertices(1);
    std::vector<uint32_t> indices;
    Vector3 eye = transform().position();
    Quaternion heading = Math::AngleAxis(transform().euler().y, Math::up);
    for (int i = 0; i <= count + behind; ++i) {
        bool isLast = behind && i == count + behind; // closes the circle
        float angle = -_viewAngle / 2 + (isLast ? 360 : float(i) * step);
        Vector3 way = Math::AngleAxis(angle, Math::up) * Math::forward;
        float length = _proximityRadius;
        if (i <= count) {
            // Only the ray is turned by the heading, since it is cast in the world; the vertices
            // stay unturned and relative to the eye.
            auto hit = _obstacleMask.bits ? Physics::RayCast({eye, heading * way}, _viewRadius, _obstacleMask)
                                          : std::nullopt;
            length = hit ? hit->distance : _viewRadius;
        }
        Vector3 rim = way * length;
        vertices.push_back({rim, Math::up, {rim.x, rim.z}, {}});
        // Rim point i is vertex i + 1, so each triangle joins the eye, the point before and this
        // one. The first point has none before it.
        if (i > 0)
            indices.insert(indices.end(), {0, uint32_t(i), uint32_t(i + 1)});
    }
    _mesh.Set(std::move(vertices), std::move(indices));
    _meshRenderer->mesh = &_mesh;
}
