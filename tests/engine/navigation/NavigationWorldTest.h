#pragma once

#include "engine/World.h"
#include "engine/math/Triangles.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"

/// A box of ground or wall.
struct Block : Component, INavigationGeometry {
    Vector3 size{1};

    void AddTriangles(Triangles& world) const override { world.AddBox(transform().matrix(), {}, size); }
};

class NavigationWorldTest : public World {
protected:
    static SceneObject& AddBlock(SceneObject& parent, Vector3 center, Vector3 size)
    {
        SceneObject& object = SceneObject::Create("Block", &parent);
        object.transform().SetLocalPosition(center);
        object.Add<Block>().size = size;
        return object;
    }

    /// A floor with its top at height 0, as large as said, around `center`.
    static NavigationSurface& AddFloor(Vector3 center, float width, float depth)
    {
        SceneObject& object = SceneObject::Create("Floor");
        object.transform().SetPosition(center);
        AddBlock(object, {0, -0.5f, 0}, {width, 1, depth});
        return object.Add<NavigationSurface>();
    }
};
