/*
 * Answers whether the content says a name, at given places or anywhere. One index is built per run
 * from the documents that Assets lists: each text stands under its place, which is "Class.field"
 * for components and typed assets and a path of keys for the rest. Tags inside texts get places of
 * their own. IsAuthored looks at the places it is given, while IsNamed goes through the whole
 * index.
 */
#include "engine/assets/AuthoredNames.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <map>
#include <set>

/// Every text of the content by its place. Files are only read, not loaded: they are asked about while one of them
/// is being loaded.
class AuthoredTexts {
public:
    AuthoredTexts()
    {
        for (const char* ending : {".json", ".dialogue", ".talk", ".mind"})
            for (const std::string& file : Assets::WithEnding(ending)) {
                std::string problem; // told by whoever loads it
                Json authored = Assets::Read(file, problem);
                // A document with a type is filed under its class. One without, such as a scene or
                // the catalogue, starts with an empty place, so a list "layers" at its top has the
                // place "layers".
                if (std::string type = authored["type"].AsText(); !type.empty())
                    AddFields(type, authored);
                else
                    Add("", authored);
            }
    }

    bool Has(const char* place, const std::string& text) const
    {
        auto found = _byPlace.find(place);
        return found != _byPlace.end() && found->second.count(text);
    }

    bool Has(const std::string& text) const
    {
        return std::any_of(_byPlace.begin(), _byPlace.end(),
                           [&](const auto& place) { return place.second.count(text); });
    }

private:
    /// Those of a component or an asset, each under the class that describes it.
    void AddFields(const std::string& className, const Json& fields)
    {
        // A component can be written as a list when an object has several of it; the entries share
        // one place.
        for (const Json& each : fields.items())
            AddFields(className, each);
        for (const auto& [name, value] : fields.members()) {
            const Type* type = Type::Named(className);
            // Climbs to the highest class that still has the field, so a name is found at the same
            // place whichever subclass wrote it.
            while (type && type->base && type->base->FindField(name))
                type = type->base;
            Add((type ? type->name : className) + "." + name, value);
        }
    }

    void Add(const std::string& place, const Json& value)
    {
        // Items of a list keep the place of the list, keys lengthen it with a dot, and
        // "components" begins anew with class names.
        if (value.isText()) {
            _byPlace[place].insert(value.AsText());
            AddTags(value.AsText());
        }
        for (const Json& item : value.items())
            Add(place, item);
        for (const auto& [key, part] : value.members())
            if (key != "components")
                Add(place.empty() ? key : place + "." + key, part);
            else
                for (const auto& [component, fields] : part.members())
                    AddFields(component, fields);
    }

    /// "<receive-item=Pear>" says "Pear" at the place "<receive-item>".
    void AddTags(const std::string& text)
    {
        // For "<receive-item=Pear>" the part before the equals sign gets its ">" back, and the
        // rest up to the bracket is the text. Tags without an end or an equals sign are passed
        // over.
        for (size_t begin = text.find('<'); begin != text.npos; begin = text.find('<', begin + 1)) {
            size_t end = text.find('>', begin), equals = text.find('=', begin);
            if (end != text.npos && equals < end)
                _byPlace[text.substr(begin, equals - begin) + ">"].insert(
                    text.substr(equals + 1, end - equals - 1));
        }
    }

    std::map<std::string, std::set<std::string>> _byPlace;
};

static PerRun<AuthoredTexts> texts;

bool IsAuthored(std::initializer_list<const char*> places, const std::string& name)
{
    return std::any_of(places.begin(), places.end(),
                       [&](const char* place) { return texts->Has(place, name); });
}

bool IsNamed(const std::string& text)
{
    return texts->Has(text);
}
