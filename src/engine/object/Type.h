#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

class Camera;
class Component;
class FieldReader;
class Object;
struct Field;
struct Call;
struct SavedField;
template <class T>
struct Description; // names what designers can set in a class, see Describe.h

/// The hooks that are called for each object again and again. Only components that have them are visited.
enum Hook : uint32_t { Update = 1, LateUpdate = 2, PhysicsStepped = 4, WillRender = 8 };

/// What the engine knows of a class: its name, how to make one, what designers can set and call.
/// Describe it in its .cpp, see engine/object/Describe.h.
class Type {
public:
    std::string name; // the simple class name; authored files and saves use it
    const Type* base = nullptr;
    Object* (*create)() = nullptr;     // none for records and contracts
    void* (*createRecord)() = nullptr; // for records
    std::vector<const Type*> kinds;    // the records that have this one as their base
    const std::type_info* info = nullptr;
    bool isComponent = false;
    uint32_t hooks = 0;
    int order = 0; // components of a lower order are updated first
    std::vector<Field> fields;
    int alone = -1; // the field that can stand for a whole record; none unless said
    std::vector<Call> calls;
    std::vector<SavedField> saved;
    std::vector<std::function<void(Object&, FieldReader&)>> checks;

    /// Also those of the bases.
    const Field* FindField(std::string_view name) const;
    const Call* FindCall(std::string_view name) const;

    /// The record derived from this one that is called so, or is the C++ class; none when there is none.
    const Type* FindKind(std::string_view name) const;
    const Type* FindKind(const std::type_info& info) const;

    bool Is(const Type& other) const { return this == &other || (base && base->Is(other)); }

    template <class T>
    static Type& Of()
    {
        static Type& type = Make(typeid(T), Creator<T>(), std::is_base_of_v<Component, T>, HooksOf<T>());
        return type;
    }

    /// None when no described class has that name.
    static const Type* Named(std::string_view name);
    static std::vector<const Type*> All();
    static void Register(Type& type, const char* name);
    void Add(Field field);
    void Add(Call call);
    void Add(SavedField field);
    /// A class's simple name, readable.
    static std::string PlainName(const std::type_info& info);
    /// With those of the classes around it.
    static std::string FullName(const std::type_info& info);

private:
    static Type& Make(const std::type_info& info, Object* (*create)(), bool isComponent, uint32_t hooks);

    template <class T>
    static auto Creator() -> Object* (*)()
    {
        if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>)
            return [] { return static_cast<Object*>(new T); };
        else
            return nullptr;
    }

    template <class T>
    static constexpr uint32_t HooksOf()
    {
        if constexpr (std::is_base_of_v<Component, T>)
            return (std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()> ? 0u : uint32_t(Update)) |
                   (std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>
                        ? 0u
                        : uint32_t(LateUpdate)) |
                   (std::is_same_v<decltype(&T::OnPhysicsStep), void (Component::*)()>
                        ? 0u
                        : uint32_t(PhysicsStepped)) |
                   (std::is_same_v<decltype(&T::OnWillRender), void (Component::*)(Camera&)>
                        ? 0u
                        : uint32_t(WillRender));
        else
            return 0;
    }
};
