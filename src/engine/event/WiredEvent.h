#pragma once

#include "engine/event/Event.h"
#include "engine/json/Json.h"
#include "engine/object/Ref.h"

#include <string>
#include <vector>

class CopyMap;
class FieldReader;

namespace Value {
template <class T>
struct Kind;
}

/// An event that designers wire to objects of the scene, beside the handlers that code adds. Authored as
/// `[{ "target": "door", "call": "Open" }, { "target": "bell", "call": "Ring", "with": 3 }]`, where the calls are
/// those that a component's description offers.
class WiredEvent {
public:
    struct Wire {
        Ref<Object> target;
        std::string call;
        Json with;
    };

    using Handler = Event<>::Handler;

    /// `value` is for those calls to which the designer gave none.
    void operator()(const Json& value = {}) const;

    template <class Owner, class F>
    void Add(Owner owner, F function)
    {
        _handlers.Add(owner, std::move(function));
    }
    void Add(Handler handler) { _handlers.Add(std::move(handler)); }

private:
    friend struct Value::Kind<WiredEvent>;

    std::vector<Wire> _wires;
    Event<> _handlers;
};

template <>
struct Value::Kind<WiredEvent> {
    static constexpr const char* form = "list of calls";
    static void Read(const Json& json, WiredEvent& value, FieldReader& reader);
    static Json Write(const WiredEvent& value);
    static void Copy(const WiredEvent& from, WiredEvent& to, const CopyMap& copies);
};
