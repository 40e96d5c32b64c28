#include "engine/object/Describe.h"
#include "engine/run/Files.h"

#include <gtest/gtest.h>
#include <map>
#include <sstream>

/// Each field by its type, and whether it is needed.
using Told = std::map<std::string, std::map<std::string, bool>>;

static std::string OutputOf(const std::string& command)
{
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int c; (c = fgetc(pipe)) != EOF;)
        output += char(c);
    EXPECT_EQ(pclose(pipe), 0);
    return output;
}

/// Makers read what the program takes: every type, each of its fields, and whether that is needed.
TEST(DescribeToolTest, TellsWhatTheProgramKnows)
{
    Told known, told;
    std::string command = "tools/describe";
    for (const Type* type : Type::All()) {
        command += " '" + type->name + "'";
        for (const Type* each = type; each; each = each->base)
            for (const Field& field : each->fields)
                known[type->name][field.name] = bool(field.presence);
    }
    setenv("BUILD", std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path().c_str(),
           true);
    std::istringstream lines(OutputOf(command));
    std::string type, field, text;
    for (std::string line; std::getline(lines, line);) {
        size_t margin = line.find_first_not_of(' ');
        if (margin == 0)
            type = line.substr(0, line.find(' '));
        if (margin == 4) {
            field = line.substr(4, line.find(' ', 4) - 4);
            text.clear();
        }
        if (margin != 4 && margin != 35) // where a long line goes on
            continue;
        text += line.substr(35) + " ";
        told[type][field] = text.find("; needed; ") != std::string::npos || text.ends_with("; needed ");
    }
    EXPECT_GT(known.size(), 900u);
    for (const auto& [name, fields] : known)
        EXPECT_EQ(told[name], fields) << name;
    EXPECT_EQ(told.size(), known.size());
}
