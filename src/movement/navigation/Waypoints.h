#pragma once

#include "engine/object/SceneObject.h"

#include <functional>

/// Places that somebody walks to.
using Waypoints = std::vector<Ref<SceneObject>>;

/// How far it is from one point to another, as who asks sees it: on foot, say. Unset, it is the straight distance.
using DistanceFunction = std::function<float(Vector3 from, Vector3 to)>;

/// Which one is nearest; -1 when there is none.
int ClosestWaypoint(const Waypoints& waypoints, Vector3 position, const DistanceFunction& distFunc);
