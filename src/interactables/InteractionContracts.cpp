/*
 * Registers PickupableId as an asset type built on GuidAsset.
 */
#include "interactables/InteractionContracts.h"

#include "engine/object/Describe.h"

ASSET(PickupableId).base<GuidAsset>();
