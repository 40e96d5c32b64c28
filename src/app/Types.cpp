/*
 * Prints one JSON array that describes each registered type with its class, its base and its
 * fields. To learn the defaults, it makes one instance of a type where that is possible and writes
 * its untouched fields out.
 */
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <cstdio>

/// What a new one says in its fields; nothing for what only others are derived from.
static void* MakeAny(const Type& type)
{
    // A component needs a scene object to sit on. The cast to Object comes before the address
    // turns into void*, which no longer knows its type and couldn't be adjusted later.
    if (type.isComponent && type.create)
        return static_cast<Object*>(&SceneObject::CreateAsleep(type.name, nullptr).Add(type));
    // Null when neither function is there; AddFields then gives null for each default.
    return type.create ? type.create() : type.createRecord ? type.createRecord() : nullptr;
}

static Json Texts(const std::vector<std::string>& texts)
{
    Json json = Json::Array();
    for (const std::string& text : texts)
        json.Add(text);
    return json;
}

static void AddFields(const Type& type, void* made, Json& fields)
{
    // Inherited fields come first: with C derived from B and B from A, the order is A, B, C. The
    // same instance serves every level, so a base field shows the default that the derived type
    // gives it.
    if (type.base)
        AddFields(*type.base, made, fields);
    for (const Field& field : type.fields) {
        Value::Form form = field.form();
        // An empty "record" means that the field's form has no record type behind it.
        fields.Add(Json::Object({{"name", field.name},
                                 {"form", form.text},
                                 {"record", form.record ? Type::FullName(*form.record->info) : ""},
                                 {"needed", bool(field.presence)},
                                 {"unless set", made ? field.write(made) : Json::Null()},
                                 {"only with", Texts(field.showIf.Variables)},
                                 {"not with", Texts(field.hideIf.Variables)}}));
    }
}

/// Tells all types of content, and what can be written in them, for tools/describe.
int main()
{
    Json types = Json::Array();
    for (const Type* type : Type::All()) {
        Json fields = Json::Array();
        AddFields(*type, MakeAny(*type), fields);
        types.Add(Json::Object({{"name", type->name},
                                {"class", Type::FullName(*type->info)},
                                {"base", type->base ? Type::FullName(*type->base->info) : ""},
                                {"fields", fields}}));
    }
    std::puts(types.ToText(0).c_str());
    PerRunBase::ResetAll();
    return 0;
}
