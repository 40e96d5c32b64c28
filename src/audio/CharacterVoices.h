#pragma once

enum class CharacterIds : int;
enum class CharacterMoodsUi : int;

// How the recordings of dialogues are told who speaks, and how. Their parameters take these numbers.

enum class AudioCharacterTune {
    None,
    Quellip,
    Durrow,
    Rumbelow,
    Tallowee,
    TalloweeMum,
    TalloweeDad,
    Skarrow,
    Kelbinmiss,
    Zibberling,
    Grovlet
};

enum class AudioCharacterId {
    None,
    DuckMama,
    Zibberling,
    GrovletPolice,
    GrovletAunt,
    GrovletBugCollector,
    GrovletPainter,
    GrovletOrphanage,
    GrovletParkKeeper,
    GrovletPoliceCousin,
    GrovletPrisonGuard,
    GrovletSilence,
    GrovletSporty,
    GrovletStampCollector,
    GrovletVillage,
    GrovletVoluntaryOrchestra,
    Skarrow,
    Nettabo,
    TalloweeMum,
    TalloweeDad,
    TalloweeSon,
    Pandrel,
    Durrow,
    Kelbinmiss,
    Orvanel,
    Spider,
    Rumbelow,
    Squirrel,
    Quellip,
    Pimsey,
    Hedgehog,
    Bramwistle,
    Brannock,
    Tobrin
};

enum class CharacterMood {
    None,
    Annoyed,
    Determined,
    Explanatory,
    Happy,
    Naughty,
    Neutral,
    Sad,
    Timid,
    Specialone,
    Specialtwo,
    Wondering,
    Worried,
    Thinking
};

/// None for those without a sound of their own.
AudioCharacterTune GetAudioCharacterTuneValue(CharacterIds character);
AudioCharacterId GetAudioCharacterIdValue(CharacterIds character);
CharacterMood GetAudioMoodValue(CharacterMoodsUi mood);
