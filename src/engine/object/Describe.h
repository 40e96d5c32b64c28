#pragma once

#include "engine/json/Json.h"
#include "engine/math/Curve.h"
#include "engine/object/EnumNames.h"
#include "engine/object/FieldAttributes.h"
#include "engine/object/Form.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <array>
#include <cassert>
#include <cstring>
#include <functional>
#include <limits>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

class Asset;

// How a class tells what designers can set in it. In the class's .cpp:
//
//     COMPONENT(Chime)
//         .base<SoundSource>()
//         .field("restTime", &Chime::_restTime)
//         .needs("sound", &Chime::_sound)
//         .field("isEchoing", &Chime::_isEchoing)
//         .field("echoTime", &Chime::_echoTime).showIf("isEchoing")
//         .property("volume", &Chime::volume, &Chime::SetVolume)
//         .saved("wasRung", &Chime::_wasRung)
//         .call("Ring", &Chime::Ring);
//
// What is `saved` the object remembers under that key, see core/save/ISaveable.h.
// A component whose `needs` are empty is reported and never comes to life, so its code uses them without asking. The
// same holds for one that has such a record; what was to be one of several kinds is left out alone.
// `check` reports an `echoTime` without `isEchoing`.
// Private fields need `friend struct Description<Chime>;` in the class. ASSET does the same for data assets and
// RECORD for plain structures inside either. For enumerations, ENUM_NAMES stands in the header that has them.
//
// What several classes have in common is a generic lambda, a static member where it names private fields:
//
//     static constexpr auto describe = [](auto& type) { type.field("restTime", &Resting::_restTime); };
//
//     COMPONENT(Chime).with(Resting::describe);
//
// Where designers choose one of several kinds, as {"type": "GiveItem", "item": "items/Pear"}, the field is a
// std::unique_ptr to the records' common base, or a list of them:
//
//     RECORD(GiveItemEffect).base<Effect>().called("GiveItem").field("item", &GiveItemEffect::_item);

/// Reads authored values and reports what is wrong with them.
class FieldReader {
public:
    virtual ~FieldReader() = default;

    /// What is being read, for reports: "Bell.notes[1].place".
    std::string field;

    /// Names a part of the field for as long as that is read.
    class Part {
    public:
        Part(FieldReader& reader, std::string_view name) : _field(reader.field), _outer(_field.size())
        {
            _field.append(_field.empty() ? "" : ".").append(name);
        }
        Part(FieldReader& reader, size_t index) : _field(reader.field), _outer(_field.size())
        {
            _field.append("[").append(std::to_string(index)).append("]");
        }
        ~Part() { _field.resize(_outer); }
        Part(const Part&) = delete;

    private:
        std::string& _field;
        size_t _outer;
    };

    /// Whether content is being checked, not played: then it is also compared with what isn't loaded otherwise.
    static bool& isChecking();

    /// Says what is wrong with the field being read; it keeps its default.
    void Problem(const std::string& what)
    {
        ++problems;
        Report(what);
    }
    int problems = 0;
    int lacks = 0; // records read so far that miss something they need

    /// The scene object that a reference names; none, and a report, when there is none.
    virtual SceneObject* FindObject(const std::string& reference) = 0;
    /// The asset at an address; none, and a report, when there is none.
    virtual Object* FindAsset(const std::string& address);
    /// What a reference means when it isn't named but written in its place; see ObjectBuilder.h.
    virtual Object* MakeInPlace(const Json& authored);

private:
    virtual void Report(const std::string& what) = 0;
};

/// Which copy belongs to which original while objects are copied.
class CopyMap {
public:
    void Add(const Object& original, Object& copy) { _copies[&original] = &copy; }
    Object* Of(Object* original) const
    {
        auto found = _copies.find(original);
        return found == _copies.end() ? original : found->second;
    }

private:
    std::unordered_map<const Object*, Object*> _copies;
};

/// Whether something that a component can't live without is there.
enum class Presence { Set, Empty, Lost }; // lost: it was set, and has been destroyed

/// One thing that designers can set. `self` is the record, or the component or asset as an `Object`.
struct Field {
    std::string name;
    std::function<void(void* self, const Json& value, FieldReader& reader)> read;
    std::function<Json(void* self)> write;
    std::function<void(void* from, void* to, const CopyMap& copies)> copy;
    Value::Form (*form)();

