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
    };

    /// Read once, unless `forceReload`. What the file doesn't tell keeps its default.
    static const BuildInfo& GetBuildInfo(bool forceReload = false);
};
