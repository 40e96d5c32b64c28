/*
 * Reads and writes the build's description as JSON, and reads the project's version from a text
 * file. One table of names and members drives both directions, so a member must stand in it to be
 * stored or loaded. What was read stays cached for the run, and WriteInfo leaves that cache as it
 * is.
 */
#include "core/utils/BuildVersionManager.h"

#include "engine/json/Json.h"
#include "engine/run/Files.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <optional>

using BuildInfo = BuildVersionManager::BuildInfo;

static constexpr std::pair<const char*, std::string BuildInfo::*> fields[] = {
    {"mainVersion", &BuildInfo::mainVersion}, {"subVersion", &BuildInfo::subVersion},
    {"buildSource", &BuildInfo::buildSource}, {"gitBranch", &BuildInfo::gitBranch},
    {"gitCommit", &BuildInfo::gitCommit},
};

static PerRun<std::optional<BuildInfo>> cachedInfo;

static Files::Path InfoFile()
{
    return Files::content() / "buildInfo.txt";
}

static BuildInfo ReadInfo()
{
    BuildInfo info;
    Json json = Json::Parse(Files::Read(InfoFile()).value_or(""));
    for (const auto& [name, field] : fields)
        info.*field = json[name].AsText(info.*field);
    return info;
}

const BuildInfo& BuildVersionManager::GetBuildInfo(bool forceReload)
{
    // The returned reference points into the cache, so a forced reload also changes what earlier
    // callers hold.
    if (forceReload || !*cachedInfo)
        *cachedInfo = ReadInfo();
    return **cachedInfo;
}

std::string BuildVersionManager::GetMainVersion()
{
    Files::Path file = Files::content().parent_path() / "ProjectSettings" / "BuildVersion.txt";
    std::string version = Files::Read(file).value_or("0.0");
    // Cuts blanks and line ends: in "1.2\r\n" the last other character is at 2, so erasing starts
    // at 3. With no other character, npos + 1 wraps to 0 and everything goes.
    version.erase(version.find_last_not_of(" \r\n") + 1);
    return version;
}

void BuildVersionManager::WriteInfo(const BuildInfo& info)
{
    Json json = Json::Object();
    for (const auto& [name, field] : fields)
        json.Set(name, info.*field);
    std::string problem;
    if (!Files::Write(InfoFile(), json.ToText(), &problem))
        Log::Error(InfoFile().string() + " can't be written: " + problem);
}
