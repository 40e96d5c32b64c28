/*
 * Sends messages through the Messenger and checks who hears them, in what order, and how many
 * calls Dispatch reports as completed. Listeners are member functions named as template arguments,
 * registered per object and, for some messages, per address. The ears write into one shared list,
 * so a test can compare the order of calls with the returned count, which leaves out calls that
 * threw. The last test goes through a Listening, which registers the same kind of listener and
 * takes them back together.
 */
#include "core/bus/Messenger.h"
#include "engine/World.h"
#include "engine/event/Listening.h"
#include "engine/run/Log.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

struct NNote : IMessage {
    int pitch = 0;
};
struct NLoudNote : NNote {};
struct QPitch : IMessage {
    int pitch = 0;
};

// Shared by the ears of a test, since the order between different objects is what counts. The
// fixture empties it before each test.
static std::vector<std::string> heard;

// The number makes each ear a type of its own, and is also the text it leaves in the list.
template <int number>
struct Ear : Object {
    bool fails = false;

    void Hear(NNote&)
    {
        // Written down before the throw, so that a failing ear still shows up in the list.
        heard.push_back(std::to_string(number));
        if (fails)
            throw std::runtime_error("deaf");
    }
    void HearAny() {}
    void HearOnce()
    {
        heard.push_back("once");
        Messenger::RemoveListener<NNote, &Ear::HearOnce>(this);
    }
    // Removes HearOnce and registers it anew within one call, to disturb the listeners while a
    // dispatch is going through them.
    void HearAgain()
    {
        HearOnce();
        Messenger::AddListener<NNote, &Ear::HearOnce>(this);
    }
    void Answer(QPitch& query) { query.pitch = 440; }
    void Gain(NNote&) { Messenger::AddListener<NNote, &Ear::Hear>(this); }
};

class MessengerTest : public World {
protected:
    MessengerTest() { heard.clear(); }

    Ear<1> first;
    Ear<2> second;
    Ear<3> third;
};

TEST_F(MessengerTest, TheNewestHearsFirstAndPersistentOnesLast)
{
    // Registered first but heard last. The repeated registration of the first ear neither adds a
    // call nor moves it to the front, or the list would begin with "1".
    Messenger::AddPersistentListener<NNote, &Ear<3>::Hear>(&third);
    Messenger::AddListener<NNote, &Ear<1>::Hear>(&first);
    Messenger::AddListener<NNote, &Ear<2>::Hear>(&second);
    Messenger::AddListener<NNote, &Ear<1>::Hear>(&first); // known already
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 3);
    EXPECT_THAT(heard, ElementsAre("2", "1", "3"));
    EXPECT_EQ(Messenger::Dispatch(NLoudNote{}), 0); // classes are exact

    // Drops the two ordinary listeners; the persistent one accounts for the 1 below.
    Messenger::ResetAllListeners();
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 1);
}

struct Alert : Ear<1> {
    virtual void Wake() { heard.push_back("awake"); }
};
struct Drowsy : Alert {
    void Wake() override { heard.push_back("later"); }
};

TEST_F(MessengerTest, AListenerIsTheSameThroughBaseAndSubclass)
{
    Drowsy ear;
    // Both Wake lines name the same virtual function of the same object, so they make one
    // listener, and the call lands in Drowsy's override: "later" once, no "awake". The two Hear
    // lines likewise make one.
    Messenger::AddListener<NNote, &Alert::Wake>(static_cast<Alert*>(&ear));
    Messenger::AddListener<NNote, &Drowsy::Wake>(&ear);
    Messenger::AddListener<NNote, &Ear<1>::Hear>(static_cast<Ear<1>*>(&ear));
    Messenger::AddListener<NNote, &Drowsy::Hear>(&ear);
    Messenger::Dispatch(NNote{});
    EXPECT_THAT(heard, ElementsAre("1", "later"));
    Messenger::RemoveListener<NNote, &Drowsy::Wake>(&ear);
    Messenger::RemoveListener<NNote, &Drowsy::Hear>(&ear);
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 0);
}

enum class Door { Left, Right };
struct NKnock : IMessageTo<std::string> {};
struct NTouch : IMessageTo<Object*> {};
struct NOpen : IMessageTo<Door> {};

// Asks only whether the call compiles, so wrong addresses can be tested without running anything.
template <class Message, class... Address>
concept CanBeSent = requires(Message message, Address... address)
{
    Messenger::Dispatch(message, address...);
};
static_assert(CanBeSent<NKnock, const char*> && CanBeSent<NTouch, Ear<1>*> && CanBeSent<NOpen, Door>);
static_assert(!CanBeSent<NKnock> && !CanBeSent<NKnock, Door> && !CanBeSent<NTouch, const char*>);
// A scoped enum takes no plain int, and a message without an address type accepts no address.
static_assert(!CanBeSent<NOpen, int> && !CanBeSent<NNote, const char*>);

