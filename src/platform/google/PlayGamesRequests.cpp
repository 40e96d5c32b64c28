/*
 * Builds the requests for achievements and leaderboards. Where a key of the game has to become an
 * ID of the service, that happens at once, and a missing one fails the request before it starts;
 * `ask` holds the rest of the work until then. The check for unlocked achievements reads the
 * stored progress instead of calling the service, and reporting progress keeps that storage up to
 * date. Answers of the service pass through `WhileRunning`, so those that come too late are
 * ignored.
 */
#include "platform/google/PlayGamesRequests.h"

#include "engine/run/Log.h"

#include <algorithm>
#include <cmath>
#include <ctime>

/// Begins with `ask`, unless it has failed before that.
template <class T>
class ServiceRequest : public AsyncRequest<T> {
public:
    explicit ServiceRequest(float timeout = 0) { this->_timeout = timeout; }

    // Gets the request as an argument: a shared pointer to it, captured in here, would make the
    // request own itself and never be freed.
    std::function<void(ServiceRequest& request)> ask;

private:
    void OnStarted() override { ask(*this); }
};

static constexpr float patience = 10; // seconds

RequestRef<bool> GooglePlayGamesAchievementUnlockedCheck(const PlayGamesContext& context,
                                                         std::span<const AchievementID> keys)
{
    auto request = std::make_shared<ServiceRequest<bool>>(patience);
    if (!context.achievements)
        request->Fail("Achievement storage missing.");
    const AchievementDatabase* database = context.settings ? context.settings->shared.achievements : nullptr;
    if (!database) {
        request->Fail("Achievement database missing.");
        return request;
    }
    std::vector<std::string> ids;
    // Keys without an ID are passed over: of three keys with one unknown, the other two decide.
    for (const AchievementID& key : keys)
        if (const std::string& id = (*database)[key].googlePlayGamesAPI; !id.empty())
            ids.push_back(id);
    // Needed because `std::all_of` is true for an empty list, which would report unknown
    // achievements as unlocked.
    if (ids.empty())
        request->Fail("Requested achievements not found in achievement database.");
    // Takes copies, since the caller's span may be gone when the request starts.
    request->ask = [ids, storage = context.achievements](ServiceRequest<bool>& request) {
        request.Success(std::all_of(ids.begin(), ids.end(), [&](const std::string& id) {
            return storage->IsAchievementCompleted(id);
        }));
    };
    return request;
}

RequestRef<bool> GooglePlayGamesSetAchievementProgress(const PlayGamesContext& context,
                                                       const AchievementID& key, float progress)
{
    auto request = std::make_shared<ServiceRequest<bool>>(patience);
    const AchievementDatabase* database = context.settings ? context.settings->shared.achievements : nullptr;
    std::string id = database ? (*database)[key].googlePlayGamesAPI : "";
    if (!database)
        request->Fail("Achievement Database missing.");
    else if (id.empty())
        request->Fail("Achievement key invalid (" + key.ToText() + ").");
    // Turns a fraction into whole percent from 0 to 100: 0.126 gives 13, 0.996 gives 100, 1.2 is
    // cut to 100 and -0.1 raised to 0.
    float percent = std::clamp(std::nearbyint(progress * 100), 0.0f, 100.0f);
    request->ask = [=](ServiceRequest<bool>& request) {
        // The bare reference to `request` stays valid because `WhileRunning` holds the request
        // until the answer.
        context.client.ReportProgress(id, percent, WhileRunning(request, [=, &request](bool isReported) {
                                          Log::Info(isReported ? "reportResultTrue" : "reportResultFalse");
                                          if (!isReported)
                                              return request.Fail("Failed to report achievement (" + id +
                                                                  ").");
                                          // Stored only after the service has agreed, so that a
                                          // later check sees the new value without another fetch.
                                          // Without a storage the report still counts.
                                          if (context.achievements)
                                              context.achievements->data[id] = percent;
                                          request.Success(true);
                                      }));
    };
    return request;
}

RequestRef<> GooglePlayGamesShowAchievementUIRequest(const PlayGamesContext& context)
{
    auto request = std::make_shared<ServiceRequest<void>>();
    // Refers to the service itself and not to `context`, which may be gone when the request runs.
    request->ask = [&client = context.client](ServiceRequest<void>& request) {
        client.ShowAchievementsUI();
        request.Success();
    };
    return request;
}

// ---- Leaderboards ----

/// The service's name for a leaderboard. The request fails where there is none, or nobody to ask for.
static std::string LeaderboardId(const PlayGamesContext& context, const StatID& key, AsyncRequest<>& request)
{
    if (!context.user)
        request.Fail("User not logged in.");
    const LeaderboardsDatabase* database = context.settings ? context.settings->shared.leaderboards : nullptr;
    std::string id = database ? (*database)[key].googlePlayGamesAPI : "";
    if (id.empty())
        request.Fail("Leaderboard " + key.id + " not found in leaderboards database");
    // May be empty after a failure. The callers set `ask` all the same, as a failed request
    // doesn't run it.
    return id;
}

static std::string TextOf(std::chrono::system_clock::time_point date)
{
    char text[64];
    std::time_t time = std::chrono::system_clock::to_time_t(date);
    // Uses the phone's time zone and the C locale that is set: with the default locale and UTC,
    // the epoch gives `Thu Jan  1 00:00:00 1970`.
    std::strftime(text, sizeof text, "%c", std::localtime(&time));
    return text;
}

RequestRef<Leaderboard> GetLeaderboardRequest(const PlayGamesContext& context, const StatID& key)
{
    auto request = std::make_shared<ServiceRequest<Leaderboard>>();
    std::string id = LeaderboardId(context, key, *request);
    request->ask = [id, &client = context.client](ServiceRequest<Leaderboard>& request) {
        using Scores = std::vector<IPlayGamesClient::Score>;
        client.LoadScores(
            id, WhileRunning(request, [id, &request](bool isLoaded, const Scores& scores) {
                if (!isLoaded)
                    return request.Fail("Could not get leaderboard with ID: " + id);
                Leaderboard leaderboard{.id = id,
                                        .columns = {{"Score", LeaderboardColumn::Type::Integer},
                                                    {"Date", LeaderboardColumn::Type::Time}}};
                // The texts of a row follow the order of the columns above, score before date.
                for (const IPlayGamesClient::Score& each : scores)
                    leaderboard.rows.push_back(
                        {each.userId, each.rank, {std::to_string(each.value), TextOf(each.date)}});
                request.Success(leaderboard);
            }));
    };
    return request;
}

RequestRef<> SetStatRequest(const PlayGamesContext& context, const StatID& key, int64_t value)
{
    auto request = std::make_shared<ServiceRequest<void>>();
    std::string id = LeaderboardId(context, key, *request);
    // Copies `value` and `id`, as this runs after the function has returned.
    request->ask = [=, &client = context.client](ServiceRequest<void>& request) {
        client.ReportScore(value, id, WhileRunning(request, [id, &request](bool isReported) {
                               if (isReported)
                                   request.Success();
                               else
                                   request.Fail("Failed to update leaderboard with id " + id + ".");
                           }));
    };
    return request;
}
