#pragma once

#include "engine/object/SceneObject.h"

#include <map>

/// The effects right below an object, by the `ParticleType` of their markers. The first of a type counts.
template <class Marker>
auto ChildMarkers(const SceneObject& object)
{
    std::map<decltype(Marker::ParticleType), Ref<Marker>> markers;
    for (SceneObject* child : object.children())
        if (auto* marker = child->Get<Marker>())
            markers.emplace(marker->ParticleType, marker);
    return markers;
}