    /// For what is made of one to four floats: sets them without reading text, each frame if need be.
    std::function<void(void* self, const float* numbers)> setNumbers = {};
    int numbers = 0; // how many

    /// For what the component needs.
    std::function<Presence(void* self)> presence = {};

    // Whether it counts, which other fields tell.
    ShowIfAttribute showIf = {};
    HideIfAttribute hideIf = {};
};

/// One value that a component remembers in a save.
struct SavedField {
    enum class Kind : uint8_t { Bool, Int, Float, Text, Vector };

    std::string key;
    Kind kind;
    ptrdiff_t offset;                 // behind the component as an `Object`
    bool (*isIn)(const Object& self); // whether an object's class is the described one, or derived from it

    template <class V>
    V& In(Object& self) const
    {
        return *reinterpret_cast<V*>(reinterpret_cast<std::byte*>(&self) + offset);
    }

    /// For any other type there is none, and it doesn't compile.
    static constexpr Kind KindOf(const bool*) { return Kind::Bool; }
    static constexpr Kind KindOf(const int*) { return Kind::Int; }
    static constexpr Kind KindOf(const float*) { return Kind::Float; }
    static constexpr Kind KindOf(const std::string*) { return Kind::Text; }
    static constexpr Kind KindOf(const Vector3*) { return Kind::Vector; }
};

/// One thing that a designer's event can do.
struct Call {
    std::string name;
    std::function<void(void* self, const Json& argument)> call;
    std::function<void(const Json& argument, FieldReader& reader)>
        check; // whether it could be called with that
};

// ---- How each kind of value is read, written and copied ----

/// The scene object that an object is or belongs to.
inline SceneObject* SceneObjectOf(Object* object)
{
    auto* component = dynamic_cast<Component*>(object);
    return component ? &component->object() : dynamic_cast<SceneObject*>(object);
}

