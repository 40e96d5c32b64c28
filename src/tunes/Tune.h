#pragma once

#include "engine/object/EnumNames.h"

#include <initializer_list>

/// What the three instruments play. Saves and messages keep the numbers.
enum class Tune : int {
    Lure = 0,  // on the harmonica
    Sleep = 1, // on the flute
    Scare = 2, // on the drum
};

ENUM_NAMES(Tune, {Tune::Lure, "Lure"}, {Tune::Sleep, "Sleep"}, {Tune::Scare, "Scare"})

/// What a character holds in its hands to make music.
enum class InstrumentType : int { None, Harmonica, Flute, Drum };

ENUM_NAMES(InstrumentType, {InstrumentType::None, "None"}, {InstrumentType::Harmonica, "Harmonica"},
           {InstrumentType::Flute, "Flute"}, {InstrumentType::Drum, "Drum"})

/// A set of tunes.
struct TuneFlags {
    int rawValue = 0;

    static TuneFlags GetFlag(std::initializer_list<Tune> tunes)
    {
        TuneFlags flags;
        for (Tune tune : tunes)
            flags.SetFlag(tune);
        return flags;
    }

    bool Contains(Tune tune) const { return rawValue & Bit(tune); }
    void SetFlag(Tune tune) { rawValue |= Bit(tune); }
    void RemoveFlag(Tune tune) { rawValue &= ~Bit(tune); }
    bool HasAnyFlag() const { return rawValue != 0; }

private:
    static int Bit(Tune tune) { return int(1u << (int(tune) & 31)); }
};
