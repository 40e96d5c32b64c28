#pragma once

#include "core/lifetime/SettingsAssetSingleton.h"
#include "engine/math/Curve.h"
#include "tunes/Tune.h"

class ItemId;

/// One of the hero's instruments.
class InstrumentData {
public:
    /// What he holds while playing it.
    InstrumentType instrument() const { return _instrument; }
    /// Who has it can play it; its picture stands for the tune.
    ItemId* item() const { return _item; }
    /// Playing holds him in place: he may only turn.
    bool disableMovement() const { return _disableMovement; }

private:
    friend struct Description<InstrumentData>;

    InstrumentType _instrument = InstrumentType::None;
    Ref<ItemId> _item;
    bool _disableMovement = false;
};

/// The three instruments, and how exactly the drum wants to be beaten.
class TuneSettings : public SettingsAssetSingleton<TuneSettings> {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/Tunes/TuneSettings.asset";

    /// None for what is no tune.
    const InstrumentData* GetTuneData(Tune tune) const;
    /// The weight of a pulse by how near it is to the beat: 1 on it, 0 half-way between two.
    float GetImpactValue(float t) const { return _impactTimingFunction.At(t); }

private:
    friend struct Description<TuneSettings>;

    InstrumentData _harmonicaData;
    InstrumentData _fluteData;
    InstrumentData _drumData;
    Curve _impactTimingFunction = Curve::Line(0, 0, 1, 1);
};