namespace Value {

Form FormOfRecord(const Type& type);
Form FormOfReference(const Type& type);
Form FormOfList(Form item);
Form FormOfEnum(std::span<const std::pair<int, const char*>> names);

/// Reports what is written into fields that don't count. `self` is given as to its fields.
void CheckShown(const Type& type, void* self, const Json& authored, FieldReader& reader);

void ReadRecord(const Type& type, const Json& json, void* record, FieldReader& reader);
Json WriteRecord(const Type& type, const void* record);
void CopyRecord(const Type& type, const void* from, void* to, const CopyMap& copies);

/// A record, described with RECORD.
template <class T>
struct Kind {
    static void Read(const Json& json, T& value, FieldReader& reader)
    {
        ReadRecord(Type::Of<T>(), json, &value, reader);
    }
    static Json Write(const T& value) { return WriteRecord(Type::Of<T>(), &value); }
    static void Copy(const T& from, T& to, const CopyMap& copies)
    {
        CopyRecord(Type::Of<T>(), &from, &to, copies);
    }
    static Form Tell() { return FormOfRecord(Type::Of<T>()); }
};

template <class T>
struct Plain {
    static void Copy(const T& from, T& to, const CopyMap&) { to = from; }
};

template <>
struct Kind<bool> : Plain<bool> {
    static constexpr const char* form = "true or false";
    static void Read(const Json& json, bool& value, FieldReader& reader);
    static Json Write(bool value) { return value; }
};

template <>
struct Kind<std::string> : Plain<std::string> {
    static constexpr const char* form = "text";
    static void Read(const Json& json, std::string& value, FieldReader& reader);
    static Json Write(const std::string& value) { return value; }
};

void ReadNumber(const Json& json, double& value, double least, double most, bool isWhole,
                FieldReader& reader);

template <class T>
requires std::is_arithmetic_v<T>
struct Kind<T> : Plain<T> {
    static constexpr const char* form = std::is_integral_v<T> ? "whole number" : "number";
    static void Read(const Json& json, T& value, FieldReader& reader)
    {
        using Limits = std::numeric_limits<T>;
        double number = double(value);
        ReadNumber(json, number, double(Limits::lowest()), double(Limits::max()), Limits::is_integer, reader);
        value = T(number);
    }
    static Json Write(T value)
    {
        if constexpr (std::is_integral_v<T>)
            return int64_t(value);
        else
            return value;
    }
};

/// Numbers in an array: vectors, colours ([r, g, b] or [r, g, b, a]) and rotations ([x, y, z] in degrees).
void ReadNumbers(const Json& json, float* values, int least, int most, FieldReader& reader);
Json WriteNumbers(const float* values, int count);

template <class T, int least, int most>
struct Numbers : Plain<T> {
    static void Read(const Json& json, T& value, FieldReader& reader)
    {
        ReadNumbers(json, reinterpret_cast<float*>(&value), least, most, reader);
    }
    static Json Write(const T& value) { return WriteNumbers(reinterpret_cast<const float*>(&value), most); }
};

template <>
struct Kind<Vector2> : Numbers<Vector2, 2, 2> {
    static constexpr const char* form = "[x, y]";
};
template <>
struct Kind<Vector3> : Numbers<Vector3, 3, 3> {
    static constexpr const char* form = "[x, y, z]";
};
template <>
struct Kind<Vector4> : Numbers<Vector4, 4, 4> {
    static constexpr const char* form = "[x, y, z, w]";
};
template <>
struct Kind<Color> : Numbers<Color, 3, 4> {
    static constexpr const char* form = "[red, green, blue] or with an alpha";
};
template <>
struct Kind<Rect> : Numbers<Rect, 4, 4> {
    static constexpr const char* form = "[x, y, width, height]";
};

template <>
struct Kind<Quaternion> : Plain<Quaternion> {
    static constexpr const char* form = "[x, y, z] in degrees";
    static void Read(const Json& json, Quaternion& value, FieldReader& reader);
    static Json Write(Quaternion value);
};

/// Keys of [time, value] or [time, value, slope before, slope behind].
template <>
struct Kind<Curve> : Plain<Curve> {
    static constexpr const char* form = "list of [time, value]";
    static void Read(const Json& json, Curve& value, FieldReader& reader);
    static Json Write(const Curve& value);
};

/// A list of names, or "all": each name's number is the place of its bit.
void ReadMask(const Json& json, uint32_t& bits, int (*named)(std::string_view), FieldReader& reader);
Json WriteMask(uint32_t bits, const std::string& (*name)(int));

template <>
struct Kind<LayerMask> : Plain<LayerMask> {
    static constexpr const char* form = "list of layers, or \"all\"";
    static void Read(const Json& json, LayerMask& value, FieldReader& reader);
    static Json Write(LayerMask value);
};

template <>
struct Kind<Json> : Plain<Json> {
    static constexpr const char* form = "anything";
    static void Read(const Json& json, Json& value, FieldReader&) { value = json; }
    static Json Write(const Json& value) { return value; }
};

/// The value that a name, a number or a list of names for flags stands for.
void ReadEnum(const Json& json, int& value, std::span<const std::pair<int, const char*>> names,
              FieldReader& reader);
Json WriteEnum(int value, std::span<const std::pair<int, const char*>> names);

template <class T>
requires std::is_enum_v<T>
struct Kind<T> : Plain<T> {
    static void Read(const Json& json, T& value, FieldReader& reader)
    {
        int number = int(value);
        ReadEnum(json, number, names, reader);
        value = T(number);
    }
    static Json Write(T value) { return WriteEnum(int(value), names); }
    static Form Tell() { return FormOfEnum(names); }

private:
    static constexpr auto names = [] {
        std::array<std::pair<int, const char*>, std::size(EnumNames<T>::all)> names;
        for (size_t i = 0; i < names.size(); ++i)
            names[i] = {int(EnumNames<T>::all[i].first), EnumNames<T>::all[i].second};
        return names;
    }();
};

/// "id", "id/Child/Path" or "" for scene objects and what is on them, "id:Bell" for one certain component there;
/// "asset:address" for what is in a file.
/// References to assets need no "asset:". An object in place of a name is made there and then.
Object* ReadReference(const Json& json, FieldReader& reader, bool isAsset);
Json WriteReference(Object* object);
/// Reports a reference to an object on which components of several classes fit.
void CheckChoice(const Json& json, Object* object, bool (*fits)(Object*), FieldReader& reader);

template <class T>
struct Kind<Ref<T>> {
    static void Read(const Json& json, Ref<T>& value, FieldReader& reader)
    {
        Object* object = ReadReference(json, reader, std::is_base_of_v<Asset, T>);
        value = object ? ObjectAs<T>(object) : nullptr;
        if constexpr (!std::is_same_v<T, SceneObject>)
            if (value && reader.isChecking())
                CheckChoice(
                    json, object, [](Object* each) { return bool(dynamic_cast<T*>(each)); }, reader);
        if (object && !value)
            reader.Problem("\"" + json.AsText() + "\" has no " + Type::Of<T>().name);
    }
    static Json Write(const Ref<T>& value) { return WriteReference(value ? ObjectOf(value.get()) : nullptr); }
    static void Copy(const Ref<T>& from, Ref<T>& to, const CopyMap& copies)
    {
        Object* object = from ? ObjectOf(from.get()) : nullptr;
        Object* copy = copies.Of(object);
        to = copy == object ? from.get() : dynamic_cast<T*>(copy);
    }
    static Form Tell() { return FormOfReference(Type::Of<T>()); }
};

/// For properties that answer a plain pointer.
template <class T>
struct Kind<T*> {
    static void Read(const Json& json, T*& value, FieldReader& reader)
    {
        Ref<T> found(value);
        Kind<Ref<T>>::Read(json, found, reader);
        value = found;
    }
    static Json Write(T* value) { return Kind<Ref<T>>::Write(value); }
    static void Copy(T* const& from, T*& to, const CopyMap& copies)
    {
        Ref<T> copy;
        Kind<Ref<T>>::Copy(from, copy, copies);
        to = copy;
    }
    static Form Tell() { return Kind<Ref<T>>::Tell(); }
};

template <class T>
struct Kind<std::vector<T>> {
    static void Read(const Json& json, std::vector<T>& value, FieldReader& reader)
    {
        if (!json.isArray())
            return reader.Problem("needs a list");
        value.clear();
        for (const Json& item : json.items()) {
            FieldReader::Part part(reader, value.size());
            T read{};
            Kind<T>::Read(item, read, reader);
            value.push_back(std::move(read));
        }
    }
    static Json Write(const std::vector<T>& value)
    {
        Json json = Json::Array();
        for (const T& item : value)
            json.Add(Kind<T>::Write(item));
        return json;
    }
    static void Copy(const std::vector<T>& from, std::vector<T>& to, const CopyMap& copies)
    {
        to.clear();
        for (const T& item : from) {
            T copy{};
            Kind<T>::Copy(item, copy, copies);
            to.push_back(std::move(copy));
        }
    }
    static Form Tell() { return FormOfList(FormOf<T>()); }
};

/// A new record of the kind that "type" names; none, and a report, when there is none. `null` is none.
void* ReadKind(const Type& base, const Json& json, FieldReader& reader);
Json WriteKind(const Type& kind, const void* record);
void* CopyKind(const Type& kind, const void* record, const CopyMap& copies);

/// One of several kinds of records derived from `T`.
template <class T>
struct Kind<std::unique_ptr<T>> {
    static_assert(std::has_virtual_destructor_v<T>);

