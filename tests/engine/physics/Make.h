/*
 * Helpers for physics tests: one places a new object with a single collider and returns that
 * collider for further setup, the other compares vectors by distance.
 */
#pragma once

#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

#include <gmock/gmock.h>

/// An object with a collider of one unit size at a place.
template <class T = BoxCollider>
T& Make(const char* name, Vector3 position, SceneObject* parent = nullptr)
{
    SceneObject& object = SceneObject::Create(name, parent);
    // With a parent, the position is local to it.
    object.transform().SetLocalPosition(position);
    return object.Add<T>();
}

inline void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-3f)
{
    EXPECT_LT(glm::distance(a, b), tolerance)
        << a.x << " " << a.y << " " << a.z << ", not " << b.x << " " << b.y << " " << b.z;
}
