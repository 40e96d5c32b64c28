/*
 * Collects the highlights of an object and those below at the first request, then returns that
 * same list.
 */
#include "player/interaction/InteractionContracts.h"

#include "engine/object/Describe.h"

ASSET(PickupableId).base<GuidAsset>();

const std::vector<Ref<IHighlight>>& IHighlightable::highlights()
{
    if (!_highlights) {
        _highlights.emplace();
        for (IHighlight* each : sceneObject().GetAllInChildren<IHighlight>())
            _highlights->push_back(each);
    }
    return *_highlights;
}
