#include "engine/run/Preferences.h"

#include "engine/json/Json.h"
#include "engine/run/Files.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

namespace Preferences {

struct Store {
    Files::Path file = Files::persistentData() / "Preferences.json";
    Json values = Json::Object();

    Store()
    {
        std::optional<std::string> text = Files::Read(file);
        if (!text)
            return;
        std::string problem;
        if (Json read = Json::Parse(*text, &problem); read.isObject()) {
            values = read;
            return;
        }
        Log::Error(file.string() + " is damaged; the preferences begin anew: " + problem);
        if (!text->empty()) // it may hold what the player wrote, and the next change replaces it
            Files::Write(Files::Path(file).replace_extension(".damaged.json"), *text);
    }
};

static PerRun<Store> store;

bool Has(std::string_view key)
{
    return store->values[key].isNumber();
}

int GetInt(std::string_view key, int fallback)
{
    return store->values[key].AsInt(fallback);
}

std::string GetText(std::string_view key)
{
    return store->values[key].AsText();
}

static void Set(std::string_view key, const Json& value)
{
    if (store->values[key] == value)
        return;
    store->values.Set(key, value);
    std::string problem;
    if (!Files::Write(store->file, store->values.ToText(), &problem))
        Log::Error("a preference was not saved: " + problem);
}

void SetInt(std::string_view key, int value)
{
    Set(key, value);
}

void SetText(std::string_view key, const std::string& value)
{
    Set(key, value);
}

} // namespace Preferences
