/*
 * Holds the Markdown pages under the content to what exists: links and quoted paths have to lead
 * somewhere, stage directions have to be readable, and JSON examples have to get through the
 * content checks. All three tests cut their pieces out of the pages with Between. Quoted paths are
 * looked up from the working directory, so it has to be the one with src/, tools/ and tests/ in
 * it.
 */
#include "dialogue/StageDirections.h"
#include "engine/World.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/run/Log.h"

/// What designers read in content/README.md and its handbook is true.
class HandbookTest : public World {
protected:
    HandbookTest()
    {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT_DIR))
            if (entry.path().extension() == ".md")
                pages[entry.path()] = *Files::Read(entry.path());
    }

    /// What stands between two marks, each time.
    static std::vector<std::string> Between(const std::string& page, const std::string& begin,
                                            const std::string& end)
    {
        std::vector<std::string> found;
        // Without an end mark, the rest of the page is taken and the search is over, as it goes on
        // from npos.
        for (size_t at = 0; (at = page.find(begin, at)) != page.npos; at = page.find(end, at)) {
            at += begin.size();
            found.push_back(page.substr(at, page.find(end, at) - at));
        }
        return found;
    }

    std::map<Files::Path, std::string> pages;
};

TEST_F(HandbookTest, LeadsToWhatIsThere)
{
    for (const auto& [file, page] : pages) {
        // What follows # is cut off: people.md#lines asks for people.md, and a bare #lines for the
        // folder of the page.
        for (const std::string& link : Between(page, "](", ")"))
            EXPECT_TRUE(std::filesystem::exists(file.parent_path() / link.substr(0, link.find('#'))))
                << file << " leads to " << link;
        for (const char* folder : {"src/", "tools/", "tests/"})
            for (const std::string& path : Between(page, std::string("`") + folder, "`"))
                EXPECT_TRUE(std::filesystem::exists(folder + path.substr(0, path.find(' '))))
                    << file << " names " << folder << path;
    }
}

TEST_F(HandbookTest, TellsWhatCanHappenWithALine)
{
    // Just those at the beginning of a line count, and they are read without their brackets.
    for (const std::string& direction :
         Between(pages.at(Files::Path(CONTENT_DIR) / "handbook/people.md"), "\n[", "]"))
        EXPECT_TRUE(ReadStageDirection(direction)) << direction;
}

TEST_F(HandbookTest, ShowsWhatCanBeWritten)
{
    const Files::Path content = folder / "content";
    std::filesystem::create_directories(folder);
    std::filesystem::copy(CONTENT_DIR, content, std::filesystem::copy_options::recursive);
    Files::Write(content / "people/Osk.person.json", R"({"type": "Person"})"); // of whom they tell
    Files::SetContent(content);
    int number = 0;
    for (const auto& [file, page] : pages)
        for (std::string example : Between(page, "```json\n", "```")) {
            SCOPED_TRACE(file.string() + ":\n" + example);
            // An example may be several objects with commas between them and one behind the last,
            // as when cut out of a list. The last comma goes, and the brackets added below make it
            // a list that parses.
            example.erase(example.find_last_not_of(", \n") + 1);
            std::string problem;
            Json parts = Json::Parse("[" + example + "]", &problem);
            for (const Json& part : parts.items()) {
                std::string name = "Example " + std::to_string(++number);
                // A part with neither is a single object, which is wrapped in a scene of its own.
                bool isScene = part.Has("objects"), isAsset = part.Has("type");
                name += isAsset ? ".asset.json" : ".scene.json";
                Json scene = Json::Object({{"objects", Json::Array({part})}});
                Files::Write(content / name, (isScene || isAsset ? part : scene).ToText());
                Log::Capture log;
                CheckFile(name);
                // Other reports are let pass, as an example stands without its surroundings.
                for (const char* mistake :
                     {"is not known", "there is no component", "there is no type", "needs"})
                    EXPECT_FALSE(log.Has(mistake)) << log.text;
            }
            EXPECT_EQ(problem, "");
        }
}