    static void Read(const Json& json, std::unique_ptr<T>& value, FieldReader& reader)
    {
        int before = reader.lacks;
        value.reset(static_cast<T*>(ReadKind(Type::Of<T>(), json, reader)));
        if (reader.lacks > before)
            value.reset();
        reader.lacks = before;
    }
    static Json Write(const std::unique_ptr<T>& value)
    {
        return value ? WriteKind(*Type::Of<T>().FindKind(typeid(*value)), value.get()) : Json::Null();
    }
    static void Copy(const std::unique_ptr<T>& from, std::unique_ptr<T>& to, const CopyMap& copies)
    {
        to.reset(from ? static_cast<T*>(CopyKind(*Type::Of<T>().FindKind(typeid(*from)), from.get(), copies))
                      : nullptr);
    }
    static Form Tell() { return FormOfReference(Type::Of<T>()); }
};

/// For reading outside authored files: problems go to the log only.
FieldReader& LoggingReader();

} // namespace Value

template <class T>
Presence PresenceOf(const Ref<T>& value)
{
    return value ? Presence::Set : value.lost() ? Presence::Lost : Presence::Empty;
}

template <class T>
Presence PresenceOf(const std::unique_ptr<T>& value)
{
    return value ? Presence::Set : Presence::Empty;
}

inline Presence PresenceOf(const std::string& value)
{
    return value.empty() ? Presence::Empty : Presence::Set;
}

/// A list needs at least one item, and no empty one.
template <class T>
Presence PresenceOf(const std::vector<T>& value)
{
    Presence least = value.empty() ? Presence::Empty : Presence::Set;
    for (const T& item : value)
        if (Presence presence = PresenceOf(item); presence != Presence::Set)
            least = presence;
    return least;
}

