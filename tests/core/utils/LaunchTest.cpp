/*
 * Checks what is known at launch: the arguments of the command line and the build information,
 * which is read from a file, kept in memory and read again only on request.
 */
#include "core/utils/BuildVersionManager.h"
#include "core/utils/CommandLineArguments.h"
#include "engine/World.h"

using LaunchTest = World;

TEST_F(LaunchTest, AWordBelongsToTheNameBeforeIt)
{
    // The first word is the program itself. "Hut" belongs to "scene", while "quiet" is followed by
    // another name and "data" by nothing, so both stand alone.
    CommandLineArguments::Read({"lirrowand", "-scene", "Hut", "-quiet", "-data"});
    struct {
        const char* name;
        bool isThere;
        const char* value; // none when it stands alone
    } cases[] = {
        {"scene", true, "Hut"}, {"quiet", true, nullptr}, {"data", true, nullptr}, {"Hut", false, nullptr}};
    for (const auto& each : cases) {
        // Starts filled, to show that it is cleared both for a name without a value and for one
        // that is missing.
        std::optional<std::string> value = "before";
        EXPECT_EQ(CommandLineArguments::HasArgument(each.name), each.isThere) << each.name;
        EXPECT_EQ(CommandLineArguments::GetArgument(each.name, value), each.isThere) << each.name;
        EXPECT_EQ(value, each.value ? std::optional<std::string>(each.value) : std::nullopt) << each.name;
    }
}

TEST_F(LaunchTest, BuildInformationKeepsDefaults)
{
    Author({{"buildInfo.txt", R"({"mainVersion": "1.2"})"}});
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().mainVersion, "1.2");
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().gitBranch, "unknown");

    BuildVersionManager::BuildInfo info;
    // There is no version file yet, hence the default.
    EXPECT_EQ(BuildVersionManager::GetMainVersion(), "0.0");
    Files::Write(folder / "ProjectSettings/BuildVersion.txt", "1.3\n");
    info.mainVersion = BuildVersionManager::GetMainVersion();
    info.gitCommit = "abc";
    BuildVersionManager::WriteInfo(info);
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().mainVersion, "1.2") << "read once";
    // Passing true reads the file again, and the calls after it see the new values.
    EXPECT_EQ(BuildVersionManager::GetBuildInfo(true).bundleVersion(), "1.3");
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().gitCommit, "abc");
}
