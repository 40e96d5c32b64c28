#include "engine/event/Event.h"

#include <functional>

#include <gmock/gmock.h>

using testing::ElementsAre;

struct Ear : Object {
    std::vector<int> heard;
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
    event.Remove(&ear, &Ear::Hear);
    event(1);
    event(2);
    EXPECT_THAT(ear.heard, ElementsAre(1, 1, 2));
}

TEST(Event, HandlersOfDestroyedObjectsAreSilentAndTheEventMayDieInItsCall)
{
    auto event = std::make_unique<Event<int>>();
    auto ear = std::make_unique<Ear>();
    Ear last;
    event->Add(nullptr, [&](int) {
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
        event.Add(nullptr, again);
    };
    event.Add(nullptr, again);
    event.RaiseOnce();
    EXPECT_EQ(calls, 1);
    event.RaiseOnce();
    EXPECT_EQ(calls, 2);
}
