/*
 * Gives kinds of ground their numbers in the order of first use, and turns lists of names in JSON
 * into bits and back by these numbers. The order can differ between runs, so whatever is stored
 * has to keep names.
 */
#include "engine/navigation/NavigationAreas.h"

#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>

namespace NavigationAreas {

static PerRun<std::vector<std::string>> areas;

int Named(std::string_view name)
{
    // The first two names must be put in at exactly these places, as the constants walkable and
    // notWalkable are 0 and 1.
    if (areas->empty())
        *areas = {"Walkable", "Not Walkable"};
    auto found = std::find(areas->begin(), areas->end(), name);
    if (found != areas->end())
        return int(found - areas->begin());
    if (areas->size() == most) {
        Log::Content("navigation areas", "there is no room for \"" + std::string(name) + "\": 16 are in use");
        return walkable;
    }
    areas->emplace_back(name);
    return int(areas->size()) - 1;
}

const std::string& Name(int area)
{
    static const std::string none;
    return size_t(area) < areas->size() ? (*areas)[size_t(area)] : none;
}

} // namespace NavigationAreas

namespace Value {

void Kind<AreaMask>::Read(const Json& json, AreaMask& value, FieldReader& reader)
{
    CheckNames<AreaName>(json, reader);
    ReadMask(json, value.bits, NavigationAreas::Named, reader);
}

Json Kind<AreaMask>::Write(AreaMask value)
{
    return WriteMask(value.bits, NavigationAreas::Name);
}

} // namespace Value
