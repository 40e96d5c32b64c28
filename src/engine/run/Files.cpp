#include "engine/run/Files.h"

#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <mutex>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Files {

static Path FindContent()
{
    std::error_code error;
    Path own = build() / "content";
    return std::filesystem::is_directory(own, error) ? own : "content";
}

struct Folders {
    Path content = FindContent();
    Path persistentData;
};

static PerRun<Folders> folders;

/// Files that are there, by the last that was seen of them. They are also read beside the frames.
class UnreadableFiles {
public:
    bool Has(const Path& path)
    {
        std::lock_guard lock(_mutex);
        return _paths.contains(path);
    }

    /// True when that is new.
    bool Set(const Path& path, bool isUnreadable)
    {
        std::lock_guard lock(_mutex);
        return isUnreadable ? _paths.insert(path).second : _paths.erase(path) > 0;
    }

private:
    std::mutex _mutex;
    std::set<Path> _paths;
};

static PerRun<UnreadableFiles> unreadable;

static bool ReadWhole(int file, std::string& content)
{
    char piece[1 << 16];
    ssize_t size = 0;
    while ((size = read(file, piece, sizeof piece)) > 0 || (size < 0 && errno == EINTR))
        if (size > 0)
            content.append(piece, size_t(size));
    return size == 0;
}

std::optional<std::string> Read(const Path& path)
{
    std::string content;
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    bool isRead = file >= 0 && ReadWhole(file, content);
    int reason = errno;
    if (file >= 0)
        close(file);

    if (isRead) {
        unreadable->Set(path, false);
        return content;
    }
    std::error_code ignored;
    if (std::filesystem::is_regular_file(path, ignored) && unreadable->Set(path, true))
        Log::Error(path.string() + " can't be read: " + std::strerror(reason));
    return {};
}

bool IsUnreadable(const Path& path)
{
    return !Read(path) && unreadable->Has(path);
}

/// It may be sound, and readable another time.
static bool KeepUnreadable(const Path& path)
{
    if (!unreadable->Has(path))
        return true;
    Path kept = path;
    kept.replace_extension(".damaged" + path.extension().string());
    if (rename(path.c_str(), kept.c_str()) != 0 && errno != ENOENT)
        return false;
    unreadable->Set(path, false);
    return true;
}

static constexpr const char* unfinished = ".unfinished-"; // in the name of what is being written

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

/// The names in a folder must survive a power cut as well as what they name.
static void Flush(const Path& folder)
{
    int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file >= 0) {
        fsync(file);
        close(file);
    }
}

static void MakeFolder(const Path& folder)
{
    std::error_code error;
    if (folder.empty() || std::filesystem::is_directory(folder, error))
        return;
    MakeFolder(folder.parent_path());
    std::filesystem::create_directory(folder, error);
    Flush(folder.parent_path());
}

bool Write(const Path& path, std::string_view content, std::string* problem)
{
    auto fail = [&] {
        if (problem)
            *problem = path.string() + ": " + std::strerror(errno);
        return false;
    };
    std::error_code ignored;
    MakeFolder(path.parent_path());

    std::string beside = path.string() + unfinished + "XXXXXX"; // which become a name of this write's own
    int file = mkostemp(beside.data(), O_CLOEXEC);
    if (file < 0)
        return fail();
    bool written = fchmod(file, 0644) == 0 && WriteAndFlush(file, content);
    int reason = errno;
    written = close(file) == 0 && written;
    if (!written || !KeepUnreadable(path) || rename(beside.c_str(), path.c_str()) != 0) {
        if (!written)
            errno = reason;
        bool result = fail();
        std::filesystem::remove(beside, ignored);
        return result;
    }
    Flush(path.parent_path());
    return true;
}

/// What was being written when a game was killed.
static void RemoveUnfinished(const Path& folder)
{
    using namespace std::filesystem;
    std::error_code error, ignored;
    recursive_directory_iterator entry(folder, directory_options::skip_permission_denied, error);
    for (; !error && entry != end(entry); entry.increment(error)) // which throws nothing, unlike ++
        if (entry->path().filename().string().find(unfinished) != std::string::npos)
            remove(entry->path(), ignored);
}

bool LockPersistentData()
{
    std::error_code error;
    MakeFolder(persistentData());
    // Held until the process ends, however it does. A folder that can't be written needs no lock.
    static int lock = -1;
    if (lock >= 0)
        close(lock);
    lock = open((persistentData() / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        return false;
    RemoveUnfinished(persistentData());
    return true;
}

Path build()
{
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path().parent_path();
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
