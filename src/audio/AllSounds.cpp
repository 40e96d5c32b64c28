/*
 * Builds the table from sound keys to paths and checks names in content against it. The text file
 * is read first and the sound banks after it, and both go through Add, which derives each key with
 * KeyOf. Reading a SoundName looks its key up in the same table.
 */
#include "audio/AllSounds.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/Describe.h"
#include "engine/object/Suggestion.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <sstream>

static constexpr const char* tableFile = "sounds/Sounds.txt";

class SoundTable {
public:
    SoundTable()
    {
        // A file that can't be read counts as empty, which leaves only the sounds of the banks.
        std::istringstream lines(Files::Read(Files::content() / tableFile).value_or(""));
        for (std::string line; std::getline(lines, line);) {
            // Files with Windows line ends leave this character behind, and it would become part
            // of the path and the key.
            if (line.ends_with('\r'))
                line.pop_back();
            if (!line.empty() && line[0] != '#')
                Add(line, tableFile);
        }
        for (const std::string& file : Assets::WithEnding(".sounds.json"))
            if (SoundBank* bank = Assets::Load<SoundBank>(file))
                for (const SoundEvent& event : bank->events)
                    Add(event.path, file);
    }

    std::unordered_map<std::string, std::string> pathByKey;

private:
    void Add(const std::string& path, const std::string& file)
    {
        if (!path.starts_with("event:/") && !path.starts_with("snapshot:/"))
            return Log::Content(file, "\"" + path + "\" needs \"event:/\" or \"snapshot:/\" before it");
        // emplace keeps the first path of a key. Listing the same path twice is fine, but
        // "event:/Amb/Beach-2D" and "event:/amb/Beach_2D" both give "amb_beach2D", and the second
        // is reported.
        auto [known, isNew] = pathByKey.emplace(AllSounds::KeyOf(path), path);
        if (!isNew && known->second != path)
            Log::Content(file, "\"" + path + "\" has the same key as \"" + known->second + "\"");
    }
};

static PerRun<SoundTable> table;

const std::unordered_map<std::string, std::string>& AllSounds::allSounds()
{
    return table->pathByKey;
}

std::string AllSounds::KeyOf(const std::string& path)
{
    // Keeps a snapshot apart from an event of the same name.
    std::string key = path.starts_with("snapshot:") ? "snapshot_" : "";
    bool isPartStart = true, isJoint = false;
    // Expects a path with ":/" in it, which Add has made sure of for the table.
    for (char c : path.substr(path.find(":/") + 2)) {
        auto letter = static_cast<unsigned char>(c);
        if (c == '/' || c == ' ') {
            key += '_';
            // A space doesn't begin a new part, so the letter after it keeps its case:
            // "event:/Amb/Big Wind" gives "amb_big_Wind".
            isPartStart = c == '/';
            isJoint = false;
        } else if (c == '-' || c == '_') {
            isJoint = true;
        } else {
            // A joint outweighs the start of a part. The unsigned letter matters, since toupper
            // and tolower aren't defined for negative values.
            key += char(isJoint ? std::toupper(letter) : isPartStart ? std::tolower(letter) : letter);
            isPartStart = isJoint = false;
        }
    }
    return key;
}

void Value::Kind<SoundName>::Read(const Json& json, SoundName& name, FieldReader& reader)
{
    Kind<std::string>::Read(json, name, reader);
    // An empty name is allowed, and an unknown one is reported only while checking. The search for
    // a similar key, which goes through the whole table, is thus spared in play.
    if (!reader.isChecking() || name.empty() || AllSounds::Has(name))
        return;

    Suggestion suggestion(name);
    for (const auto& [key, path] : AllSounds::allSounds())
        suggestion.Consider(key);
    reader.Problem("there is no sound \"" + name + "\"" + suggestion.text());
}
