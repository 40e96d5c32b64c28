/*
 * Searches the authored JSON of a scene for a spawn point, without loading anything. One search
 * object walks the parts, children and templates of every object depth first and stops at the
 * first match.
 */
#include "core/levels/SpawnPointSearch.h"

#include "engine/assets/Assets.h"
#include "engine/json/Json.h"

#include <algorithm>
#include <set>

class SpawnPointSearch {
public:
    explicit SpawnPointSearch(std::string name) : _name(std::move(name)) {}

    bool IsIn(const std::string& address)
    {
        // A template placed twice is read once, and one that leads back to itself ends here. False
        // only means nothing new: a match would have stopped the search already.
        if (!_seen.insert(address).second)
            return false;
        Json authored = Json::Parse(Files::Read(Assets::File(address)).value_or(""));
        return IsOn(authored) || IsOnAny(authored["objects"]);
    }

private:
    bool IsOnAny(const Json& objects)
    {
        return std::any_of(objects.items().begin(), objects.items().end(),
                           [&](const Json& each) { return IsOn(each); });
    }

    bool IsOn(const Json& object)
    {
        if (object["components"]["LevelSpawnPoint"]["spawnPointName"].AsText() == _name)
            return true;
        for (const auto& [path, part] : object["parts"].members())
            if (IsOn(part))
                return true;
        std::string original = object["template"].AsText();
        return IsOnAny(object["children"]) || (!original.empty() && IsIn(original));
    }

    const std::string _name;
    std::set<std::string> _seen; // files, as templates are placed often
};

bool HasSpawnPoint(const std::string& sceneAddress, const std::string& spawnPointName)
{
    return SpawnPointSearch(spawnPointName).IsIn(sceneAddress);
}
