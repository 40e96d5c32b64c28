#include "core/bus/Messenger.h"

#include "engine/object/Type.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>

/// Clears the channels when the run ends. The channels themselves stay: each message class remembers its own.
struct Registrations {
    std::function<void(const std::string&)> watcher;

    ~Registrations() { Messenger::ClearAll(); }
};

static PerRun<Registrations> registrations;
static const std::function<void(const std::string&)>* watcher = nullptr;

template <class Channel>
static std::vector<Channel*>& AllChannels()
{
    static auto* channels = new std::vector<Channel*>;
    return *channels;
}

Messenger::Channel& Messenger::NewChannel(const std::type_info& message)
{
    auto* channel = new Channel;
    channel->name = Type::PlainName(message);
    AllChannels<Channel>().push_back(channel);
    return *channel;
}

void Messenger::ClearAll()
{
    watcher = nullptr;
    for (Channel* channel : AllChannels<Channel>())
        for (std::vector<Listener>& listeners : channel->groups)
            listeners.clear();
}

void Messenger::ResetAllListeners()
{
    for (Channel* channel : AllChannels<Channel>())
        for (Listener& listener : channel->groups[Ordinary]) {
            listener.call = nullptr;
            channel->hasGaps = true;
        }
}

void Messenger::Watch(std::function<void(const std::string& name)> newWatcher)
{
    registrations->watcher = std::move(newWatcher);
    watcher = registrations->watcher ? &registrations->watcher : nullptr;
}

Messenger::Listener Messenger::During(const Object& span, Listener listener, MessageAddress address)
{
    LifeHandle owner = std::exchange(listener.life, LifeHandle(span.life()));
    listener.restriction = std::make_unique<Restriction>(std::move(address), Condition(), std::move(owner));
    return listener;
}

bool Messenger::Add(Channel& channel, Group group, Listener listener)
{
    *registrations;
    std::vector<Listener>& listeners = channel.groups[group];
    for (const Listener& each : listeners)
        if (each.call && each.Is(listener) && !each.life.ended())
            return false;
    if (listeners.size() == listeners.capacity() && channel.walks == 0)
        std::erase_if(listeners, [](const Listener& each) { return !each.call || each.life.ended(); });
    listeners.push_back(std::move(listener));
    return true;
}

void Messenger::Remove(Channel& channel, Group group, const Listener& listener)
{
    for (Listener& each : channel.groups[group])
        if (each.Is(listener)) {
            each.call = nullptr;
            channel.hasGaps = true;
        }
}

/// Calls those before `next`, the newest first. What one throws leaves `next` and `count` where they were.
void Messenger::Walk(std::vector<Listener>& listeners, void* message, const MessageAddress& address,
                     size_t& next, int& count)
{
    while (next > 0) {
        const Listener& listener = listeners[--next];
        if (!listener.call || listener.life.ended())
            continue;
        if (listener.restriction && !listener.restriction->Passes(address))
            continue;
        listener.call(listener.owner, message);
        ++count;
    }
}

int Messenger::Deliver(Channel& channel, void* message, const MessageAddress& address)
{
    if (watcher)
        (*watcher)(channel.name);

    struct Walking {
        Channel& channel;

        explicit Walking(Channel& channel) : channel(channel) { ++channel.walks; }
        ~Walking()
        {
            if (--channel.walks > 0 || !channel.hasGaps)
                return;
            channel.hasGaps = false;
            for (std::vector<Listener>& listeners : channel.groups)
                std::erase_if(listeners, [](const Listener& each) { return !each.call; });
        }
    } walking(channel);

    auto& [mutators, ordinary, persistent] = channel.groups;
    int count = 0;
    size_t next = mutators.size();
    Walk(mutators, message, address, next, count);

    for (next = ordinary.size(); next > 0;) {
        // What an ordinary listener throws costs only its own call.
        try {
            Walk(ordinary, message, address, next, count);
        } catch (const std::exception& error) {
            Log::Error("a listener of " + channel.name + " failed: " + error.what());
        }
    }

    next = persistent.size();
    Walk(persistent, message, address, next, count);
    return count;
}