// ---- The description ----

template <class V>
inline constexpr int floatsIn = 0;
template <>
inline constexpr int floatsIn<float> = 1;
template <>
inline constexpr int floatsIn<Vector2> = 2;
template <>
inline constexpr int floatsIn<Vector3> = 3;
template <>
inline constexpr int floatsIn<Vector4> = 4;
template <>
inline constexpr int floatsIn<Color> = 4;

/// A field that stands so many bytes behind what it belongs to. Knowing no class, it is compiled once for each
/// kind of value; the usual kinds are in Value.cpp.
template <class V>
Field MakeField(const char* name, ptrdiff_t offset)
{
    using Kind = Value::Kind<V>;
    auto in = [offset](void* self) -> V& {
        return *reinterpret_cast<V*>(static_cast<std::byte*>(self) + offset);
    };
    Field field{
        name, [in](void* self, const Json& json, FieldReader& reader) { Kind::Read(json, in(self), reader); },
        [in](void* self) -> Json { return Kind::Write(in(self)); },
        [in](void* from, void* to, const CopyMap& copies) { Kind::Copy(in(from), in(to), copies); },
        &Value::FormOf<V>};
    if constexpr (floatsIn < V >> 0) {
        field.numbers = floatsIn<V>;
        field.setNumbers = [in](void* self, const float* numbers) {
            std::memcpy(static_cast<void*>(&in(self)), numbers, sizeof(V));
        };
    }
    return field;
}
extern template Field MakeField<bool>(const char*, ptrdiff_t);
extern template Field MakeField<int>(const char*, ptrdiff_t);
extern template Field MakeField<float>(const char*, ptrdiff_t);
extern template Field MakeField<std::string>(const char*, ptrdiff_t);
extern template Field MakeField<Vector2>(const char*, ptrdiff_t);
extern template Field MakeField<Vector3>(const char*, ptrdiff_t);
extern template Field MakeField<Color>(const char*, ptrdiff_t);
extern template Field MakeField<LayerMask>(const char*, ptrdiff_t);
extern template Field MakeField<Ref<SceneObject>>(const char*, ptrdiff_t);

template <class T>
class TypeBuilder {
    /// The described thing behind the pointer that fields and calls are given.
    static T& In(void* self)
    {
        if constexpr (std::is_base_of_v<Object, T>)
            return static_cast<T&>(*static_cast<Object*>(self));
        else
            return *static_cast<T*>(self);
    }

    /// From the pointer that fields are given to one of them.
    template <class Owner, class V>
    static ptrdiff_t OffsetOf(V Owner::*member)
    {
        void* anywhere = reinterpret_cast<void*>(4096); // only addresses are reckoned with
        return reinterpret_cast<std::byte*>(&(In(anywhere).*member)) - static_cast<std::byte*>(anywhere);
    }

public:
    explicit TypeBuilder(const char* name)
    {
        Type::Register(type(), name);
        if constexpr (!std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>)
            type().createRecord = []() -> void* { return new T; };
    }

    template <class Base>
    TypeBuilder& base()
    {
        type().base = &Type::Of<Base>();
        if constexpr (!std::is_base_of_v<Object, T>) {
            auto* anywhere = reinterpret_cast<T*>(4096);
            assert(reinterpret_cast<Base*>(anywhere) == anywhere); // both are known by one plain pointer
            Type::Of<Base>().kinds.push_back(&type());
        }
        return *this;
    }

    /// Designers know it by another name than the class's.
    TypeBuilder& called(const char* name)
    {
        type().name = name;
        return *this;
    }

    /// Components of a lower order are updated first; 0 unless said.
    TypeBuilder& order(int order)
    {
        type().order = order;
        return *this;
    }

    /// What several classes have in common: `describe` adds it to any of them.
    template <class F>
    TypeBuilder& with(F describe)
    {
        describe(*this);
        return *this;
    }

    template <class Owner, class V>
    TypeBuilder& field(const char* name, V Owner::*member)
    {
        type().Add(MakeField<V>(name, OffsetOf(member)));
        return *this;
    }

    /// One place of an array, by a name of its own.
    template <class Owner, class V, size_t size>
    TypeBuilder& field(const char* name, std::array<V, size> Owner::*member, size_t place)
    {
        type().Add(MakeField<V>(name, OffsetOf(member) + ptrdiff_t(place * sizeof(V))));
        return *this;
    }

