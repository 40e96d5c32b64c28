#pragma once

#include "engine/object/Object.h"

#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <vector>

/// Marks a message class: plain, with public fields. Its name begins with N for a notification, C for a
/// command, or Q for a query, which is answered by writing into it.
struct IMessage {
    using Bus = class Messenger;
};

/// A message to somebody or something in particular, such as `SceneObject*`, an enumeration or a text. It is never sent
/// without an address, nor to another kind of thing.
template <class Kind>
struct IMessageTo : IMessage {
    using Address = Kind;
};

template <class T>
concept AddressedMessage = requires
{
    typename std::remove_reference_t<T>::Address;
};

/// Whom a message is for; nobody in particular by default.
class MessageAddress {
public:
    MessageAddress() = default;
    MessageAddress(const Object* object) : _isSet(object), _value(object ? object->instanceId() : 0) {}
    MessageAddress(std::string text) : _isSet(true), _text(std::move(text)) {}
    template <class T>
    requires std::is_enum_v<T> MessageAddress(T value) : _isSet(true), _value(int64_t(value)) {}

    bool isSet() const { return _isSet; }
    bool operator==(const MessageAddress&) const = default;

private:
    bool _isSet = false;
    int64_t _value = 0;
    std::string _text;
};

/// An address of the kind that `Message` goes to; nothing can be given for one that has none.
template <class Message>
struct AddressOf : MessageAddress {
    AddressOf() = default;
};
template <AddressedMessage Message>
struct AddressOf<Message> : MessageAddress {
    using Kind = typename Message::Address;

    AddressOf() = default;
    template <std::convertible_to<Kind> Given>
    AddressOf(Given&& given) : MessageAddress(static_cast<Kind>(std::forward<Given>(given)))
    {
    }
};

/// The bus through which all parts of the game talk.
///
///     Messenger::AddListener<NLevelReady, &Door::OnLevelReady>(this);
///     Messenger::Dispatch(NLevelReady{});
///
/// A listener is known by its owner and method: adding it again, also through a base class, changes nothing. The
/// method takes the message
/// or nothing. Listeners of destroyed owners are dropped. A class of messages is exact: nobody hears a
/// derived one.
///
/// A dispatch calls mutators, then ordinary listeners, then persistent ones, in each group the newest first.
/// Those added meanwhile wait for the next dispatch, those removed are not called any more.
class Messenger {
public:
    using Condition = std::function<bool()>;

    /// With an address it hears only what is sent there; a condition is asked at each.
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void AddListener(Owner* owner, AddressOf<T> address = {}, Condition condition = {})
    {
        Add<T>(Ordinary, Make<T, method>(owner), std::move(address), std::move(condition));
    }

    /// For managers that outlive levels. What these throw reaches the sender.
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void AddPersistentListener(Owner* owner, AddressOf<T> address = {}, Condition condition = {})
    {
        Add<T>(Persistent, Make<T, method>(owner), std::move(address), std::move(condition));
    }

    /// Hears every message first and may change it. Adding one twice is an error.
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void AddMutator(Owner* owner)
    {
        if (!Add<T>(Mutator, Make<T, method>(owner), {}, {}))
            throw std::logic_error("the mutator is registered already");
    }

    // Both end with `span` already. `Listening` says it more shortly.
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void AddListenerDuring(const Object& span, Owner* owner, AddressOf<T> address = {})
    {
        Add(ChannelOf<T>(), Ordinary, During(span, Make<T, method>(owner), std::move(address)));
    }
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void AddPersistentListenerDuring(const Object& span, Owner* owner, AddressOf<T> address = {})
    {
        Add(ChannelOf<T>(), Persistent, During(span, Make<T, method>(owner), std::move(address)));
    }

    // The same for functions without an owner.
    template <std::derived_from<IMessage> T, auto function>
    static void AddListener(AddressOf<T> address = {}, Condition condition = {})
    {
        Add<T>(Ordinary, Make<T, function>(), std::move(address), std::move(condition));
    }
    template <std::derived_from<IMessage> T, auto function>
    static void AddPersistentListener(AddressOf<T> address = {}, Condition condition = {})
    {
        Add<T>(Persistent, Make<T, function>(), std::move(address), std::move(condition));
    }

    /// Ends its ordinary and its persistent registration.
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void RemoveListener(Owner* owner)
    {
        Remove(ChannelOf<T>(), Ordinary, Make<T, method>(owner));
        Remove(ChannelOf<T>(), Persistent, Make<T, method>(owner));
    }
    template <std::derived_from<IMessage> T, auto function>
    static void RemoveListener()
    {
        Remove(ChannelOf<T>(), Ordinary, Make<T, function>());
        Remove(ChannelOf<T>(), Persistent, Make<T, function>());
    }
    template <std::derived_from<IMessage> T, auto method, class Owner>
    static void RemoveMutator(Owner* owner)
    {
        Remove(ChannelOf<T>(), Mutator, Make<T, method>(owner));
    }

