#include "core/save/SavedKeysCheck.h"

#include "core/save/ISaveable.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <memory>
#include <set>

static void Check(const Type& type, const std::vector<const Type*>& remembering)
{
    std::set<std::string> keys;
    for (const Type* each = &type; each; each = each->base)
        for (const SavedField& field : each->saved)
            if (!keys.insert(field.key).second)
                Log::Content(type.name, "remembers two values as \"" + field.key + "\"");

    std::unique_ptr<Object> example(type.create());
    if (!keys.empty() && !dynamic_cast<ISaveable*>(example.get()))
        Log::Content(type.name, "is never saved: it is no ISaveable");
    for (const Type* base : remembering)
        if (!type.Is(*base) && base->saved.front().isIn(*example))
            Log::Content(type.name, "forgets what its base " + base->name + " remembers: .base<> is missing");
}

void CheckSavedKeys()
{
    std::vector<const Type*> types = Type::All(), remembering = types;
    std::erase_if(types, [](const Type* type) { return !type->isComponent || !type->create; });
    std::erase_if(remembering, [](const Type* type) { return type->saved.empty(); });
    for (const Type* type : types)
        Check(*type, remembering);
}
