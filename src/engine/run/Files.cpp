#include "engine/run/Files.h"

#include "engine/run/PerRun.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <unistd.h>

namespace Files {

struct Folders {
    Path content = "content";
    Path persistentData;
};

static PerRun<Folders> folders;

std::optional<std::string> Read(const Path& path)
{
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error))
        return {};
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    if (!file || (file.peek() != EOF && !(content << file.rdbuf())))
        return {};
    return std::move(content).str();
}

static bool WriteAndFlush(int file, std::string_view content)
{
    while (!content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        content.remove_prefix(size_t(written));
    }
    return fsync(file) == 0;
}

bool Write(const Path& path, std::string_view content, std::string* problem)
{
    auto fail = [&] {
        if (problem)
            *problem = path.string() + ": " + std::strerror(errno);
        return false;
    };
    std::error_code ignored;
    if (path.has_parent_path())
        std::filesystem::create_directories(path.parent_path(), ignored);

    Path beside = path;
    beside += ".new";
    int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0)
        return fail();
    bool written = WriteAndFlush(file, content);
    int reason = errno;
    written = close(file) == 0 && written;
    if (!written || rename(beside.c_str(), path.c_str()) != 0) {
        if (!written)
            errno = reason;
        bool result = fail();
        std::filesystem::remove(beside, ignored);
        return result;
    }

    // The new name itself must survive a power cut too.
    int folder =
        open(path.has_parent_path() ? path.parent_path().c_str() : ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder >= 0) {
        fsync(folder);
        close(folder);
    }
    return true;
}

const Path& content()
{
    return folders->content;
}

void SetContent(Path folder)
{
    folders->content = std::move(folder);
}

const Path& persistentData()
{
    if (folders->persistentData.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        Path base = data && *data ? Path(data) : Path(home ? home : ".") / ".local/share";
        folders->persistentData = base / "lirrowand";
    }
    return folders->persistentData;
}

void SetPersistentData(Path folder)
{
    folders->persistentData = std::move(folder);
}

} // namespace Files
