#pragma once

#include "engine/event/Delegate.h"

#include <algorithm>
#include <vector>

/// Handlers called in the order in which they were added, over a snapshot: they may add, remove, raise again, or
/// destroy the event's owner. Handlers of destroyed objects are dropped, so nobody has to unsubscribe.
template <class... Args>
class Event {
public:
    using Handler = Delegate<Args...>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    /// `Add(this, &Chime::OnRing)`, or `Add(this, [this](int level) { ... })`. Adding twice calls twice.
    template <class Owner, class F>
    void Add(Owner owner, F function)
    {
        Add(Handler(owner, std::move(function)));
    }

    void Add(Handler handler)
    {
        std::vector<Handler>& handlers = Editable();
        if (handlers.size() == handlers.capacity())
            std::erase_if(handlers, [](const Handler& each) { return !each; });
        handlers.push_back(std::move(handler));
    }

    /// Takes off one occurrence; an absent one is no error.
    template <class Owner, class F>
    void Remove(Owner owner, F function)
    {
        Remove(Handler(owner, std::move(function)));
    }

    void Remove(const Handler& handler)
    {
        if (!_list)
            return;
        std::vector<Handler>& handlers = Editable();
        auto found = std::find(handlers.begin(), handlers.end(), handler);
        if (found != handlers.end())
            handlers.erase(found);
    }

    void Clear() { _list = {}; }

    void operator()(Args... args) const
    {
        if (!_list)
            return;
        ListHandle snapshot = _list;
        for (const Handler& handler : snapshot->handlers)
            handler(static_cast<Args>(args)...);
    }

    /// Empties the event, then calls what was in it: handlers may add themselves, or others, for the next time.
    void RaiseOnce(Args... args)
    {
        ListHandle taken = std::exchange(_list, {});
        if (taken)
            for (const Handler& handler : taken->handlers)
                handler(static_cast<Args>(args)...);
    }

    /// How many handlers have a living owner.
    int count() const
    {
        return !_list ? 0
                      : int(std::count_if(_list->handlers.begin(), _list->handlers.end(),
                                          [](const Handler& each) { return bool(each); }));
    }
    bool empty() const { return count() == 0; }

private:
    struct List {
        std::vector<Handler> handlers;
        int holders = 0;
    };

    /// Counts without atomics: one thread plays the game.
    class ListHandle {
    public:
        ListHandle() = default;
        explicit ListHandle(List* list) : _list(list) { ++_list->holders; }
        ListHandle(const ListHandle& other) : _list(other._list)
        {
            if (_list)
                ++_list->holders;
        }
        ListHandle(ListHandle&& other) noexcept : _list(std::exchange(other._list, nullptr)) {}
        ListHandle& operator=(ListHandle other) noexcept
        {
            std::swap(_list, other._list);
            return *this;
        }
        ~ListHandle()
        {
            if (_list && --_list->holders == 0)
                delete _list;
        }
        List* operator->() const { return _list; }
        explicit operator bool() const { return _list; }

    private:
        List* _list = nullptr;
    };

    /// The list to change: a copy while a call walks over the present one.
    std::vector<Handler>& Editable()
    {
        if (!_list)
            _list = ListHandle(new List);
        else if (_list->holders > 1)
            _list = ListHandle(new List{_list->handlers});
        return _list->handlers;
    }

    ListHandle _list;
};