TEST_F(MessengerTest, AddressesCompareByValueAndObjectsByIdentity)
{
    Messenger::AddListener<NKnock, &Ear<1>::HearAny>(&first, "gate");
    Messenger::AddListener<NTouch, &Ear<2>::HearAny>(&second, &third);
    Messenger::AddListener<NOpen, &Ear<3>::HearAny>(&third, Door::Right);
    EXPECT_EQ(Messenger::Dispatch(NKnock{}, std::string("gate")), 1);
    EXPECT_EQ(Messenger::Dispatch(NKnock{}, "hut"), 0);
    EXPECT_EQ(Messenger::Dispatch(NTouch{}, &third), 1);
    EXPECT_EQ(Messenger::Dispatch(NTouch{}, &first), 0);
    // A null address is still an address: it matches nobody here.
    EXPECT_EQ(Messenger::Dispatch(NTouch{}, nullptr), 0);
    EXPECT_EQ(Messenger::Dispatch(NOpen{}, Door::Left), 0);
    EXPECT_EQ(Messenger::Dispatch(NOpen{}, Door::Right), 1);

    Messenger::AddListener<NOpen, &Ear<1>::HearAny>(&first); // whichever door
    EXPECT_EQ(Messenger::Dispatch(NOpen{}, Door::Left), 1);
}

TEST_F(MessengerTest, ListenersComeAndGoDuringTheCall)
{
    auto leaving = std::make_unique<Ear<1>>();
    Messenger::AddListener<NNote, &Ear<1>::Hear>(leaving.get());
    Messenger::AddListener<NNote, &Ear<2>::HearOnce>(&second);
    // Newest first, so Gain runs before the others and adds Hear to the third ear in mid-call.
    // That new listener has to wait for the next dispatch, which is why no "3" is heard yet.
    Messenger::AddListener<NNote, &Ear<3>::Gain>(&third);
    Messenger::Dispatch(NNote{});
    EXPECT_THAT(heard, ElementsAre("once", "1"));
    heard.clear();
    // The ear is destroyed without being removed; the next dispatch must skip it.
    leaving.reset();
    Messenger::Dispatch(NNote{});
    EXPECT_THAT(heard, ElementsAre("3"));

    Messenger::AddListener<NNote, &Ear<1>::HearAgain>(&first);
    Messenger::AddListener<NNote, &Ear<1>::HearOnce>(&first);
    Messenger::Dispatch(NNote{}); // removed twice, and added again in the middle of the call
    // Four are Gain and Hear of the third ear, and HearAgain and HearOnce of the first.
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 4);
}

TEST_F(MessengerTest, WhatAnOrdinaryListenerThrowsCostsOnlyItsCall)
{
    first.fails = second.fails = true;
    Log::Capture log;
    Messenger::AddPersistentListener<NNote, &Ear<3>::Hear>(&third);
    Messenger::AddListener<NNote, &Ear<1>::Hear>(&first);
    Messenger::AddListener<NNote, &Ear<2>::Hear>(&second);
    // Two of three ears throw, which leaves a count of 1, yet the list below shows that all three
    // were called.
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 1);
    EXPECT_THAT(heard, ElementsAre("2", "1", "3"));
    EXPECT_TRUE(log.Has("NNote"));
    second.fails = false;
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 2); // who heard it before the failure counts

    third.fails = true;
    // An exception from a persistent listener reaches the caller, unlike those of the ordinary
    // ones.
    EXPECT_THROW(Messenger::Dispatch(NNote{}), std::runtime_error);
    EXPECT_THROW(Messenger::Dispatch(NNote{}), std::runtime_error); // the bus still stands
}

TEST_F(MessengerTest, QueriesAreAnsweredInTheMessage)
{
    QPitch query;
    EXPECT_EQ(Messenger::Dispatch(query), 0);
    Messenger::AddListener<QPitch, &Ear<1>::Answer>(&first);
    // Passed as a variable, not a temporary, because the answer is written into the caller's own
    // object.
    EXPECT_EQ(Messenger::Dispatch(query), 1);
    EXPECT_EQ(query.pitch, 440);
    // Compiles only while NNote is an aggregate; a constructor of its own would break it.
    EXPECT_EQ(NNote{.pitch = 3}.pitch, 3);
}

TEST_F(MessengerTest, AListeningHearsMessagesUntilItsEnd)
{
    Listening listening;
    auto leaving = std::make_unique<Ear<2>>();
    // The second round shows that a Listening can be filled again after its End.
    for (int i = 0; i < 2; ++i) {
        listening.To<NNote, &Ear<1>::Hear>(&first);
        listening.To<NNote, &Ear<2>::Hear>(leaving.get());
        EXPECT_EQ(Messenger::Dispatch(NNote{}), 2);
        listening.End();
        EXPECT_EQ(Messenger::Dispatch(NNote{}), 0);
    }
    listening.To<NNote, &Ear<2>::Hear>(leaving.get());
    leaving.reset();
    EXPECT_EQ(Messenger::Dispatch(NNote{}), 0);
}
