/*
 * Holds the run-time records of classes and finds them by name or by C++ type. `Type::Of` has Make
 * build a record at its first call for a class, but Named and All know it only after Register. The
 * Add methods fill in what the class offers; lookups of fields and calls then climb through
 * `base`, while FindKind descends through `kinds`.
 */
#include "engine/object/Type.h"

#include "engine/object/Describe.h"
#include "engine/object/Suggestion.h"

#include <algorithm>
#include <cxxabi.h>
#include <map>

static std::map<std::string, Type*, std::less<>>& Named()
{
    // Created at the first call, so that static initialisers in other files can register classes
    // in whatever order they run.
    static std::map<std::string, Type*, std::less<>> named;
    return named;
}

/// Also records that share a name.
static std::vector<const Type*>& Registered()
{
    static std::vector<const Type*> registered;
    return registered;
}

// Starts at the type itself, so a part of a derived class hides one of the same name in a base.
template <class Part>
static const Part* FindPart(const Type* type, std::vector<Part> Type::*parts, std::string_view name)
{
    for (; type; type = type->base)
        for (const Part& part : type->*parts)
            if (part.name == name)
                return &part;
    return nullptr;
}

const Field* Type::FindField(std::string_view name) const
{
    return FindPart(this, &Type::fields, name);
}

const Call* Type::FindCall(std::string_view name) const
{
    return FindPart(this, &Type::calls, name);
}

template <class F>
static const Type* FirstKind(const Type& base, F fits)
{
    for (const Type* kind : base.kinds) {
        if (fits(*kind))
            return kind;
        if (const Type* found = FirstKind(*kind, fits))
            return found;
    }
    return nullptr;
}

const Type* Type::FindKind(std::string_view name) const
{
    // A kind that can't be made is passed over, but the search still goes on below it. The lookup
    // by C++ type accepts such kinds too.
    return FirstKind(*this, [&](const Type& kind) { return kind.createRecord && kind.name == name; });
}

const Type* Type::FindKind(const std::type_info& info) const
{
    return FirstKind(*this, [&](const Type& kind) { return *kind.info == info; });
}

const Type* Type::Named(std::string_view name)
{
    auto found = ::Named().find(name);
    return found == ::Named().end() ? nullptr : found->second;
}

std::vector<const Type*> Type::All()
{
    std::vector<const Type*> all = Registered();
    std::sort(all.begin(), all.end(), [](const Type* a, const Type* b) { return a->name < b->name; });
    return all;
}

std::string SuggestClass(std::string_view written, bool isComponent)
{
    Suggestion suggestion(written);
    for (const auto& [name, type] : Named())
        if (type->create && type->isComponent == isComponent)
            suggestion.Consider(name);
    return suggestion.text();
}

// The given name replaces the one that Make took from the C++ type. If two classes share a name,
// the map keeps the later one and the list keeps both.
void Type::Register(Type& type, const char* name)
{
    type.name = name;
    ::Named()[type.name] = &type;
    Registered().push_back(&type);
}

void Type::Add(Field field)
{
    fields.push_back(std::move(field));
}

void Type::Add(Call call)
{
    calls.push_back(std::move(call));
}

void Type::Add(SavedField field)
{
    saved.push_back(std::move(field));
}

std::string Type::FullName(const std::type_info& info)
{
    // The result is allocated with malloc, hence the free below. It is null on failure; then the
    // raw name serves, and freeing null does nothing.
    char* readable = abi::__cxa_demangle(info.name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : info.name();
    std::free(readable);
    return name;
}

std::string Type::PlainName(const std::type_info& info)
{
    std::string name = FullName(info);
    // "game::Door" becomes "Door". Templates stay whole, because their last "::" may belong to an
    // argument, as in "List<game::Door>".
    if (size_t colons = name.rfind("::"); colons != std::string::npos && name.find('<') == std::string::npos)
        name.erase(0, colons + 2);
    return name;
}

Type& Type::Make(const std::type_info& info, Object* (*create)(), bool isComponent, uint32_t hooks)
{
    auto* type = new Type; // for the whole run
    type->name = PlainName(info);
    type->info = &info;
    type->create = create;
    type->isComponent = isComponent;
    type->hooks = hooks;
    return *type;
}
