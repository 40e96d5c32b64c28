#pragma once

#include <optional>
#include <string>

/// What the program was started with: "-level Valley -fast" has the arguments "level" and "fast".
class CommandLineArguments {
public:
    /// The main program hands them in.
    static void Read(int count, const char* const* arguments);

    static bool HasArgument(const std::string& name);
    /// What follows the name, unless that is another name.
    static std::optional<std::string> GetArgument(const std::string& name);
};
