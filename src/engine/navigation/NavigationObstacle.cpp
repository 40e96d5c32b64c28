/*
 * Carves a box out of all grounds once it has rested from one call of Follow to the next. While it
 * moves, its last hole stays, which saves baking tiles for each step of the way.
 */
#include "engine/navigation/NavigationObstacle.h"

#include "engine/navigation/Ground.h"
#include "engine/object/Describe.h"

COMPONENT(NavigationObstacle)
    .field("center", &NavigationObstacle::_center)
    .field("size", &NavigationObstacle::_size);

void NavigationObstacle::OnEnable()
{
    _seen = transform().version();
    _isCarved = false;
    NavigationWorld::Now().obstacles.push_back(this);
}

void NavigationObstacle::OnDisable()
{
    NavigationWorld& world = NavigationWorld::Now();
    std::erase(world.obstacles, this);
    for (Ground* ground : world.grounds)
        ground->SetHole(*this, nullptr);
}

void NavigationObstacle::Follow()
{
    if (std::exchange(_seen, transform().version()) != transform().version()) {
        _isCarved = false;
        return;
    }
    if (std::exchange(_isCarved, true))
        return;

    // The outline is the box's bottom, corner after corner around it. By default the centre is at
    // 0.5 and the size 1, so the hole goes from 0 to 1 above the object.
    for (Ground* ground : NavigationWorld::Now().grounds) {
        NavigationMesh::Hole hole;
        for (Vector2 corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)}) {
            Vector3 foot = _center + _size * Vector3(corner.x, -1, corner.y) * 0.5f;
            hole.outline.push_back(ground->ToLocal(transform().ToWorld(foot)));
        }
        hole.low = hole.outline[0].y;
        hole.high = ground->ToLocal(transform().ToWorld(_center + Vector3(0, _size.y / 2, 0))).y;
        ground->SetHole(*this, &hole);
    }
}
