#include "audio/CharacterVoices.h"

#include <algorithm>
#include <iterator>

struct CharacterVoice {
    int character;
    AudioCharacterId id;
    AudioCharacterTune tune;
};

using Id = AudioCharacterId;
using Music = AudioCharacterTune;

static constexpr CharacterVoice voices[] = {
    {1, Id::Orvanel, Music::None},
    {6, Id::GrovletAunt, Music::Grovlet},
    {7, Id::GrovletBugCollector, Music::Grovlet},
    {8, Id::GrovletPainter, Music::Grovlet},
    {9, Id::GrovletOrphanage, Music::Grovlet},
    {10, Id::GrovletParkKeeper, Music::Grovlet},
    {11, Id::GrovletPolice, Music::Grovlet},
    {12, Id::GrovletPoliceCousin, Music::Grovlet},
    {13, Id::GrovletPrisonGuard, Music::Grovlet},
    {14, Id::GrovletSilence, Music::Grovlet},
    {15, Id::GrovletSporty, Music::Grovlet},
    {16, Id::GrovletStampCollector, Music::Grovlet},
    {17, Id::GrovletVillage, Music::Grovlet},
    {18, Id::GrovletVoluntaryOrchestra, Music::Grovlet},
    {19, Id::Hedgehog, Music::None},
    {51, Id::Tobrin, Music::None},
    {70, Id::DuckMama, Music::None},
    {110, Id::Bramwistle, Music::None},
    {150, Id::Zibberling, Music::Zibberling},
    {152, Id::Skarrow, Music::Skarrow},
    {232, Id::Nettabo, Music::None},
    {251, Id::TalloweeMum, Music::TalloweeMum},
    {252, Id::TalloweeDad, Music::TalloweeDad},
    {253, Id::TalloweeSon, Music::Tallowee},
    {255, Id::Pandrel, Music::None},
    {370, Id::Durrow, Music::Durrow},
    {372, Id::Kelbinmiss, Music::Kelbinmiss},
    {373, Id::Rumbelow, Music::Rumbelow},
    {374, Id::Squirrel, Music::None},
    {375, Id::Spider, Music::None},
    {391, Id::Pimsey, Music::None},
    {392, Id::Brannock, Music::None},
    {394, Id::Quellip, Music::Quellip},
};

static CharacterVoice VoiceOf(CharacterIds character)
{
    auto found = std::find_if(std::begin(voices), std::end(voices),
                              [&](const CharacterVoice& each) { return each.character == int(character); });
    return found == std::end(voices) ? CharacterVoice() : *found;
}

AudioCharacterTune GetAudioCharacterTuneValue(CharacterIds character)
{
    return VoiceOf(character).tune;
}

AudioCharacterId GetAudioCharacterIdValue(CharacterIds character)
{
    return VoiceOf(character).id;
}

CharacterMood GetAudioMoodValue(CharacterMoodsUi mood)
{
    auto asked = CharacterMood(int(mood));
    bool isHeard = int(mood) > 0 && asked <= CharacterMood::Thinking && asked != CharacterMood::Neutral;
    return isHeard ? asked : CharacterMood::None;
}
