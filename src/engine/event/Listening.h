#pragma once

#include "engine/event/Event.h"

/// What somebody listens to for a while, ended as a whole:
///
///     _whileShown.To(_btnClose->onClickDirect, this, &Screen::OnClickClose);
///     _whileShown.To<NControllerUpdate, &Screen::OnControllerUpdate>(this);
///     ...
///     _whileShown.End();
///
/// After its end all of it is silent, even in a call that is under way. What is listened to may go earlier.
class Listening {
public:
    /// Calls a method of `owner`, or a closure, at each `event`.
    template <class Event, class Owner, class F>
    void To(Event& event, Owner* owner, F function)
    {
        event.Add(typename Event::Handler(owner, std::move(function)).During(Span()));
    }

    /// Calls a method of `owner` at each message of a class. `address` narrows it as it does on the bus.
    template <class Message, auto method, class Owner, class... Address>
    void To(Owner* owner, Address&&... address)
    {
        Message::Bus::template AddListenerDuring<Message, method>(Span(), owner,
                                                                  std::forward<Address>(address)...);
    }

    /// The same as one of the persistent listeners.
    template <class Message, auto method, class Owner, class... Address>
    void ToPersistent(Owner* owner, Address&&... address)
    {
        Message::Bus::template AddPersistentListenerDuring<Message, method>(
            Span(), owner, std::forward<Address>(address)...);
    }

    void End() { _span.reset(); }

private:
    const Object& Span()
    {
        if (!_span)
            _span = std::make_unique<Object>();
        return *_span;
    }

    std::unique_ptr<Object> _span; // lives as long as the handlers may hear
};
