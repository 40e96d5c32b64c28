#pragma once

#include "engine/object/SceneObject.h"

/// Of some components or objects the nearest to a place, among those that `fits` lets through; none when there is none.
template <class List, class Fits>
auto* Nearest(const List& things, Vector3 place, Fits fits)
{
    std::remove_reference_t<decltype(**std::begin(things))>* nearest = nullptr;
    float least = 0;
    for (const auto& each : things) {
        if (!each || !fits(*each))
            continue;
        float distance = glm::distance(each->transform().position(), place);
        if (nearest && distance >= least)
            continue;
        nearest = &*each;
        least = distance;
    }
    return nearest;
}

template <class List>
auto* Nearest(const List& things, Vector3 place)
{
    return Nearest(things, place, [](const auto&) { return true; });
}
