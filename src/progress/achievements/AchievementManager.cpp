/*
 * Holds the run's achievements in one state: the list as authored, and a copy that carries the
 * player's values. Initialise fills both and has to come before Load, which begins again from the
 * authored list. Increment and SetValue pass through Set, which clamps the value, sends the
 * messages and calls Report when one is completed. Report hands complete ones to the platform with
 * a single request open at a time, and each answer calls it again for the next.
 */
#include "progress/achievements/AchievementManager.h"

#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/text/Strings.h"
#include "platform/BasePlatformSDK.h"
#include "platform/Platform.h"
#include "text/localisation/LocalisationHelper.h"

#include <algorithm>
#include <set>

RECORD(Achievement)
    .field("title", &Achievement::title)
    .field("neededValue", &Achievement::neededValue)
    .field("displayAsPercentage", &Achievement::displayAsPercentage)
    .field("points", &Achievement::points)
    .field("secret", &Achievement::secret)
    .field("statsId", &Achievement::statsId)
    .field("xboxAchievementId", &Achievement::xboxAchievementId)
    .field("iconPath", &Achievement::iconPath);

ASSET(AchievementCollection)
    .field("AchievementList", &AchievementCollection::AchievementList)
    .check(&AchievementCollection::Check);

struct AchievementState {
    std::vector<Achievement> authored;
    std::vector<Achievement> achievements; // the same, as far as the player is
    std::vector<Json> unread;              // what the save has of others, which the tale may have again

    std::unique_ptr<BaseAchieveHandler> handler; // may be none
    Ref<BasePlatformSDK> platform;
    std::set<AchievementNames::AchievementEnum> told; // to it since the last sign-in
    RequestRef<> report;                              // that it has to answer before it hears the next
};

static PerRun<AchievementState> state;

std::string AchievementNames::Id(AchievementEnum achievement)
{
    return achievement == None ? "" : NameOf(achievement);
}

// ---- What there is ----

LocalisedText Achievement::Text(const char* ending) const
{
    // Secret ones share one pair of keys, such as ACHIEVEMENT_SECRET_TITLE, so the text gives
    // nothing away until the flag is cleared.
    std::string name =
        secret ? "SECRET" : LocalisationHelper::GenerateLocalisationPrefixId(AchievementNames::Id(title));
    return LocalisedText("ACHIEVEMENT_" + name + ending);
}

std::string Achievement::trimmedIconPath() const
{
    std::string path = iconPath;
    // A path like Scripts/Dunsgard/VXAchievements/Resources/Icons/Bee.png becomes Icons/Bee; one
    // that is already short passes unchanged.
    for (const char* part : {"Scripts/Dunsgard/VXAchievements/Resources/", ".png", ".jpeg"})
        path = Replaced(path, part, "");
    return path;
}

Sprite* Achievement::icon() const
{
    return iconPath.empty() ? nullptr : Assets::LoadResource<Sprite>(trimmedIconPath());
}

AchievementCollection* AchievementCollection::Load()
{
    for (const char* path : {"JSON/Achievements", "JSON/Default-Achievements"})
        if (Assets::Exists("resources/" + std::string(path)))
            return Assets::LoadResource<AchievementCollection>(path);
    return nullptr;
}

bool AchievementCollection::Has(AchievementNames::AchievementEnum title) const
{
    return std::any_of(AchievementList.begin(), AchievementList.end(),
                       [=](const Achievement& each) { return each.title == title; });
}

void AchievementCollection::Check(FieldReader& reader) const
{
    std::set<AchievementNames::AchievementEnum> titles;
    for (size_t i = 0; i < AchievementList.size(); ++i) {
        FieldReader::Part part(reader, "AchievementList");
        FieldReader::Part index(reader, i);
        Achievement shown = AchievementList[i];
        if (shown.title == AchievementNames::None || !titles.insert(shown.title).second)
            reader.Problem("needs a title that no other has");
        // The value starts at 0 and counts as complete once it is no less than neededValue. Set
        // also clamps between 0 and neededValue, which needs an upper end that isn't negative.
        if (shown.neededValue < 1)
            reader.Problem("is complete from the beginning");
        if (!shown.iconPath.empty() && !Assets::Exists("resources/" + shown.trimmedIconPath()))
            reader.Problem("there is no icon \"" + shown.iconPath + "\"");
        // A secret one needs both the shared secret texts and its own, which are shown once it is
        // revealed.
        for (bool isSecret : {shown.secret, false}) {
            shown.secret = isSecret;
            for (const LocalisedText& text : {shown.titleText(), shown.descriptionText()})
                if (!text.hasValue())
                    reader.Problem("there is no text \"" + text.id() + "\"");
        }
    }
}

