/*
 * Finds the person behind a character value and answers for his name, portrait, height and sound.
 * KnownPeople loads the person files and matches them to the enum by name; Of looks there and
 * falls back on one shared stranger, so the functions at the end need no check for somebody
 * unknown.
 */
#include "dialogue/Person.h"

#include "dialogue/stage/Character.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/localisation/LocalisationSettings.h"

#include <map>

ASSET(Person)
    .field("number", &Person::_number)
    .field("name", &Person::_name)
    .field("namedBy", &Person::namedBy)
    .field("height", &Person::height)
    .field("portrait", &Person::_portrait)
    .field("positionOffsetX", &Person::positionOffsetX)
    .field("positionOffsetY", &Person::positionOffsetY)
    .field("voice", &Person::voice)
    .field("tune", &Person::tune)
    .field("emotes", &Person::emotes)
    .check(&Person::Check);

/// By the values that they have in this run.
struct KnownPeople {
    // A file whose name equals none of the enum's names is left out of the map. If two files bear
    // the same name, the one loaded later takes the place.
    KnownPeople()
    {
        for (const std::string& file : Assets::WithEnding(".person.json"))
            if (auto* person = Assets::Load<Person>(file))
                for (const auto& [character, name] : EnumNames<CharacterIds>::all)
                    if (person->name() == name)
                        all[character] = person;
    }

    std::map<CharacterIds, Ref<Person>> all;
    // Keeps its defaults, so height, voice and tune are 0.
    Person stranger;
};

static PerRun<KnownPeople> people;

const Person& Person::Of(CharacterIds character)
{
    auto found = people->all.find(character);
    // An entry whose person is gone counts as unknown too.
    return found != people->all.end() && found->second ? *found->second : people->stranger;
}

void Person::OnLoaded()
{
    // The key is made from the name, so a person who is renamed gets another key for his texts.
    _texts.Add("CHARACTER_" + LocalisationHelper::GenerateLocalisationPrefixId(name()), _name);
    if (emotes.empty())
        emotes = name();
}

void Person::Check(FieldReader& reader) const
{
    FieldReader::Part part(reader, "name");
    // Checked on entries of its own under an empty key, so that _texts stays untouched.
    LocalisationEntries texts;
    texts.Add("", _name);
    for (const std::shared_ptr<LocalisationEntry>& each : texts.list)
        each->CheckLanguages(reader);
}

std::string Person::displayName() const
{
    // Without a name the list is empty and front() must not be called.
    return hasName() ? LocalisationSettings::GetTextValue(_texts.list.front()->key(), true) : "";
}

bool HasAsset(const std::string& address)
{
    return Assets::Exists(address);
}

Character* Person::portrait() const
{
    static const std::string strangers = "templates/portraits/Stranger";
    const std::string& address = _portrait.empty() ? strangers : _portrait;
    // The stranger stands in only for an empty address. One that is set but doesn't exist gives
    // null, so callers have to expect that.
    return Assets::Exists(address) ? Assets::Load<Character>(address) : nullptr;
}

float GetCharacterHeight(CharacterIds character)
{
    float height = Person::Of(character).height;
    // Zero and less count as unset, which covers the stranger.
    return height > 0 ? height : 2.5f;
}

int GetAudioCharacterIdValue(CharacterIds character)
{
    return Person::Of(character).voice;
}

int GetAudioCharacterTuneValue(CharacterIds character)
{
    return Person::Of(character).tune;
}
