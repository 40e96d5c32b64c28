#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

/// Whole files, and the folders that the game knows.
namespace Files {
using Path = std::filesystem::path;

/// The file's content; none when there is none. One that is there and can't be read is told of.
std::optional<std::string> Read(const Path& path);
bool IsUnreadable(const Path& path);

/// Writes beside the old file, flushes, then takes its place: a reader sees the old content or the new, whatever
/// happens meanwhile. On failure the old file stands, `problem` tells why, and the answer is false.
/// An old file that couldn't be read is kept as "NAME.damaged.json", or what its ending is.
bool Write(const Path& path, std::string_view content, std::string* problem = nullptr);

/// Where this build is: its programs stand in "bin", its drawings in "pictures".
Path build();

/// What designers authored. Unless set, that which came with the build, as players have it, or else `./content`.
const Path& content();
void SetContent(Path folder);

/// What the game keeps between runs: saves and settings.
const Path& persistentData();
void SetPersistentData(Path folder);
/// Keeps that folder for this program until it ends. False when another one has it.
bool LockPersistentData();
} // namespace Files
