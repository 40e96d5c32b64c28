#pragma once

#include "core/bus/Messenger.h"
#include "engine/assets/Asset.h"
#include "engine/json/Json.h"
#include "progress/achievements/AchievementNames.h"
#include "text/localisation/LocalisedText.h"

#include <functional>
#include <vector>

/// Something to be proud of, and how far the player is with it in his present game. Its texts have the keys
/// ACHIEVEMENT_GETFULLSTAMINA_TITLE and ACHIEVEMENT_GETFULLSTAMINA_DESCRIPTION.
struct Achievement {
    AchievementNames::AchievementEnum title = AchievementNames::None;
    int neededValue = 1;
    bool displayAsPercentage = false;
    int points = 10;
    bool secret = false; // what it is isn't told before the player has begun with it

    int value = 0;

    bool completed() const { return value >= neededValue; }

    // As the player may read them now.
    LocalisedText titleText() const { return Text("_TITLE"); }
    LocalisedText descriptionText() const { return Text("_DESCRIPTION"); }

private:
    LocalisedText Text(const char* ending) const;
};

/// An achievement has just been completed.
struct NAchievementGifted : IMessage {
    const Achievement* achievement = nullptr;
};

/// The achievements that this tale can give, in the order in which players see them.
class AchievementCollection : public Asset {
public:
    /// None without content.
    static AchievementCollection* Load();

    std::vector<Achievement> AchievementList;

    bool Has(AchievementNames::AchievementEnum title) const;

private:
    friend struct Description<AchievementCollection>;
    void Check(FieldReader& reader) const;
};

/// What the player has achieved. Each game has its own progress, in its save; the platform hears of what is complete,
/// one at a time, and again after every sign-in, so that whoever was offline gets it, too.
class AchievementManager {
public:
    using Name = AchievementNames::AchievementEnum;

    /// Begins with these. Only the first call counts.
    static void Initialise(const AchievementCollection& collection);

    static const std::vector<Achievement>& all();
    /// None, and a warning, when the tale doesn't have it.
    static const Achievement* GetAchievement(Name title);

    // What is complete stays so.
    static void Increment(Name title, int amount);
    static void SetValue(Name title, int value, bool secret = false);
    /// Except by this.
    static void Decrease(Name title, int amount);
    static void Unhide(Name title);

    /// The points of all that is complete.
    static int GetAchievementScore();
    /// Asks the platform. Answers false when it can't say.
    static void CheckAchieved(Name title, const std::function<void(bool)>& callback);

    // The record "achievement".
    static void Save(Json data);
    static void Load(const Json& data);
};
