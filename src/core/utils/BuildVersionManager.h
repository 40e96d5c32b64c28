#pragma once

#include <string>

/// Which build of the game this is. The build leaves it in the content folder's "buildInfo.txt".
class BuildVersionManager {
public:
    struct BuildInfo {
        std::string mainVersion = "0.0";
        std::string subVersion = "x";
        std::string buildSource = "Editor";
        std::string gitBranch = "unknown";
        std::string gitCommit = "unknown";

        const std::string& bundleVersion() const { return mainVersion; }
    };

    /// Read once, unless `forceReload`. What the file doesn't tell keeps its default.
    static const BuildInfo& GetBuildInfo(bool forceReload = false);

    // For the build.

    /// That of the project, which stands beside the content in "ProjectSettings/BuildVersion.txt".
    static std::string GetMainVersion();
    static void WriteInfo(const BuildInfo& info);
};
