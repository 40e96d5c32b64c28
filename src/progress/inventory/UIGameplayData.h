#pragma once

#include "engine/assets/Asset.h"

class ItemId;

/// Which items are the three instruments: screens ask it what the hero can play.
class UIGameplayData : public Asset {
public:
    bool hasHarmonica() const;
    bool hasFlute() const;
    bool hasDrum() const;
    bool hasInstrument() const { return count() > 0; }
    bool hasMoreThanOneInstrument() const { return count() > 1; }
    bool IsInstrument(const ItemId* item) const;

private:
    friend struct Description<UIGameplayData>;

    int count() const { return hasHarmonica() + hasFlute() + hasDrum(); }

    Ref<ItemId> _harmonicaItem;
    Ref<ItemId> _fluteItem;
    Ref<ItemId> _drumItem;
};