void AchievementManager::Initialise(const AchievementCollection& collection)
{
    // A second call would wipe the player's values, as both lists are replaced below.
    if (!state->authored.empty())
        return;
    state->authored = state->achievements = collection.AchievementList;
    Messenger::Dispatch(NAchievementReady{});
}

const std::vector<Achievement>& AchievementManager::all()
{
    return state->achievements;
}

// The pointer leads into the list itself, so changes through it count at once. It must not be kept
// over Load, which replaces the list.
static Achievement* Find(AchievementNames::AchievementEnum title)
{
    auto& all = state->achievements;
    auto found =
        std::find_if(all.begin(), all.end(), [=](const Achievement& each) { return each.title == title; });
    return found == all.end() ? nullptr : &*found;
}

static Achievement* FindOrWarn(AchievementNames::AchievementEnum title)
{
    Achievement* found = Find(title);
    if (!found && title != AchievementNames::None)
        Log::Warning("Achievement \"" + AchievementNames::Id(title) + "\" doesn't exist!");
    return found;
}

const Achievement* AchievementManager::GetAchievement(Name title)
{
    return FindOrWarn(title);
}

const Achievement* AchievementManager::GetAchievement(int id, bool useXboxId)
{
    for (const Achievement& each : state->achievements)
        if (int(each.title) == id || (useXboxId && each.xboxAchievementId == std::to_string(id)))
            return &each;
    Log::Warning("Achievement " + std::to_string(id) + " doesn't exist!");
    return nullptr;
}

// ---- The platform ----

static void ReportAgain(const BasePlatformSDK::User& from, const BasePlatformSDK::User& to);

/// Tells it of the next one that it hasn't heard of.
static void Report()
{
    BasePlatformSDK* sdk = Platform::SDK();
    if (!sdk || !sdk->AreFeaturesSupported(PlatformFeature::Achievements))
        return;
    // Compared so that ReportAgain is added when the platform is a new one, not at every report.
    if (state->platform != sdk) {
        state->platform = sdk;
        sdk->onUserChange.Add(ReportAgain);
    }
    for (const Achievement& each : state->achievements) {
        // Asked anew for each achievement, since the request sent just before may be open still or
        // answered already. With A and B complete, A is sent and B waits here; A's answer calls
        // Report, which finds A in told and sends B.
        if (state->report && !state->report->isCompleted())
            return;
        // The order matters: only a complete one may be put into told, and insert fails for one
        // that is there already.
        if (!each.completed() || !state->told.insert(each.title).second)
            continue;
        state->report = sdk->SetAchievementProgress(AchievementNames::Id(each.title), 1);
        state->report->onComplete.Add(Report);
    }
}

static void ReportAgain(const BasePlatformSDK::User&, const BasePlatformSDK::User& to)
{
    if (!to)
        return;
    // What was told went to the user before. If a request is still open, Report stops at once, and
    // the answer to that request goes on with the cleared set.
    state->told.clear();
    Report();
}

void AchievementManager::SetHandler(std::unique_ptr<BaseAchieveHandler> handler)
{
    state->handler = std::move(handler);
    if (state->handler)
        state->handler->Init();
}

void AchievementManager::ResetAllStats()
{
    if (!state->handler)
        return;
    state->handler->ResetAllStats();
    if (BasePlatformSDK* sdk = Platform::SDK())
        for (const Achievement& each : state->achievements)
            sdk->LockAchievement(AchievementNames::Id(each.title));
}

void AchievementManager::CheckAchieved(Name title, const std::function<void(bool)>& callback)
{
    BasePlatformSDK* sdk = Platform::SDK();
    if (!sdk || title == AchievementNames::None)
        return callback(false);
    RequestRef<bool> check = sdk->IsAchievementUnlocked(AchievementNames::Id(title));
    auto answer = [callback, check = check.get()] {
        callback(check->state() == AsyncRequestState::Success && check->result());
    };
    // A request can come back already answered, so the callback may run before this method
    // returns.
    if (check->isCompleted())
        answer();
    else
        check->onComplete.Add(nullptr, answer);
}

