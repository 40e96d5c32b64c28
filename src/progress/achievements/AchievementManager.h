#pragma once

#include "core/bus/Messenger.h"
#include "engine/assets/Asset.h"
#include "engine/json/Json.h"
#include "progress/achievements/AchievementNames.h"
#include "text/localisation/LocalisedText.h"

#include <functional>
#include <memory>
#include <vector>

class Sprite;

/// Something to be proud of, and how far the player is with it in his present game. Its texts have the keys
/// ACHIEVEMENT_GETFULLSTAMINA_TITLE and ACHIEVEMENT_GETFULLSTAMINA_DESCRIPTION.
struct Achievement {
    AchievementNames::AchievementEnum title = AchievementNames::None;
    int neededValue = 1;
    bool displayAsPercentage = false;
    int points = 10;
    bool secret = false; // what it is isn't told before the player has begun with it

    std::string statsId = "newStats"; // what platforms may call it
    std::string xboxAchievementId = "0";
    std::string iconPath; // a picture among the resources, for when it is complete

    int value = 0;

    bool completed() const { return value >= neededValue; }

    /// None: the usual one.
    Sprite* icon() const;
    /// As resources are called, also where it stands as a file of the folder from which they once came.
    std::string trimmedIconPath() const;

    // As the player may read them now.
    LocalisedText titleText() const { return Text("_TITLE"); }
    LocalisedText descriptionText() const { return Text("_DESCRIPTION"); }

private:
    LocalisedText Text(const char* ending) const;
};

/// The achievements of the tale are there.
struct NAchievementReady : IMessage {};

/// The player has come nearer to an achievement, by that much.
struct NAchievementValueChanged : IMessage {
    const Achievement* achievement = nullptr;
    int amount = 0;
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

/// For a platform that counts achievements in a way of its own. This build has none.
class BaseAchieveHandler {
public:
    virtual ~BaseAchieveHandler() = default;
    virtual void Init() = 0;
    virtual void CheckAchieved(const Achievement& achievement) = 0;
    virtual void UpdateAchievement(const Achievement& achievement) = 0;
    virtual void ResetAllStats() = 0;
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
    /// By its number, or also by the one that it has on an Xbox.
    static const Achievement* GetAchievement(int id, bool useXboxId);

    // What is complete stays so.
    static void Increment(Name title, int amount);
    static void SetValue(Name title, int value, bool secret = false);
    /// Except by these.
    static void Decrease(Name title, int amount);
    /// It can be won again: from the beginning, or by its last step.
    static void Revoke(Name title, bool resetValue);
    static void Unhide(Name title);

    /// The points of all that is complete.
    static int GetAchievementScore();
    /// Asks the platform. Answers false when it can't say.
    static void CheckAchieved(Name title, const std::function<void(bool)>& callback);

    /// Begins with the handler, and ends the one before.
    static void SetHandler(std::unique_ptr<BaseAchieveHandler> handler);
    /// Only with a handler: the platform forgets all that was achieved.
    static void ResetAllStats();

    // The record "achievement".
    static void Save(Json data);
    static void Load(const Json& data);
};
