/*
 * Feeds damaged copies of the content to CheckFile, which has to come back from each of them.
 * Files are cut, altered or lengthened ten at a time, checked one by one, and then restored from
 * the real content. The reports are captured but not compared with anything.
 */
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"
#include "engine/run/Random.h"

#include <fstream>
#include <span>

using DamagedContentTest = World;

static const char* const nonsense[] = {"[", "\"", "1e99", "null", "{}"};

/// Cuts it short, swaps some bytes, or repeats a stretch.
static std::string Damage(std::string text)
{
    if (text.size() < 2)
        return "[";
    size_t place = size_t(Random::Range(0, int(text.size())));
    switch (Random::Range(0, 4)) {
    case 0:
        return text.substr(0, place);
    case 1:
        // Copies at most 200 characters from half way to the place and puts them in at the place:
        // at 100, those from 50 on.
        return text.insert(place, text.substr(place / 2, 200));
    case 2:
        return text.replace(place, 1, Random::Pick(nonsense));
    default:
        for (int i = 0; i < 8; ++i)
            text[size_t(Random::Range(0, int(text.size())))] = char(Random::Range(0, 256));
        return text;
    }
}

TEST_F(DamagedContentTest, EveryKindOfFileCanBeDamagedWithoutHarm)
{
    const Files::Path real = CONTENT_DIR;
    Log::Capture log;
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(real))
        if (entry.is_regular_file() && entry.file_size() < 300'000)
            files.push_back(std::filesystem::relative(entry.path(), real).generic_string());
    // The order in which a directory is walked isn't fixed; sorted, the same content falls into
    // the same tens with the same seeds on each run.
    std::sort(files.begin(), files.end());

    // Each damaged file stands where the real one does, so that what refers to it meets the damage too.
    Files::Path copy = folder / "content";
    std::filesystem::create_directories(folder);
    std::filesystem::copy(real, copy, std::filesystem::copy_options::recursive);
    static constexpr size_t together = 10; // worlds are slow to make
    for (size_t first = 0; first < files.size(); first += together) {
        std::span<const std::string> some(&files[first], std::min(together, files.size() - first));
        PerRunBase::ResetAll();
        Files::SetContent(copy);
        Random::Seed(first);
        for (const std::string& file : some)
            std::ofstream(copy / file, std::ios::binary) << Damage(*Files::Read(real / file));
        for (const std::string& file : some) {
            SCOPED_TRACE(file);
            CheckFile(file);
        }
        // The next ten are to meet damage only among themselves, not what is left of these.
        for (const std::string& file : some)
            std::filesystem::copy_file(real / file, copy / file,
                                       std::filesystem::copy_options::overwrite_existing);
    }
}
