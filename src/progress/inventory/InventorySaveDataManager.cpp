/*
 * Keeps the hero's bag as a list of places, each with an item and its count, and tells of changes
 * by messages. Dialogue commands are split into item, count and receiver and end in the same
 * public methods that other code can call. Listeners may change the bag while a message goes
 * round, so a place found before a dispatch has to be looked up again after it. Save and Load go
 * by the items' names and send no messages.
 */
#include "progress/inventory/InventorySaveDataManager.h"

#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/text/Strings.h"

#include <algorithm>
#include <charconv>
#include <optional>

struct Held {
    Ref<ItemId> item; // none where one was taken out
    int count = 0;
};

struct Bag {
    std::vector<Held> places;  // as the bag shows them
    std::vector<size_t> freed; // the last is filled first
    Json unread;               // a saved bag that couldn't be read, as no kind of item was found
};

static PerRun<Bag> bag;

// The pointer goes stale when Insert lets the list grow.
static Held* Find(const ItemId* item)
{
    if (item)
        for (Held& held : bag->places)
            if (held.item && *held.item == *item)
                return &held;
    return nullptr;
}

static Held& Insert(ItemId* item)
{
    if (bag->freed.empty())
        return bag->places.emplace_back(Held{item});
    // The other items keep their places. If 0 and then 2 were taken out, the next item goes to 2
    // and the one after it to 0.
    size_t place = bag->freed.back();
    bag->freed.pop_back();
    return bag->places[place] = {item};
}

static void TakeOut(Held& held)
{
    held = {};
    // The place is worked out from the address, so held has to be an element of places and not a
    // copy.
    bag->freed.push_back(size_t(&held - bag->places.data()));
}

/// Each change has a message of its own: who hears it may change the bag again.
static void TellChange(ItemId* item, int count, int delta)
{
    NInventoryItemUpdate update;
    update.itemId = item;
    update.numItems = count;
    update.numItemsDelta = delta;
    Messenger::Dispatch(update);
}

static void TellReceiver(const std::string& receiver, ItemId* item, int count)
{
    if (receiver.empty())
        return;
    NInventoryItemsGiven given;
    given.receiver = receiver;
    given.itemId = item;
    given.numItems = count;
    Messenger::Dispatch(given, receiver);
}

// ---- Changes ----

void InventorySaveDataManager::AddItem(ItemId* item, int count)
{
    if (!item)
        return;
    Held* held = Find(item);
    if (!held)
        held = &Insert(item);
    held->count += count;
    TellChange(item, held->count, count);
}

bool InventorySaveDataManager::TryRemoveItem(ItemId* item, int count, const std::string& receiver)
{
    // Count is 0 for an item that isn't there, which would be enough when 0 are asked for; hence
    // HasItem as well.
    if (!HasItem(item) || Count(item) < count)
        return false;
    TellReceiver(receiver, item, count);
    // Looked up only now, as the receiver's listeners may have changed the bag.
    Held* held = Find(item);
    if (!held) // the receiver took it
        return false;
    // Kept apart, since TakeOut clears the place before the message needs the number: with 3 of 3
    // given, it tells of 0 left and a change of -3.
    int left = held->count -= count;
    if (left <= 0)
        TakeOut(*held);
    TellChange(item, left, -count);
    return true;
}

bool InventorySaveDataManager::TryRemoveAllItem(ItemId* item, const std::string& receiver)
{
    if (!HasItem(item))
        return false;
    // Read before the receiver hears of it, as its listeners may empty the place.
    int count = Count(item);
    TellReceiver(receiver, item, count);
    if (Held* held = Find(item))
        TakeOut(*held);
    TellChange(item, 0, -count);
    return true;
}

bool InventorySaveDataManager::HasItem(const ItemId* item)
{
    return Find(item);
}

int InventorySaveDataManager::Count(const ItemId* item)
{
    const Held* held = Find(item);
    return held ? held->count : 0;
}

