#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "progress/achievements/StatsManager.h"

/// A place with a view. It is found when the hero comes there.
struct GazingSpot : HeroVolume<> {
    void OnHeroEnter() override { StatsManager::FoundGazingSpot(GuidOf(object())); }
};

COMPONENT(GazingSpot);
