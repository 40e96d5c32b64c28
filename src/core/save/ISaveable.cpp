#include "core/save/ISaveable.h"

#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/text/Strings.h"

static std::string ClassName(const ISaveable& saveable)
{
    auto* component = dynamic_cast<const Component*>(&saveable);
    return component ? component->type().name : Type::PlainName(typeid(saveable));
}

void SaveDataUtils::SaveSaveables(Json container, const std::vector<ISaveable*>& saveables,
                                  const std::string& root)
{
    for (ISaveable* saveable : saveables) {
        if (!saveable)
            continue;
        CollisionSafeJSONSaveData record;
        saveable->Save(record);
        std::string identifier = saveable->identifier();
        if (!record.hasAny() || identifier.empty())
            continue;
        Json entry = container[identifier];
        if (!entry.isObject()) {
            SceneObject* object = SceneObjectOf(ObjectOf(saveable));
            entry = Json::Object({{"Object", object ? Replaced(object->path(), root, "") : ""}});
            container.Set(identifier, entry);
        }
        entry.Set(ClassName(*saveable), record.data());
    }
}

void SaveDataUtils::LoadSaveables(const Json& container, const std::vector<ISaveable*>& saveables)
{
    for (ISaveable* saveable : saveables) {
        if (!saveable)
            continue;
        Json entry = PersistentDataManager::RecordIn(container, saveable->identifier());
        if (Json record = PersistentDataManager::RecordIn(entry, ClassName(*saveable)))
            saveable->Load(ImmutableJSONSaveData(record));
    }
}