void InventorySaveDataManager::ForeachItem(const std::function<void(ItemId*, int)>& action)
{
    // Goes over a copy, so the action may add or remove items.
    for (const Held& held : std::vector(bag->places))
        if (held.item && held.count > 0)
            action(held.item, held.count);
}

// ---- What dialogues do ----

static std::vector<std::string> PartsOf(const std::string& value)
{
    std::vector<std::string> parts = Split(value, ',');
    std::erase(parts, "");
    return parts;
}

static std::optional<int> ReadCount(const std::string& text)
{
    std::string_view number = Trimmed(text);
    const char* end = number.data() + number.size();
    int count = 0;
    // from_chars takes no plus sign, so it is skipped by hand. "+3" gives 3, while "3x" stops
    // before the end and, like a number too big for int, gives none.
    auto [stop, error] = std::from_chars(number.data() + number.starts_with('+'), end, count);
    return error == std::errc() && stop == end ? std::optional(count) : std::nullopt;
}

static void OnGiveItem(CTriggerGiveItem& command)
{
    std::vector<std::string> parts = PartsOf(command.optionalValue);
    ItemId* item = parts.empty() ? nullptr : ItemIdTransitionHelper::GetItemId(parts[0]);
    if (!item)
        return;
    if (parts.size() > 1 && parts[1] == "all") {
        InventorySaveDataManager::TryRemoveAllItem(item, parts.size() > 2 ? parts[2] : "");
        return;
    }
    std::string second = parts.size() > 1 ? parts[1] : "1";
    std::optional<int> count = ReadCount(second);
    // A second part that is no number names the receiver, and one item is given; with "3" there,
    // three are taken and no receiver is told.
    InventorySaveDataManager::TryRemoveItem(item, count.value_or(1), count ? "" : second);
}

static void OnReceiveItem(CTriggerReceiveItem& command)
{
    std::vector<std::string> parts = PartsOf(command.optionalValue);
    ItemId* item = parts.empty() ? nullptr : ItemIdTransitionHelper::GetItemId(parts[0]);
    if (!item)
        return;
    NReceiveItem received;
    received.itemId = item;
    // Sent first, so its listeners still find the bag as it was before the item is added.
    Messenger::Dispatch(received);
    InventorySaveDataManager::AddItem(item, parts.size() > 1 ? ReadCount(parts[1]).value_or(0) : 1);
}

void InventorySaveDataManager::Initialise()
{
    Messenger::AddPersistentListener<CTriggerGiveItem, OnGiveItem>();
    Messenger::AddPersistentListener<CTriggerReceiveItem, OnReceiveItem>();
}

// ---- The record ----

void InventorySaveDataManager::Save(Json record)
{
    for (const auto& [name, count] : bag->unread.members())
        record.Set(name, count);
    for (const Held& held : bag->places)
        if (held.item)
            record.Set(held.item->name(), held.count);
}

void InventorySaveDataManager::Load(const Json& record)
{
    *bag = {};
    if (ItemIdTransitionHelper::AllItems().empty() && record.size() > 0) {
        Log::Error("no kinds of items were found; the saved bag is kept as it is");
        // Otherwise each name would be reported as damage and be gone from the next save.
        bag->unread = record.Clone();
        return;
    }
    ImmutableJSONSaveData counts(record);
    for (const auto& [name, value] : record.members())
        if (ItemId* item = ItemIdTransitionHelper::GetItemId(name)) {
            int count = counts.GetInt(name, 1); // he had it: without it he might not get on
            if (count < 0)
                PersistentDataManager::ReportDamage("nobody has " + std::to_string(count) + " " + name);
            // A count of -4 is reported and becomes 1, but 0 stays 0.
            Insert(item).count = count < 0 ? 1 : count;
        } else
            PersistentDataManager::ReportDamage("there is no item \"" + name + "\"");
}
