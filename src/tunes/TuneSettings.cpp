/*
 * Describes the instruments' settings to the asset loader and gives each tune the data of its
 * instrument: harmonica for Lure, flute for Sleep, drum for Scare.
 */
#include "tunes/TuneSettings.h"

#include "engine/object/Describe.h"
#include "progress/inventory/ItemId.h"

RECORD(InstrumentData)
    .field("instrument", &InstrumentData::_instrument)
    .field("item", &InstrumentData::_item)
    .field("disableMovement", &InstrumentData::_disableMovement);

ASSET(TuneSettings)
    .field("harmonicaData", &TuneSettings::_harmonicaData)
    .field("fluteData", &TuneSettings::_fluteData)
    .field("drumData", &TuneSettings::_drumData)
    .field("impactTimingFunction", &TuneSettings::_impactTimingFunction);

const InstrumentData* TuneSettings::GetTuneData(Tune tune) const
{
    switch (tune) {
    case Tune::Lure:
        return &_harmonicaData;
    case Tune::Sleep:
        return &_fluteData;
    case Tune::Scare:
        return &_drumData;
    }
    // Callers must test for null. The other results point into this asset, so they mustn't outlive
    // it.
    return nullptr;
}
