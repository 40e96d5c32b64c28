/*
 * Checks the order in which an event calls its handlers, and what holds when handlers are added,
 * removed or destroyed during a call. A handler is registered with an object, or with null if it
 * belongs to none. A Listening ties registrations with several events together, so that they end
 * as one.
 */
#include "engine/event/Listening.h"

#include <functional>

#include <gmock/gmock.h>

using testing::ElementsAre;

struct Ear : Object {
    std::vector<int> heard;
    // Must be set before HearOnce is called, which uses it to remove itself during the call.
    Event<int>* event = nullptr;

    void Hear(int value) { heard.push_back(value); }
    void HearOnce(int value)
    {
        heard.push_back(value);
        event->Remove(this, &Ear::HearOnce);
    }
};

TEST(Event, CallsInOrderOverASnapshot)
{
    std::vector<int> order;
    Event<> event;
    event.Add(nullptr, [&] {
        order.push_back(1);
        // Waits for the next call, as this one goes by the handlers it began with. The second call
        // adds another one, which again is not heard yet.
        event.Add(nullptr, [&] { order.push_back(3); });
    });
    event.Add(nullptr, [&] { order.push_back(2); });
    event();
    EXPECT_THAT(order, ElementsAre(1, 2));
    event();
    EXPECT_THAT(order, ElementsAre(1, 2, 1, 2, 3));
}

TEST(Event, RemovalTakesOneOccurrenceAndWorksDuringTheCall)
{
    Event<int> event;
    Ear ear;
    ear.event = &event;
    event.Remove(&ear, &Ear::Hear); // absent
    event.Add(&ear, &Ear::Hear);
    event.Add(&ear, &Ear::Hear);
    event.Add(&ear, &Ear::HearOnce);
    // One of the two registrations goes. The other hears 1 and 2, HearOnce just the 1.
    event.Remove(&ear, &Ear::Hear);
    event(1);
    event(2);
    EXPECT_THAT(ear.heard, ElementsAre(1, 1, 2));
}

TEST(Event, AHandlerIsTheSameThroughBaseAndSubclass)
{
    struct Base : Ear {
        virtual void Listen(int value) { Hear(value); }
    };
    struct Sharp : Base {
        void Listen(int value) override { Hear(value + 1); }
    } ear;
    Event<int> event;
    // The virtual method runs Sharp's version and hears 1 + 1 = 2. Removal below names the same
    // method through the other class and must find it.
    event.Add(static_cast<Base*>(&ear), &Base::Listen);
    event.Add(&ear, &Sharp::Hear);
    event(1);
    event.Remove(&ear, &Sharp::Listen);
    event.Remove(static_cast<Ear*>(&ear), &Ear::Hear);
    event(1);
    EXPECT_THAT(ear.heard, ElementsAre(2, 1));
}

TEST(Event, HandlersOfDestroyedObjectsAreSilentAndTheEventMayDieInItsCall)
{
    auto event = std::make_unique<Event<int>>();
    auto ear = std::make_unique<Ear>();
    Ear last;
    event->Add(nullptr, [&](int) {
        // The next handler's object and the event itself die here, yet the call has to reach the
        // last handler, so it can't depend on the event still being there.
        ear.reset();
        event.reset();
    });
    event->Add(ear.get(), &Ear::Hear);
    event->Add(&last, &Ear::Hear);
    (*event)(7);
    EXPECT_THAT(last.heard, ElementsAre(7));
}

TEST(Event, OnceOnlyHandlersMayRegisterForTheNextTime)
{
    Event<> event;
    int calls = 0;
    std::function<void()> again = [&] {
        ++calls;
        // This must neither run in the same raise nor be cleared at its end.
        event.Add(nullptr, again);
    };
    event.Add(nullptr, again);
    event.RaiseOnce();
    EXPECT_EQ(calls, 1);
    event.RaiseOnce();
    EXPECT_EQ(calls, 2);
}

TEST(Event, AListeningEndsAsAWholeAndCanBeginAgain)
{
    Event<int> one, other;
    auto ear = std::make_unique<Ear>();
    Listening listening;
    // Registered first, so it runs before Hear, which must then be skipped although the call has
    // already begun.
    one.Add(nullptr, [&](int value) {
        if (value < 0)
            listening.End();
    });
    auto listen = [&] {
        listening.To(one, ear.get(), &Ear::Hear);
        listening.To(other, ear.get(), [&ear](int value) { ear->Hear(10 * value); });
    };
    listen();
    one(1);
    other(2);
    one(-1); // ends it before its own turn
    other(3);
    EXPECT_THAT(ear->heard, ElementsAre(1, 20));
    EXPECT_TRUE(other.empty());

    listen();
    one.Remove(ear.get(), &Ear::Hear); // it is known by object and method all the same
    one(4);
    other(5);
    EXPECT_THAT(ear->heard, ElementsAre(1, 20, 50));
    // The handler would reach through the empty pointer; it is not called, because the object it
    // was registered with is gone.
    ear.reset();
    other(6);
}
