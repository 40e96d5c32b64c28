#pragma once

#include "engine/event/Event.h"

#include <algorithm>
#include <deque>
#include <memory>

/// Something that takes the player's attention for a while: a cutscene, a dialogue, a popup.
class EventQueueElement : public Object, public std::enable_shared_from_this<EventQueueElement> {
public:
    virtual void Start() = 0;
    /// Whether it may be stopped for `next`, or for nothing in particular when that is none.
    virtual bool canBeInterupted(const EventQueueElement* /*next*/) const { return false; }
    virtual void Interupt() {}
    /// It was taken out of the queue, and doesn't come.
    virtual void OnRemoved() const {}
    /// Whoever runs it says so at its end, also when it was interrupted before.
    void Complete() { onCompleted(); }

    Event<> onCompleted;
};

/// Events that wait, the next one in front.
class EventQueue {
public:
    using Element = std::shared_ptr<EventQueueElement>;

    void Queue(Element element) { _queue.push_back(std::move(element)); }
    void QueueFront(Element element) { _queue.push_front(std::move(element)); }

    /// None when it is empty.
    Element Peek() const { return _queue.empty() ? nullptr : _queue.front(); }
    Element Pop()
    {
        Element element = Peek();
        if (element)
            _queue.pop_front();
        return element;
    }

    /// The first that passes; none when none does.
    template <class Check>
    Element Find(const Check& check) const
    {
        auto found =
            std::find_if(_queue.begin(), _queue.end(), [&](const Element& each) { return check(*each); });
        return found == _queue.end() ? nullptr : *found;
    }
    template <class Check>
    void RemoveAll(const Check& check)
    {
        std::erase_if(_queue, [&](const Element& each) { return check(*each); });
    }
    void Clear() { _queue.clear(); }

private:
    std::deque<Element> _queue;
};
