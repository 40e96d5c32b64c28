/*
 * Looks up instructions by number, and checks the numbers that other content refers to. Loaded
 * code uses the asset's list, while the check parses the set's file directly.
 */
#include "input/prompts/InstructionSet.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"

#include <algorithm>

RECORD(NavigationInfo)
    .field("idNumber", &NavigationInfo::idNumber)
    .field("inputTemplate", &NavigationInfo::inputTemplate)
    .field("title", &NavigationInfo::title)
    .field("description", &NavigationInfo::description);

ASSET(InstructionSet).field("dataByIdNumber", &InstructionSet::_dataByIdNumber);

const NavigationInfo* InstructionSet::Find(int idNumber) const
{
    // If a number occurs twice, the first entry is found.
    for (const NavigationInfo& each : _dataByIdNumber)
        if (each.idNumber == idNumber)
            return &each;
    return nullptr;
}

/// The set is only read, not loaded: it may be what is being loaded.
bool InstructionNumber::IsKnown(int number)
{
    Json set = Json::Parse(Files::Read(Assets::File(InstructionSet::assetPath)).value_or(""));
    std::vector<Json> all = set["dataByIdNumber"].items();
    return std::any_of(all.begin(), all.end(),
                       [&](const Json& each) { return each["idNumber"].AsInt() == number; });
}

void Value::Kind<InstructionNumber>::Read(const Json& json, InstructionNumber& value, FieldReader& reader)
{
    Kind<int>::Read(json, value.value, reader);
    // The number is already stored by now, so an unknown one is reported but kept. The lookup
    // comes last because it reads and parses the whole file on each call.
    if (reader.isChecking() && json.isNumber() && !InstructionNumber::IsKnown(value))
        reader.Problem("there are no instructions with the number " + json.ToText());
}
