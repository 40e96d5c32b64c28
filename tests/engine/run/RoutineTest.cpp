/*
 * Runs coroutines by frames and checks when they go on, end or are stopped. The routines add
 * numbers to steps, so one comparison shows both what ran and in which order. Most are started on
 * the Host component, whose object's activity bounds their lives; one is stepped by hand and some
 * are kept in a slot.
 */
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Answer.h"
#include "engine/run/Log.h"
#include "engine/run/RoutineSlot.h"
#include "engine/run/Time.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class RoutineTest : public World {
protected:
    struct Host : Component {};

    std::vector<int> steps;
    Host& host = SceneObject::Create("Host").Add<Host>();

    Routine Inner()
    {
        steps.push_back(10);
        // Even a wait of no seconds gives up the current frame: 11 is not added before the next
        // one.
        co_await Seconds{0};
        steps.push_back(11);
    }

    Routine Outer()
    {
        steps.push_back(1);
        co_await Inner();
        steps.push_back(2);
        co_await NextFrame{};
        steps.push_back(3);
    }

    Routine After(float seconds, int step)
    {
        co_await Seconds{seconds};
        steps.push_back(step);
    }

    Routine AfterReal(float seconds, int step)
    {
        co_await RealSeconds{seconds};
        steps.push_back(step);
    }
};

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndAwaitsOthers)
{
    RoutineHandle handle = host.Start(Outer());
    EXPECT_THAT(steps, ElementsAre(1, 10));
    Frames();
    // When Inner ends, Outer goes on in the same frame, so 11 and 2 come together.
    EXPECT_THAT(steps, ElementsAre(1, 10, 11, 2));
    Frames();
    EXPECT_THAT(steps, ElementsAre(1, 10, 11, 2, 3));
    EXPECT_FALSE(handle.running());
    // Stopping a routine that has already ended must be allowed.
    handle.Stop();
}

TEST_F(RoutineTest, GameWaitsStandStillWhilePaused)
{
    host.Start(After(0.1f, 1));
    host.Start(AfterReal(0.1f, 2));
    // Seconds follow the scaled game time and stand still at 0, while RealSeconds run on.
    Time::SetScale(0);
    Play(0.2f);
    EXPECT_THAT(steps, ElementsAre(2));
    Time::SetScale(1);
    Play(0.2f);
    EXPECT_THAT(steps, ElementsAre(2, 1));
}

TEST_F(RoutineTest, EndsWithItsObjectsActivityButNotWithTheComponents)
{
    host.Start(After(0.1f, 1));
    host.SetEnabled(false);
    Play(0.2f);
    EXPECT_THAT(steps, ElementsAre(1));
    host.Start(After(0.1f, 2));
    host.object().SetActive(false);
    // Being active again does not bring the routine back; it ended when the object was switched
    // off.
    host.object().SetActive(true);
    Play(0.2f);
    EXPECT_THAT(steps, ElementsAre(1));
}

TEST_F(RoutineTest, StoppedFromInsideItGoesOnToItsNextWait)
{
    RoutineHandle handle;
    auto self = [](RoutineHandle& handle, std::vector<int>& steps) -> Routine {
        // The handle is assigned only after Start() returns, so the routine must wait once before
        // it may use it to stop itself.
        co_await NextFrame{};
        handle.Stop();
        steps.push_back(1);
        co_await NextFrame{};
        steps.push_back(2);
    };
    handle = host.Start(self(handle, steps));
    Frames(3);
    EXPECT_THAT(steps, ElementsAre(1));
}

TEST_F(RoutineTest, AnErrorEndsOnlyThatRoutineAndIsLogged)
{
    Log::Capture log;
    auto failing = []() -> Routine {
        co_await NextFrame{};
        throw std::runtime_error("no tune");
    };
    // The error arises in the awaited routine and has to pass through this one before it is
    // logged.
    auto around = [&]() -> Routine { co_await failing(); };
    auto asking = []() -> Routine {
        co_await Until{[]() -> bool { throw std::runtime_error("no answer"); }};
    };
    host.Start(around());
    host.Start(asking());
    // Started last and expected to finish, which shows that the two errors leave the other
    // routines of the host alone.
    host.Start(After(0, 1));
    Frames(2);
    EXPECT_TRUE(log.Has("no tune"));
    EXPECT_TRUE(log.Has("no answer"));
    EXPECT_THAT(steps, ElementsAre(1));
}

TEST_F(RoutineTest, AwaitsTheFirstAnswerAndALateOneFallsIntoNothing)
{
    Delegate<const std::string&> whoAnswers;
    auto asking = [&]() -> Routine {
        Answer<std::string> name;
        whoAnswers = name;
        // Adds the length of the answer: 3 for "Ann". The 8 of "Benedict" would show that a later
        // answer got through.
        steps.push_back(int((co_await name).size()));
    };
    host.Start(asking());
    Frames(2);
    EXPECT_THAT(steps, ElementsAre());
    whoAnswers("Ann");
    whoAnswers("Benedict");
    Frames();
    EXPECT_THAT(steps, ElementsAre(3));

    // Stopping takes the routine and its Answer away while whoAnswers is still bound to it; the
    // call below must then do nothing.
    host.Start(asking()).Stop();
    Frames();
    whoAnswers("Too late");
    Frames();
    EXPECT_THAT(steps, ElementsAre(3));
}

// What a compiler would destroy twice can't reach a routine.
static_assert(MustBeKept<std::function<void()>>() && MustBeKept<const Delegate<>&>());
static_assert(!MustBeKept<std::string>() && !MustBeKept<std::vector<Delegate<>>&>());
// A delegate that has a name can be passed on, a temporary one can't, so the caller has to keep it
// in a variable.
static_assert(std::is_convertible_v<Delegate<>&, Kept<Delegate<>>>);
static_assert(!std::is_convertible_v<Delegate<>, Kept<Delegate<>>>);

TEST_F(RoutineTest, SteppedByHandItIgnoresWhatItWaitsFor)
{
    Routine routine = Outer();
    int turns = 0;
    while (routine.Step())
        ++turns;
    // The first step adds 1 and 10, the second 11 and 2. The third adds 3 and reaches the end, so
    // it returns false and is not counted.
    EXPECT_EQ(turns, 2);
    EXPECT_THAT(steps, ElementsAre(1, 10, 11, 2, 3));
}

TEST_F(RoutineTest, ASlotHoldsTheNewestOnly)
{
    RoutineSlot slot;
    slot.Start(&host, After(0.1f, 1));
    slot.Start(&host, After(0.1f, 2));
    Play(0.2f);
    EXPECT_THAT(steps, ElementsAre(2));
    EXPECT_FALSE(slot);

    auto replacing = [&]() -> Routine {
        // The routine replaces itself while the slot is still starting it. The inner start has to
        // win: 3 is added, and 4 is not, because this routine ends at its next wait.
        slot.Start(&host, After(0, 3));
        co_await NextFrame{};
        steps.push_back(4);
    };
    slot.Start(&host, replacing());
    EXPECT_TRUE(slot);
    Frames(3);
    EXPECT_THAT(steps, ElementsAre(2, 3));
}
