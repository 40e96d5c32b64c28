#pragma once

#include "engine/object/Component.h"

#include <optional>
#include <string>
#include <vector>

/// With which words the game was started: "-name value", or a name alone. As a component it writes them to the log.
class CommandLineArguments : public Component {
public:
    /// The program's path comes first.
    static void Read(std::vector<std::string> arguments);
    static const std::vector<std::string>& allArguments();

    /// Names are given without their dash.
    static bool HasArgument(const std::string& name);
    /// None for a name that stands alone.
    static bool GetArgument(const std::string& name, std::optional<std::string>& value);

    void OnCreate() override;
};