    /// Answers how many listeners ran; a query was answered when it is greater than 0.
    template <class T>
    requires(!AddressedMessage<T>) static int Dispatch(T&& message)
    {
        return Deliver(ChannelOf<std::remove_reference_t<T>>(), &message, {});
    }
    template <AddressedMessage T>
    static int Dispatch(T&& message, const AddressOf<std::remove_reference_t<T>>& address)
    {
        return Deliver(ChannelOf<std::remove_reference_t<T>>(), &message, address);
    }

    /// A query with its answer; as it was when nobody answers.
    template <class Query>
    requires(!AddressedMessage<Query>) static Query Ask(Query query = {})
    {
        Dispatch(query);
        return query;
    }
    template <AddressedMessage Query>
    static Query Ask(const AddressOf<Query>& address)
    {
        Query query;
        Dispatch(query, address);
        return query;
    }

    /// Drops every ordinary listener.
    static void ResetAllListeners();

    /// Hears the class name of every message that is dispatched; for journeys and tests.
    static void Watch(std::function<void(const std::string& name)> watcher);

private:
    enum Group { Mutator, Ordinary, Persistent, groupCount };

    struct Restriction {
        MessageAddress address;
        Condition condition;
        LifeHandle owner; // where the listener's life is a shorter one

        bool Passes(const MessageAddress& dispatched) const
        {
            return !owner.ended() && (!address.isSet() || dispatched == address) &&
                   (!condition || condition());
        }
    };

    struct Listener {
        void (*call)(void* owner, void* message) = nullptr; // none once removed
        void* owner = nullptr;
        uintptr_t method = 0; // the same for a virtual method and for its override
        LifeHandle life;
        std::unique_ptr<Restriction> restriction;

        bool Is(const Listener& other) const { return owner == other.owner && method == other.method; }
    };

    struct Channel {
        std::string name;
        std::vector<Listener> groups[groupCount];
        int walks = 0; // dispatches under way; the lists only grow meanwhile
        bool hasGaps = false;
    };

    template <class T, auto method, class Owner>
    static Listener Make(Owner* owner)
    {
        static_assert(std::is_convertible_v<Owner*, const Object*>,
                      "the owner's life ends its registrations");
        using Class = ClassOf<decltype(method)>;
        auto call = [](void* self, void* message) {
            if constexpr (std::is_invocable_v<decltype(method), Class*, T&>)
                std::invoke(method, static_cast<Class*>(self), *static_cast<T*>(message));
            else
                std::invoke(method, static_cast<Class*>(self));
        };
        return {call, static_cast<Class*>(owner), Identity(method), LifeHandle(owner->life()), nullptr};
    }

    template <class T, auto function>
    static Listener Make()
    {
        auto call = [](void*, void* message) {
            if constexpr (std::is_invocable_v<decltype(function), T&>)
                function(*static_cast<T*>(message));
            else
                function();
        };
        return {call, nullptr, Identity(function), {}, nullptr};
    }

    template <class Signature, class Class>
    static Class* ClassOfMethod(Signature Class::*);
    template <class Method>
    using ClassOf = std::remove_pointer_t<decltype(ClassOfMethod(std::declval<Method>()))>;

    template <class Method>
    static uintptr_t Identity(Method method)
    {
        uintptr_t identity;
        std::memcpy(&identity, &method, sizeof identity);
        return identity;
    }

    template <class T>
    static Channel& ChannelOf()
    {
        static Channel& channel = NewChannel(typeid(T));
        return channel;
    }

    template <class T>
    static bool Add(Group group, Listener listener, MessageAddress address, Condition condition)
    {
        if (address.isSet() || condition)
            listener.restriction =
                std::make_unique<Restriction>(std::move(address), std::move(condition), LifeHandle());
        return Add(ChannelOf<T>(), group, std::move(listener));
    }

    static Listener During(const Object& span, Listener listener, MessageAddress address);
    static Channel& NewChannel(const std::type_info& message);
    static bool Add(Channel& channel, Group group, Listener listener);
    static void Remove(Channel& channel, Group group, const Listener& listener);
    static int Deliver(Channel& channel, void* message, const MessageAddress& address);
    static void Walk(std::vector<Listener>& listeners, void* message, const MessageAddress& address,
                     size_t& next, int& count);
    static void ClearAll();

    friend struct Registrations;
};
