#include "core/utils/BuildVersionManager.h"

#include "engine/json/Json.h"
#include "engine/run/Files.h"
#include "engine/run/PerRun.h"

#include <optional>

using BuildInfo = BuildVersionManager::BuildInfo;

static constexpr std::pair<const char*, std::string BuildInfo::*> fields[] = {
    {"mainVersion", &BuildInfo::mainVersion}, {"subVersion", &BuildInfo::subVersion},
    {"buildSource", &BuildInfo::buildSource}, {"gitBranch", &BuildInfo::gitBranch},
    {"gitCommit", &BuildInfo::gitCommit},
};

static PerRun<std::optional<BuildInfo>> cachedInfo;

static BuildInfo ReadInfo()
{
    BuildInfo info;
    Json json = Json::Parse(Files::Read(Files::content() / "buildInfo.txt").value_or(""));
    for (const auto& [name, field] : fields)
        info.*field = json[name].AsText(info.*field);
    return info;
}

const BuildInfo& BuildVersionManager::GetBuildInfo(bool forceReload)
{
    if (forceReload || !*cachedInfo)
        *cachedInfo = ReadInfo();
    return **cachedInfo;
}
