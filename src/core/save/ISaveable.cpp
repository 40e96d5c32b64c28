#include "core/save/ISaveable.h"

#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/text/Strings.h"

static std::string ClassName(const ISaveable& saveable)
{
    auto* component = dynamic_cast<const Component*>(&saveable);
    return component ? component->type().name : Type::PlainName(typeid(saveable));
}

template <class F>
static void ForEachSaved(ISaveable& saveable, F visit)
{
    auto& component = dynamic_cast<Component&>(saveable);
    for (const Type* type = &component.type(); type; type = type->base)
        for (const SavedField& field : type->saved)
            visit(component, field);
}

void ISaveable::Save(SaveData& data)
{
    ForEachSaved(*this, [&](Object& self, const SavedField& field) {
        using enum SavedField::Kind;
        switch (field.kind) {
        case Bool:
            return data.SetBool(field.key, field.In<bool>(self));
        case Int:
            return data.SetInt(field.key, field.In<int>(self));
        case Float:
            return data.SetFloat(field.key, field.In<float>(self));
        case Text:
            return data.SetString(field.key, field.In<std::string>(self));
        case Vector:
            return data.SetVector3(field.key, field.In<Vector3>(self));
        }
    });
}

void ISaveable::Load(const SaveData& data)
{
    ForEachSaved(*this, [&](Object& self, const SavedField& field) {
        using enum SavedField::Kind;
        auto load = [&](auto& value, auto get) { value = (data.*get)(field.key, value); };
        switch (field.kind) {
        case Bool:
            return load(field.In<bool>(self), &SaveData::GetBool);
        case Int:
            return load(field.In<int>(self), &SaveData::GetInt);
        case Float:
            return load(field.In<float>(self), &SaveData::GetFloat);
        case Text:
            return load(field.In<std::string>(self), &SaveData::GetString);
        case Vector:
            return load(field.In<Vector3>(self), &SaveData::GetVector3);
        }
    });
    OnLoaded();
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
