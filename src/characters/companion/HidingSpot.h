#pragma once

#include "core/utils/Nearest.h"

/// Where somebody runs to hide from the hero: behind the nearest thing that the hero is farther from, or else the nearest
/// at all; none when there is none.
template <class List>
auto* ChooseHidingSpot(const List& things, Vector3 own, Vector3 hero)
{
    auto* safe = Nearest(things, own, [&](const auto& each) {
        Vector3 place = each.transform().position();
        return glm::distance(place, own) < glm::distance(place, hero);
    });
    return safe ? safe : Nearest(things, own);
}
