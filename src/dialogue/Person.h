#pragma once

#include "core/messages/CharacterIds.h"
#include "engine/assets/Asset.h"
#include "progress/quests/QuestReferences.h"
#include "text/localisation/LocalisationEntry.h"

class Character;

bool HasAsset(const std::string& address);
using PortraitName = Name<"portrait", HasAsset>;

/// Somebody who speaks: all that is known of him stands in people/NAME.person.json.
class Person : public Asset, public ITextSource {
public:
    /// A stranger, of whom nothing is known, when nobody has that value.
    static const Person& Of(CharacterIds character);

    float height = 0;              // in the world, up to where his bubbles float
    int voice = 0;                 // which layer of the letters' sound is his
    int tune = 0;                  // likewise of the music that goes with a speaker
    std::string emotes;            // by whose name his moods are heard; by his own unless set
    QuestAndTaskReference namedBy; // until that is done, bubbles don't tell who speaks
    int positionOffsetX = 0;       // of his portrait, from the usual place
    int positionOffsetY = 0;

    /// What players call him, in the current language.
    std::string displayName() const;
    bool hasName() const { return !_texts.list.empty(); }
    /// For the full screen. Whoever has none of his own looks like a stranger.
    Character* portrait() const;

    const LocalisationEntries& texts() const override { return _texts; }
    void OnLoaded() override;

private:
    friend struct Description<Person>;

    void Check(FieldReader& reader) const;

    int _number = 0;                // see CharacterIds
    std::vector<std::string> _name; // what players call him, in every language
    PortraitName _portrait;         // its template
    LocalisationEntries _texts;
};

/// 2.5 for whoever has no height.
float GetCharacterHeight(CharacterIds character);
/// The values by which recordings are told who speaks. 0 for those without a sound of their own.
int GetAudioCharacterIdValue(CharacterIds character);
int GetAudioCharacterTuneValue(CharacterIds character);
