/*
 * Keeps the launch words and an index from each dashed name to its position, which the queries
 * use. Read replaces both, so it has to run before anything is asked.
 */
#include "core/utils/CommandLineArguments.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <map>

COMPONENT(CommandLineArguments);

/// They stay the same however often a journey starts the game.
static struct {
    std::vector<std::string> all;
    std::map<std::string, size_t> indexPos; // of the last with that name
} arguments;

void CommandLineArguments::Read(std::vector<std::string> all)
{
    arguments.indexPos.clear();
    // For "game -level 3 -fast" the index holds level at 1 and fast at 3. A repeated name
    // overwrites the earlier position.
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i].starts_with('-'))
            arguments.indexPos[all[i].substr(1)] = i;
    arguments.all = std::move(all);
}

const std::vector<std::string>& CommandLineArguments::allArguments()
{
    return arguments.all;
}

bool CommandLineArguments::HasArgument(const std::string& name)
{
    return arguments.indexPos.count(name);
}

bool CommandLineArguments::GetArgument(const std::string& name, std::optional<std::string>& value)
{
    value.reset();
    auto found = arguments.indexPos.find(name);
    if (found == arguments.indexPos.end())
        return false;
    // In that example "level" gets "3", while "fast" would look at 4, past the end, and gets none.
    // A word with a dash is taken as the next name, so a negative number can't be a value.
    size_t next = found->second + 1;
    if (next < arguments.all.size() && !arguments.all[next].starts_with('-'))
        value = arguments.all[next];
    return true;
}

void CommandLineArguments::OnCreate()
{
    Log::Info("Read launch arguments: (" + std::to_string(arguments.all.size()) + ")");
    for (const std::string& each : arguments.all)
        if (each.starts_with('-'))
            Log::Info("- " + each.substr(1));
}
