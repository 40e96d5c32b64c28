#include "input/prompts/InstructionSet.h"

#include "engine/object/Describe.h"

RECORD(NavigationInfo)
    .field("idNumber", &NavigationInfo::idNumber)
    .field("inputTemplate", &NavigationInfo::inputTemplate)
    .field("title", &NavigationInfo::title)
    .field("description", &NavigationInfo::description);

ASSET(InstructionSet).field("dataByIdNumber", &InstructionSet::_dataByIdNumber);

const NavigationInfo* InstructionSet::Find(int idNumber) const
{
    for (const NavigationInfo& each : _dataByIdNumber)
        if (each.idNumber == idNumber)
            return &each;
    return nullptr;
}
