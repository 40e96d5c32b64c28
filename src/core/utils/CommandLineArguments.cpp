#include "core/utils/CommandLineArguments.h"

#include <map>

// Not per run: the program starts only once.
static std::map<std::string, std::optional<std::string>> values;

void CommandLineArguments::Read(int count, const char* const* arguments)
{
    values.clear();
    for (int i = 1; i < count; ++i) {
        std::string argument = arguments[i];
        if (!argument.starts_with('-'))
            continue;
        bool hasValue = i + 1 < count && *arguments[i + 1] != '-';
        values[argument.substr(1)] = hasValue ? std::optional<std::string>(arguments[i + 1]) : std::nullopt;
    }
}

bool CommandLineArguments::HasArgument(const std::string& name)
{
    return values.count(name) > 0;
}

std::optional<std::string> CommandLineArguments::GetArgument(const std::string& name)
{
    auto found = values.find(name);
    return found == values.end() ? std::nullopt : found->second;
}