// ---- Progress ----

static void Set(Achievement& achievement, int value, bool secret)
{
    // A complete one keeps its value and its secret flag, so it isn't gifted a second time unless
    // its value has been lowered in between.
    if (achievement.completed())
        return;
    // With 7 of 8, adding 3 stores 8, and the message tells of 1, not 3. A lower value is stored
    // too, but without a message.
    int before = std::exchange(achievement.value, std::clamp(value, 0, achievement.neededValue));
    achievement.secret = secret;
    if (achievement.value > before)
        Messenger::Dispatch(
            NAchievementValueChanged{.achievement = &achievement, .amount = achievement.value - before});
    if (!achievement.completed())
        return;
    Report();
    Messenger::Dispatch(NAchievementGifted{.achievement = &achievement});
}

void AchievementManager::Increment(Name title, int amount)
{
    // Passing false reveals a secret achievement with its first step.
    if (Achievement* achievement = FindOrWarn(title))
        Set(*achievement, achievement->value + amount, false);
}

void AchievementManager::SetValue(Name title, int value, bool secret)
{
    if (Achievement* achievement = FindOrWarn(title))
        Set(*achievement, value, secret);
}

void AchievementManager::Decrease(Name title, int amount)
{
    // Goes past Set, which would refuse a complete one; no message is sent.
    if (Achievement* achievement = FindOrWarn(title))
        achievement->value = std::clamp(achievement->value - amount, 0, achievement->neededValue);
}

void AchievementManager::Revoke(Name title, bool resetValue)
{
    Achievement* achievement = FindOrWarn(title);
    if (!achievement)
        return;
    // A complete one with 8 needed falls to 7, while one at 3 stays at 3.
    achievement->value = resetValue ? 0 : std::min(achievement->value, achievement->neededValue - 1);
    // Without this the platform would not hear of it when it is completed again before the next
    // sign-in.
    state->told.erase(title);
}

void AchievementManager::Unhide(Name title)
{
    if (Achievement* achievement = FindOrWarn(title))
        achievement->secret = false;
}

int AchievementManager::GetAchievementScore()
{
    int score = 0;
    for (const Achievement& each : state->achievements)
        score += each.completed() ? each.points : 0;
    return score;
}

// ---- Saving ----

void AchievementManager::Save(Json data)
{
    for (const Achievement& each : state->achievements) {
        Json record = Json::Object();
        record.Set("id", int(each.title));
        record.Set("value", each.value);
        record.Set("secret", each.secret);
        data.Add(record);
    }
    for (const Json& record : state->unread)
        data.Add(record);
}

void AchievementManager::Load(const Json& data)
{
    // What has no record in the save thereby begins afresh, rather than keeping the value from the
    // game played before.
    state->achievements = state->authored;
    state->unread.clear();
    for (const Json& record : data.items()) {
        ImmutableJSONSaveData values(record); // which tells of damage
        AchievementNames::AchievementEnum title{record["id"].AsInt(-1)};
        if (Achievement* achievement = Find(title)) {
            // Clamped to what is needed now: a saved 8 becomes 5 if the tale asks for only 5.
            achievement->value = std::clamp(values.GetInt("value"), 0, achievement->neededValue);
            achievement->secret = values.GetBool("secret");
        } else if (!AchievementNames::Id(title).empty()) {
            state->unread.push_back(record);
        } else if (!record["id"].isNumber()) {
            // A number without a name is dropped silently; only a record whose id is no number
            // counts as damage.
            PersistentDataManager::ReportDamage("an achievement is none");
        }
    }
    // Loaded values don't pass through Set, so those complete in the save reach the platform from
    // here, without messages in the game.
    Report();
}

// ---- In the scenes ----

/// Brings the achievements of the tale into the game.
struct AchievementLoader : Component {
    void OnCreate() override
    {
        if (AchievementCollection* tale = AchievementCollection::Load())
            AchievementManager::Initialise(*tale);
    }
};

COMPONENT(AchievementLoader);
