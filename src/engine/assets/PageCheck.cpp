#include "engine/assets/PageCheck.h"

#include "engine/assets/Assets.h"
#include "engine/object/Type.h"
#include "engine/run/Log.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

/// Finds keys that stand twice in one object: only the last one would count.
struct DoubledKeys : nlohmann::json_sax<nlohmann::json> {
    struct Level {
        std::set<std::string> keys;
        std::string latest;
    };

    std::vector<Level> open;
    std::string found; // with the keys around it

    bool key(std::string& key) override
    {
        open.back().latest = key;
        if (open.back().keys.insert(key).second)
            return true;
        for (const Level& level : open)
            found += (found.empty() || level.latest.empty() ? "" : ".") + level.latest;
        return false;
    }
    bool Open()
    {
        open.emplace_back();
        return true;
    }
    bool Close()
    {
        open.pop_back();
        return true;
    }
    bool start_object(size_t) override { return Open(); }
    bool end_object() override { return Close(); }
    bool start_array(size_t) override { return Open(); }
    bool end_array() override { return Close(); }

    bool null() override { return true; }
    bool boolean(bool) override { return true; }
    bool number_integer(int64_t) override { return true; }
    bool number_unsigned(uint64_t) override { return true; }
    bool number_float(double, const std::string&) override { return true; }
    bool string(std::string&) override { return true; }
    bool binary(binary_t&) override { return true; }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception&) override { return false; }
};

static std::string DoubledKey(const std::string& file)
{
    DoubledKeys doubled;
    nlohmann::json::sax_parse(Files::Read(Files::content() / file).value_or(""), &doubled,
                              nlohmann::json::input_format_t::json, true, true);
    return doubled.found;
}

static bool IsGuid(const std::string& text)
{
    static const std::string form = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    return text.size() == form.size() &&
           std::equal(text.begin(), text.end(), form.begin(), [](char c, char in) {
               return in == '-' ? c == '-' : std::isxdigit(static_cast<unsigned char>(c)) != 0;
           });
}

/// Looks at all that stand anywhere in it. `place` is the file, and the object around this part of it.
static void CheckGuids(const Json& part, const std::string& file, std::string place)
{
    if (part.Has("components") && !part["name"].AsText().empty())
        place = file + ", " + part["name"].AsText();
    for (const Json& item : part.items())
        CheckGuids(item, file, place);
    for (const auto& [key, value] : part.members()) {
        std::string guid = key == "guid" ? value.AsText() : "";
        if (!guid.empty() && !IsGuid(guid))
            Log::Content(place + ", guid", "\"" + guid + "\" is none; `uuidgen` makes one");
        CheckGuids(value, file, place);
    }
}

/// What a data asset is known by: its guid, else its file's name among its like. Empty for others.
static std::string IdentityOf(const std::string& file, const Json& page)
{
    const Type* type = Type::Named(page["type"].AsText());
    if (!page["guid"].AsText().empty() || !type || !type->FindField("guid"))
        return page["guid"].AsText();
    return type->name + " " + Files::Path(Assets::AddressOf(file)).filename().string();
}

bool CheckPages()
{
    bool areReadable = true;
    std::map<std::string, std::string> owners; // the file of each guid
    for (const char* ending : {".json", ".dialogue", ".talk", ".mind"})
        for (const std::string& file : Assets::WithEnding(ending)) {
            std::string problem;
            Json page = Assets::Read(file, problem);
            if (!problem.empty()) {
                Log::Content(file, problem);
                areReadable = false;
                continue;
            }
            if (std::string key = file.ends_with(".json") ? DoubledKey(file) : ""; !key.empty())
                Log::Content(file, key + " stands there twice");
            CheckGuids(page, file, file);
            std::string identity = IdentityOf(file, page);
            if (auto [owner, isNew] = owners.emplace(identity, file); !identity.empty() && !isNew)
                Log::Content(file + ", guid",
                             "is also that of " + owner->second + "; `uuidgen` makes one for the copy");
        }
    return areReadable;
}
