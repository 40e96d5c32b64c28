/*
 * Turns authored JSON into the fields of described classes and back, copies records, and words
 * what a field accepts. ReadRecord looks up each JSON member in the Type and calls that field's
 * `read`, which can lead to the readers here and, for nested records, to ReadRecord again.
 * Failures are told to the FieldReader instead of being thrown, so one pass can report several,
 * and most readers then leave the old value in place. The reader also resolves names of objects
 * and assets, and its checking flag turns on the stricter tests.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "engine/object/Name.h"
#include "engine/object/Scene.h"
#include "engine/object/Suggestion.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <cmath>
#include <limits>
#include <set>

Object* FieldReader::FindAsset(const std::string& address)
{
    std::string problem;
    Object* asset = Assets::Find(address, &problem);
    if (!asset)
        Problem(problem);
    return asset;
}

Object* FieldReader::MakeInPlace(const Json&)
{
    Problem("needs the name of an object");
    return nullptr;
}

// One flag for every reader, not one for each. It is returned by reference so that callers can set
// it.
bool& FieldReader::isChecking()
{
    static PerRun<bool> is;
    return *is;
}

// Explicit instantiations: the code of MakeField for these types is generated here, where other
// files can link to it.
template Field MakeField<bool>(const char*, ptrdiff_t);
template Field MakeField<int>(const char*, ptrdiff_t);
template Field MakeField<float>(const char*, ptrdiff_t);
template Field MakeField<std::string>(const char*, ptrdiff_t);
template Field MakeField<Vector2>(const char*, ptrdiff_t);
template Field MakeField<Vector3>(const char*, ptrdiff_t);
template Field MakeField<Color>(const char*, ptrdiff_t);
template Field MakeField<LayerMask>(const char*, ptrdiff_t);
template Field MakeField<Ref<SceneObject>>(const char*, ptrdiff_t);

namespace Value {

// ---- Forms ----

Form FormOfName(const char* what)
{
    bool isVowel = std::string_view("aeiou").find(*what) != std::string_view::npos;
    return {std::string(isVowel ? "name of an " : "name of a ") + what};
}

// A record with an `alone` field may be written as just that field's value. If it is the only
// field, its form says everything; otherwise the text ends in ", or" and the type goes along for
// the full form.
Form FormOfRecord(const Type& type)
{
    if (type.alone < 0)
        return {Type::PlainName(*type.info), &type};
    Form alone = type.fields[size_t(type.alone)].form();
    if (type.fields.size() == 1)
        return alone;
    return {alone.text + ", or", &type};
}

Form FormOfReference(const Type& type)
{
    if (type.Is(Type::Of<SceneObject>()) || type.Is(Type::Of<Transform>()))
        return {"object"};
    bool isContract = type.name.size() > 1 && type.name[0] == 'I' && std::isupper(type.name[1]);
    return {type.name.substr(isContract)};
}

// The item's type is kept, so the form still tells which record the list is made of.
Form FormOfList(Form item)
{
    item.text = "list of " + item.text;
    return item;
}

Form FormOfEnum(std::span<const std::pair<int, const char*>> names)
{
    std::string text;
    for (const auto& [value, name] : names)
        text += (text.empty() ? "" : ", ") + std::string(name);
    return {text};
}

// ---- Values ----

void Kind<bool>::Read(const Json& json, bool& value, FieldReader& reader)
{
    if (json.kind() != Json::Kind::Boolean)
        return reader.Problem("needs true or false");
    value = json.AsBool();
}

void Kind<std::string>::Read(const Json& json, std::string& value, FieldReader& reader)
{
    if (!json.isText())
        return reader.Problem("needs a text");
    value = json.AsText();
}

// Whether the name exists is looked up only while checking. An empty name passes, as it names
// nothing.
void ReadName(const Json& json, std::string& name, const char* what, bool (*isThere)(const std::string&),
              FieldReader& reader)
{
    Kind<std::string>::Read(json, name, reader);
    if (reader.isChecking() && !name.empty() && !isThere(name))
        reader.Problem("there is no " + std::string(what) + " \"" + name + "\"");
}

void ReadNumber(const Json& json, double& value, double least, double most, bool isWhole, FieldReader& reader)
{
    // A double has 53 bits of precision, so 2^53 + 1 can't be told from 2^53.
    static constexpr double mostExact = 1LL << 53; // whole numbers beyond it lose their last digits
    double read = json.AsDouble();
    // The kind is tested before anything is stored, and a whole number must equal its own floor:
    // 3.0 passes, 2.5 doesn't.
    if (!json.isNumber() || (isWhole && read != std::floor(read)))
        return reader.Problem(isWhole ? "needs a whole number" : "needs a number");
    if (read < least || read > most || (isWhole && std::abs(read) > mostExact))
        return reader.Problem("needs a number that is not so " + std::string(read < 0 ? "low" : "high"));
    value = read;
}

// `values` needs room for `most` numbers. All items are tested before the first is stored, so a
// faulty list changes nothing. A shorter list that is long enough fills only the front: with
// `least` 2 and `most` 4, [0, 1] leaves the last two as they were.
void ReadNumbers(const Json& json, float* values, int least, int most, FieldReader& reader)
{
    bool fits = json.isArray() && int(json.size()) >= least && int(json.size()) <= most;
    // Compared as doubles, because a number beyond the range of float could not be converted
    // below.
    for (const Json& item : json.items())
        fits = fits && item.isNumber() && std::abs(item.AsDouble()) <= std::numeric_limits<float>::max();
    if (!fits)
        return reader.Problem("needs a list of " + std::to_string(most) + " numbers");
    for (size_t i = 0; i < json.size(); ++i)
        values[i] = json.At(i).AsFloat();
}

Json WriteNumbers(const float* values, int count)
{
    Json json = Json::Array();
    for (int i = 0; i < count; ++i)
        json.Add(values[i]);
    return json;
}

// Authored as angles in degrees. They start out from the present rotation, so that when the vector
// can't be read, the same rotation is put back.
void Kind<Quaternion>::Read(const Json& json, Quaternion& value, FieldReader& reader)
{
    Vector3 degrees = Math::ToEuler(value);
    Kind<Vector3>::Read(json, degrees, reader);
    value = Math::Euler(degrees);
}

Json Kind<Quaternion>::Write(Quaternion value)
{
    return Kind<Vector3>::Write(Math::ToEuler(value));
}

void Kind<Curve>::Read(const Json& json, Curve& value, FieldReader& reader)
{
    std::vector<Curve::Key> keys;
    for (const Json& item : json.items()) {
        // Zeros stand in for the third and fourth numbers when a key gives only time and value.
        // ReadNumbers writes through the address of x, relying on the four floats lying side by
        // side.
        Vector4 numbers{0};
        ReadNumbers(item, &numbers.x, 2, 4, reader);
        keys.push_back({numbers.x, numbers.y, numbers.z, numbers.w});
        // Times must grow strictly: keys at 0, 1 and 1 are refused at the third, and the old curve
        // stays.
        if (keys.size() > 1 && keys.back().time <= keys[keys.size() - 2].time)
            return reader.Problem("needs keys of growing time");
    }
    if (keys.empty())
        return reader.Problem("needs a list of keys");
    value = Curve(std::move(keys));
}

Json Kind<Curve>::Write(const Curve& value)
{
    Json json = Json::Array();
    for (const Curve::Key& key : value.keys())
        json.Add(Json::Array({key.time, key.value, key.in, key.out}));
    return json;
}

// The text "all" sets all 32 bits, also those of numbers that have no name. A list starts from
// none and sets one bit for each name: numbers 0 and 3 give 1 + 8 = 9.
void ReadMask(const Json& json, uint32_t& bits, int (*named)(std::string_view), FieldReader& reader)
{
    if (json.AsText() == "all") {
        bits = ~0u;
        return;
    }
    if (!json.isArray())
        return reader.Problem("needs a list of names, or \"all\"");
    bits = 0;
    for (const Json& name : json.items())
        bits |= 1u << named(name.AsText());
}

Json WriteMask(uint32_t bits, const std::string& (*name)(int))
{
    if (bits == ~0u)
        return "all";
    Json json = Json::Array();
    // Bits whose number has no name are left out of the list; only the full mask, written as "all"
    // above, keeps them.
    for (int i = 0; i < 32; ++i)
        if (bits >> i & 1 && !name(i).empty())
            json.Add(name(i));
    return json;
}

void Kind<LayerMask>::Read(const Json& json, LayerMask& value, FieldReader& reader)
{
    CheckNames<LayerName>(json, reader);
    ReadMask(json, value.bits, Layers::Named, reader);
}

Json Kind<LayerMask>::Write(LayerMask value)
{
    return WriteMask(value.bits, Layers::Name);
}

// Accepts a number, a name, or a list that is combined into flags. Names have to match exactly,
// including case; near misses only serve the suggestion in the message.
void ReadEnum(const Json& json, int& value, std::span<const std::pair<int, const char*>> names,
              FieldReader& reader)
{
    if (json.isNumber()) {
        // Compared as doubles, so that 1.5 is refused and not cut down to 1.
        auto isMeant = [&](const auto& each) { return double(each.first) == json.AsDouble(); };
        if (std::none_of(names.begin(), names.end(), isMeant))
            return reader.Problem(json.ToText(0) + " stands for nothing; write its name");
        value = json.AsInt();
        return;
    }
    if (json.isArray()) {
        // Each item is read by this same function and its bits are joined: items worth 1 and 4
        // give 5, an empty list gives 0. A faulty item is reported and adds nothing.
        int flags = 0;
        for (const Json& item : json.items()) {
            int flag = 0;
            ReadEnum(item, flag, names, reader);
            flags |= flag;
        }
        value = flags;
        return;
    }
    std::string known;
    Suggestion suggestion(json.AsText());
    for (const auto& [each, name] : names) {
        if (json.AsText() == name) {
            value = each;
            return;
        }
        known += std::string(known.empty() ? "" : ", ") + name;
        suggestion.Consider(name);
    }
    std::string meant = suggestion.text();
    // With a likely name at hand the message offers just that one; otherwise it lists all that are
    // known.
    reader.Problem("\"" + json.AsText() + "\" " +
                   (meant.empty() ? "is none of " + known : "is not known" + meant));
}

// If several names share a value, the first in the table is written. A value without a name is
// written as its number.
Json WriteEnum(int value, std::span<const std::pair<int, const char*>> names)
{
    for (const auto& [each, name] : names)
        if (each == value)
            return name;
    return value;
}

static std::string Names(const std::vector<std::string>& names)
{
    std::string text;
    for (const std::string& name : names)
        text += (text.empty() ? "" : " and ") + name;
    return text;
}

// Reports fields that were authored although other fields make them irrelevant. The conditions
// look at values in the record itself, so this has to run after all members have been read. Fields
// that were not written are not looked at.
void CheckShown(const Type& type, void* self, const Json& authored, FieldReader& reader)
{
    if (!reader.isChecking())
        return;
    for (const auto& [name, value] : authored.members()) {
        const Field* field = type.FindField(name);
        if (!field)
            continue;
        FieldReader::Part part(reader, name);
        if (!ShowIfAttribute::Validate(type, self, field->showIf.Variables))
            reader.Problem("only counts with " + Names(field->showIf.Variables));
        if (!field->hideIf.Variables.empty() &&
            !HideIfAttribute::Validate(type, self, field->hideIf.Variables))
            reader.Problem("doesn't count with " + Names(field->hideIf.Variables));
    }
}

// Fields that the JSON doesn't mention keep what the record already holds, so the caller's
// defaults survive.
void ReadRecord(const Type& type, const Json& json, void* record, FieldReader& reader)
{
    if (!json.isObject()) {
        // A bare value goes to the `alone` field of the nearest class that has one, starting with
        // the type itself. The index counts within that class's own fields, not those of its
        // bases. This way out skips the checks below.
        for (const Type* each = &type; each; each = each->base)
            if (each->alone >= 0)
                return each->fields[size_t(each->alone)].read(record, json, reader);
        return reader.Problem("needs an object of fields");
    }
    // The reader may bring problems from elsewhere; only those added from here on make this record
    // faulty.
    int before = reader.problems;
    for (const auto& [name, value] : json.members()) {
        FieldReader::Part part(reader, name);
        // Real fields come first, so a class may have its own "note" field. Otherwise "note" is
        // ignored as a remark, and "type" is let through for classes with a base, because ReadKind
        // has used it already.
        if (const Field* field = type.FindField(name))
            field->read(record, value, reader);
        else if (name != "note" && !(name == "type" && type.base))
            reader.Problem("is not known" + SuggestField(type, name));
    }
    CheckShown(type, record, json, reader);
    // A misspelt name of a needed field would otherwise be told twice, once as unknown and once as
    // missing. It is settled before the loop, so that several missing fields are all told.
    bool isFaulty = reader.problems > before; // then what is missing has been told, or can wait
    for (const Type* each = &type; each; each = each->base)
        for (const Field& field : each->fields)
            if (field.presence && field.presence(record) != Presence::Set) {
                // Counted even when the message is held back, so `lacks` can grow without a new
                // problem.
                ++reader.lacks;
                FieldReader::Part part(reader, field.name);
                if (!isFaulty)
                    reader.Problem("is needed");
            }
}

// The bases are written first, from the topmost down, then the class's own fields.
Json WriteRecord(const Type& type, const void* record)
{
    Json json = type.base ? WriteRecord(*type.base, record) : Json::Object();
    for (const Field& field : type.fields)
        json.Set(field.name, field.write(const_cast<void*>(record)));
    return json;
}

// Both records must exist already and be at least of this type, as the fields are addressed inside
// them.
void CopyRecord(const Type& type, const void* from, void* to, const CopyMap& copies)
{
    if (type.base)
        CopyRecord(*type.base, from, to, copies);
    for (const Field& field : type.fields)
        field.copy(const_cast<void*>(from), to, copies);
}

/// Of all records that can be made.
static void AddNames(const Type& base, std::string& names)
{
    // Kinds that can't be made are not named, but those below them still are.
    for (const Type* kind : base.kinds) {
        if (kind->createRecord)
            names += (names.empty() ? "" : ", ") + kind->name;
        AddNames(*kind, names);
    }
}

// Null means no record and is no problem. Otherwise "type" picks a class below `base`, never
// `base` itself. The new record is returned even if some of its fields were faulty, and the caller
// has to take charge of it.
void* ReadKind(const Type& base, const Json& json, FieldReader& reader)
{
    if (json.isNull())
        return nullptr;
    const Type* kind = base.FindKind(json["type"].AsText());
    if (!kind) {
        std::string known;
        AddNames(base, known);
        reader.Problem("needs a \"type\" out of " + known);
        return nullptr;
    }
    void* record = kind->createRecord();
    ReadRecord(*kind, json, record, reader);
    return record;
}

Json WriteKind(const Type& kind, const void* record)
{
    Json json = WriteRecord(kind, record);
    // ReadKind needs this entry to find the class again.
    json.Set("type", kind.name);
    return json;
}

// `kind` must be the record's actual class: with a base in its place, the fields of the derived
// class would not be copied.
void* CopyKind(const Type& kind, const void* record, const CopyMap& copies)
{
    void* copy = kind.createRecord();
    CopyRecord(kind, record, copy, copies);
    return copy;
}

/// "Name:Component", when there is such a class of components.
static Object* FindComponent(const std::string& reference, FieldReader& reader)
{
    // The last colon splits the text only if a registered class name follows it; otherwise the
    // whole text is the object's name, colon included. "Gate:Door" looks for "Gate" and answers
    // its first component that is a Door or derived from it.
    size_t colon = reference.rfind(':');
    const Type* type = colon == std::string::npos ? nullptr : Type::Named(reference.substr(colon + 1));
    SceneObject* object = reader.FindObject(type ? reference.substr(0, colon) : reference);
    if (!object || !type)
        return object;
    for (Component* component : object->components())
        if (component->type().Is(*type))
            return component;
    reader.Problem("\"" + reference.substr(0, colon) + "\" has no " + type->name);
    return nullptr;
}

// JSON objects are made in place unless an asset is wanted. The mark sends a name to the assets
// even where scene objects are expected: "asset:items/Pear" looks up "items/Pear". An empty name
// refers to nothing and is no problem.
Object* ReadReference(const Json& json, FieldReader& reader, bool isAsset)
{
    static const std::string mark = "asset:";
    if (json.isObject() && !isAsset)
        return reader.MakeInPlace(json);
    if (!json.isText() && !json.isNull()) {
        reader.Problem("needs the name of an object");
        return nullptr;
    }
    std::string name = json.AsText();
    if (name.empty())
        return nullptr;
    if (name.starts_with(mark))
        return reader.FindAsset(name.substr(mark.size()));
    return isAsset ? reader.FindAsset(name) : FindComponent(name, reader);
}

// Tells when a reference names a whole object but several classes of its components would suit the
// field, so that the pick would depend on their order.
void CheckChoice(const Json& json, Object* object, bool (*fits)(Object*), FieldReader& reader)
{
    auto* sceneObject = dynamic_cast<SceneObject*>(object);
    if (!sceneObject || fits(sceneObject))
        return; // it is meant itself
    // A set counts each class once: two Doors are no choice, since adding the class name couldn't
    // tell them apart. It is also sorted, so with Door and Lock on "Gate" the message proposes
    // "Gate:Door".
    std::set<std::string> names;
    for (Component* each : sceneObject->components())
        if (fits(each))
            names.insert(each->type().name);
    if (names.size() < 2)
        return;
    std::string known;
    for (const std::string& name : names)
        known += (known.empty() ? "" : ", ") + name;
    reader.Problem("refers to \"" + json.AsText() + "\", where several fit: " + known +
                   "; name one, as in \"" + json.AsText() + ":" + *names.begin() + "\"");
}

// Assets are written by address, without the "asset:" mark, and other objects by the path of their
// scene object. If there is none, null is written.
Json WriteReference(Object* object)
{
    if (auto* asset = dynamic_cast<Asset*>(object))
        return asset->address();
    SceneObject* sceneObject = SceneObjectOf(object);
    return sceneObject ? Json(sceneObject->path()) : Json::Null();
}

// One reader shared by all callers, so its counts run on from use to use; it logs each problem as
// an error.
FieldReader& LoggingReader()
{
    struct Reader : FieldReader {
        void Report(const std::string& what) override
        {
            Log::Error((field.empty() ? "a value" : field) + " " + what);
        }
        SceneObject* FindObject(const std::string& reference) override
        {
            return Scenes::FindObject(reference);
        }
        // Unlike the base's version, this reports no problem for a missing asset and just answers
        // none.
        Object* FindAsset(const std::string& address) override { return Assets::Find(address); }
    };
    static Reader reader;
    return reader;
}

} // namespace Value
