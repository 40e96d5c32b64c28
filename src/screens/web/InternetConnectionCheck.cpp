/*
 * Finds out whether the internet can be reached, with routines that share one state per run. A
 * request first waits for a check under way, then marks itself as the running one. It goes through
 * the delay, the network's state, a recent success and up to two sites, and hands the result to
 * its callback. A second routine makes such a request each minute and dispatches the result as a
 * message.
 */
#include "screens/web/InternetConnectionCheck.h"

#include "core/lifetime/RoutineHelper.h"
#include "engine/run/Answer.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/web/WebRequest.h"
#include "levels/screens/UIController.h"

static constexpr float longestAnswer = 4; // seconds for each site

struct CheckState {
    InternetConnectionCheck::Settings settings;
    bool isChecking = false;
    double startedChecking = 0;         // in real time
    double lastInternetConfirmTime = 0; // in game time; 0 for never
    RoutineHandle tester;
};

static PerRun<CheckState> state;

InternetConnectionCheck::Settings& InternetConnectionCheck::settings()
{
    return state->settings;
}

/// One that takes longer doesn't hold up others.
static bool IsCheckingSince(double seconds)
{
    return state->isChecking && Time::realNow() - state->startedChecking < seconds;
}

static bool IsConfirmed()
{
    // Without the test for 0, a game 5 s old would count as confirmed, since 5 - 0 is below the
    // default 10.
    return state->lastInternetConfirmTime != 0 &&
           Time::now() - state->lastInternetConfirmTime < state->settings.stayConfirmedForSeconds;
}

/// Leaves in `answers` whether the site does.
static Routine Probe(std::string server, bool& answers)
{
    Answer<WebResponse> response;
    // The frame's number keeps caches from answering.
    WebRequest::Get(server + "?" + std::to_string(Time::frame()), response, longestAnswer);
    answers = (co_await response).success();
}

static Routine Check(bool force, float delay, bool& hasInternet)
{
    if (state->settings.simulateLoss) {
        co_await Seconds{6};
        co_return;
    }
    if (delay > 0)
        co_await Seconds{delay};
    if (!WebRequest::isNetworkReachable())
        co_return;
    if (!force && IsConfirmed()) {
        hasInternet = true;
        co_return;
    }
    co_await Probe(state->settings.primaryTestServer, hasInternet);
    if (!hasInternet && WebRequest::isNetworkReachable())
        co_await Probe(state->settings.secondaryTestServer, hasInternet);
    // Only an answer from a site renews the time. The early return on a recent success leaves it
    // alone, so repeated requests can't stretch one confirmation.
    if (hasInternet)
        state->lastInternetConfirmTime = Time::now();
}

static Routine RequireInternetRoutine(Kept<Delegate<bool>> callback, bool force, float delay)
{
    double asked = Time::realNow();
    // Nothing suspends between the end of this wait and the setting of `isChecking`, so of several
    // waiting requests the first to resume goes ahead and the others keep waiting.
    while (IsCheckingSince(5))
        co_await NextFrame{};
    state->isChecking = true;
    state->startedChecking = Time::realNow();
    bool hasInternet = false;
    // Time spent waiting counts towards the delay: of 3 s, 2 s of waiting leave 1; after 4 s the
    // rest is -1 and is skipped.
    co_await Check(force, delay - float(Time::realNow() - asked), hasInternet);
    state->isChecking = false;
    (*callback)(hasInternet);
}

void InternetConnectionCheck::RequireInternet(Delegate<bool> callback, bool force, float delay)
{
    RoutineHelper::instance().Start(RequireInternetRoutine(callback, force, delay));
}

static Routine RequireContinuousInternet()
{
    co_await Seconds{state->settings.stayConfirmedForSeconds};
    co_await Until{[] { return UIController::hasInstance(); }}; // somebody has to show it
    while (true) {
        while (IsCheckingSince(10))
            co_await NextFrame{};
        InternetConnectionCheck::RequireInternet(
            {nullptr, [](bool hasInternet) {
                 Messenger::Dispatch(NInternetConnectionChanged{.hasInternet = hasInternet});
             }});
        co_await Seconds{60};
    }
}

void InternetConnectionCheck::InitContinuousConnectionTester()
{
    // Calling this again while the loop runs changes nothing, so there are never two loops
    // dispatching.
    if (!state->tester.running())
        state->tester = RoutineHelper::instance().Start(RequireContinuousInternet());
}
