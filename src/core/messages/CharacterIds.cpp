/*
 * Builds the table of persons from their files at first use, and reads and writes CharacterIds by
 * name through it. The same entries are kept twice, as plain numbers for JSON and as enum values
 * for EnumNames.
 */
#include "core/messages/CharacterIds.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <deque>
#include <map>

class People {
public:
    People()
    {
        Add(0, "None");
        std::map<int, std::string> owners;
        int next = 1000; // above all that stand in a file
        for (const std::string& file : Assets::WithEnding(".person.json")) {
            std::string problem;
            int number = Assets::Read(file, problem)["number"].AsInt();
            // A missing number reads as 0 and gets the next free one: two such files become 1000
            // and 1001. With a duplicate the first file stays the owner, yet the second name is
            // still added under that number.
            auto [owner, isNew] = owners.emplace(number ? number : next++, file);
            if (!isNew)
                Log::Content(file, "has the same number as " + owner->second);
            Add(owner->first, Files::Path(Assets::AddressOf(file)).filename().string());
        }
    }

    std::vector<std::pair<int, const char*>> numbers;
    std::vector<EnumNames<CharacterIds>::Named> names;

private:
    void Add(int number, const std::string& name)
    {
        // Both tables point into these strings. A deque doesn't move its elements when it grows at
        // the end, so the pointers stay valid.
        const char* kept = _kept.emplace_back(name).c_str();
        numbers.emplace_back(number, kept);
        names.emplace_back(CharacterIds(number), kept);
    }

    std::deque<std::string> _kept;
};

static PerRun<People> people;

const EnumNames<CharacterIds>::Named* EnumNames<CharacterIds>::Everybody::begin() const
{
    return people->names.data();
}

const EnumNames<CharacterIds>::Named* EnumNames<CharacterIds>::Everybody::end() const
{
    return begin() + people->names.size();
}

void Value::Kind<CharacterIds>::Read(const Json& json, CharacterIds& value, FieldReader& reader)
{
    int number = int(value);
    ReadEnum(json, number, people->numbers, reader);
    value = CharacterIds(number);
}

Json Value::Kind<CharacterIds>::Write(CharacterIds value)
{
    return WriteEnum(int(value), people->numbers);
}
