/*
 * Lets navigation tests build walkable scenes out of box colliders: a floor is a root object that
 * carries a NavigationSurface, with its slab and further blocks hung under it as children.
 */
#pragma once

#include "engine/World.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"

class NavigationWorldTest : public World {
protected:
    static SceneObject& AddBlock(SceneObject& parent, Vector3 center, Vector3 size, Vector3 angles = {0, 0, 0})
    {
        SceneObject& object = SceneObject::Create("Block", &parent);
        object.SetLayer(Layers::Named("Ground"));
        // Center and angles are local to the parent, so a block moves and turns with it.
        object.transform().SetLocalPosition(center);
        object.transform().SetLocalEuler(angles);
        object.Add<BoxCollider>().SetSize(size);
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
