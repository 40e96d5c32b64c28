#include "engine/object/Layers.h"

#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <vector>

namespace Layers {

static PerRun<std::vector<std::string>> names;

int Named(std::string_view name)
{
    if (names->empty())
        names->push_back("Default");
    auto found = std::find(names->begin(), names->end(), name);
    if (found != names->end())
        return int(found - names->begin());
    if (names->size() == 32) {
        Log::Content("layers", "there is no room for \"" + std::string(name) + "\": 32 are in use");
        return 0;
    }
    names->emplace_back(name);
    return int(names->size()) - 1;
}

const std::string& Name(int layer)
{
    static const std::string none;
    return size_t(layer) < names->size() ? (*names)[size_t(layer)] : none;
}

} // namespace Layers