    /// A field that the component, or record, can't do without.
    template <class Owner, class V>
    TypeBuilder& needs(const char* name, V Owner::*member)
    {
        static_assert(std::is_base_of_v<Component, T> || !std::is_base_of_v<Object, T>);
        field(name, member);
        type().fields.back().presence = [member](void* self) { return PresenceOf(In(self).*member); };
        return *this;
    }

    /// The field before it can stand for the whole record: "Door" in place of {"target": "Door"}.
    TypeBuilder& alone()
    {
        type().alone = int(type().fields.size()) - 1;
        return *this;
    }

    /// The field before it counts only while these others, which are true or false, are all true.
    TypeBuilder& showIf(auto... names)
    {
        type().fields.back().showIf.Variables = {names...};
        return *this;
    }

    /// It counts unless they are.
    TypeBuilder& hideIf(auto... names)
    {
        type().fields.back().hideIf.Variables = {names...};
        return *this;
    }

    /// What the component remembers in a save. The key is part of the file format.
    template <class Owner, class V>
    TypeBuilder& saved(const char* key, V Owner::*member)
    {
        type().Add(SavedField{key, SavedField::KindOf(static_cast<V*>(nullptr)), OffsetOf(member),
                              [](const Object& self) { return bool(dynamic_cast<const T*>(&self)); }});
        return *this;
    }

    /// Set through a method, so that the object can act on it.
    template <class Getter, class Setter>
    TypeBuilder& property(const char* name, Getter get, Setter set)
    {
        using V = std::remove_cvref_t<std::invoke_result_t<Getter, T&>>;
        using Kind = Value::Kind<V>;
        auto read = [get, set](void* self, const Json& json, FieldReader& reader) {
            V value = std::invoke(get, In(self));
            Kind::Read(json, value, reader);
            std::invoke(set, In(self), value);
        };
        auto copy = [get, set](void* from, void* to, const CopyMap& copies) {
            V value{};
            Kind::Copy(std::invoke(get, In(from)), value, copies);
            std::invoke(set, In(to), value);
        };
        auto write = [get](void* self) -> Json { return Kind::Write(std::invoke(get, In(self))); };
        Field made{name, read, write, copy, &Value::FormOf<V>};
        if constexpr (floatsIn < V >> 0) {
            made.numbers = floatsIn<V>;
            made.setNumbers = [set](void* self, const float* numbers) {
                V value;
                std::memcpy(static_cast<void*>(&value), numbers, sizeof value);
                std::invoke(set, In(self), value);
            };
        }
        type().Add(std::move(made));
        return *this;
    }

    /// What a designer's event can call; with one argument at most, read like a field.
    template <class Owner, class Result, class... Args>
    TypeBuilder& call(const char* name, Result (Owner::*method)(Args...))
    {
        static_assert(sizeof...(Args) <= 1);
        type().Add(Call{name,
                        [method](void* self, const Json& argument) {
                            std::tuple<std::remove_cvref_t<Args>...> args;
                            if constexpr (sizeof...(Args) == 1)
                                Value::Kind<std::remove_cvref_t<Args>...>::Read(argument, std::get<0>(args),
                                                                                Value::LoggingReader());
                            std::apply([&](auto&... arg) { (In(self).*method)(arg...); }, args);
                        },
                        [](const Json& argument, FieldReader& reader) {
                            if constexpr (sizeof...(Args) == 1) {
                                std::remove_cvref_t<std::tuple_element_t<0, std::tuple<Args...>>> read{};
                                Value::Kind<decltype(read)>::Read(argument, read, reader);
                            } else {
                                reader.Problem("takes no value");
                            }
                        }});
        return *this;
    }

    /// What `check` looks at when everything around it has been read: `void Check(FieldReader&) const`.
    TypeBuilder& check(void (T::*method)(FieldReader&) const)
    {
        type().checks.push_back([method](Object& self, FieldReader& reader) { (In(&self).*method)(reader); });
        return *this;
    }

private:
    static Type& type() { return Type::Of<T>(); }
};

#define COMPONENT(T)                                                                                         \
    template <>                                                                                              \
    struct Description<T> {                                                                                  \
        static const TypeBuilder<T> value;                                                                   \
    };                                                                                                       \
    const TypeBuilder<T> Description<T>::value = TypeBuilder<T>(#T)

#define ASSET(T) COMPONENT(T)
#define RECORD(T) COMPONENT(T)
