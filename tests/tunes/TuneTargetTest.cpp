/*
 * Plays songs and drum beats to a target and checks which of its effects takes them, what the
 * player is told and what the indicator wheel shows. MakeTarget builds the target from JSON, with
 * its effects and its wheel as children, and the tests add settings as pieces of text. Calls on
 * the target answer within the same call, while progress, cooling and the growing of the wheel
 * need Play or Frames. Alerts turns messages about wrong tunes and low levels into a text that can
 * be compared.
 */
#include "tunes/TuneTarget.h"
#include "TuneWorld.h"
#include "core/messages/TuneMessages.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/text/Label.h"
#include "text/settings/SettingsManager.h"
#include "tunes/ImpactTuneEffect.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEffectBlockerZone.h"
#include "tunes/TuneReactorIndicatorWheel.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// Hears what the player is told.
struct Alerts : Component {
    void OnCreate() override
    {
        Messenger::AddListener<NPlayingWrongTune, &Alerts::OnWrongTune>(this);
        Messenger::AddListener<NPlayingInsufficientLevel, &Alerts::OnLowLevel>(this);
    }
    void OnWrongTune(NPlayingWrongTune& message)
    {
        // Tunes are written as their numbers: Lure is 0, Sleep 1 and Scare 2, so "wrong 1 for 0"
        // means Sleep where Lure was awaited. Texts are appended, so a message told twice shows up
        // as a longer text and fails the comparison.
        told += "wrong " + std::to_string(int(message.wrongTune)) + " for " +
                std::to_string(int(message.correctTune));
    }
    void OnLowLevel() { told += "low level"; }
    // Empties the text, so that the next check sees new messages alone.
    std::string Take() { return std::exchange(told, ""); }

    std::string told;
};

class TuneTargetTest : public TuneWorld {
protected:
    /// A target with a wheel and the effects of children: "Lure", "Sleep" and "Scare".
    TuneTarget& MakeTarget(const std::string& target, const std::string& lure = "",
                           const std::string& sleep = "")
    {
        // The text for the target stands before "indicatorWheel" and must end with a comma unless
        // it is empty. The texts for the effects fill their braces alone and must not end with
        // one.
        SceneObject& made = Make((R"({
            "components": {"TuneTarget": {)" +
                                  target + R"("indicatorWheel": "Wheel"}, "BoxCollider": {}},
            "children": [
                {"name": "Lure", "components": {"TuneEffect": {)" +
                                  lure + R"(}}},
                {"name": "Sleep", "components": {"TuneEffect": {)" +
                                  sleep + R"(}}},
                {"name": "Scare", "components": {"ImpactTuneEffect": {"requiredTuneLevel": 1}}},
                {"name": "Wheel",
                 "components": {"TuneReactorIndicatorWheel": {
                    "canvas": "Canvas", "progressBg": "Track", "progressBars": [{"countdown": "Ring", "minMaxFill": [0.25, 0.75]}],
                    "levelObject": "Badge", "levelFill": "Fill", "levelLabel": "Level", "instrumentIcon": "Icon",
                    "drumCircle": "Drum", "beatIndicator": "Beat", "minigameBg": "Tambourine"}},
                 "children": [{"name": "Canvas", "components": {"Canvas": {"mode": "World"}}, "children": [
                    {"name": "Tambourine", "components": {"Image": {}}},
                    {"name": "Track", "components": {"Image": {}}},
                    {"name": "Ring", "components": {"Image": {}}},
                    {"name": "Badge", "components": {"Image": {}}},
                    {"name": "Fill", "components": {"Image": {}}},
                    {"name": "Level", "components": {"Label": {}}},
                    {"name": "Icon", "components": {"Image": {}}},
                    {"name": "Drum", "active": false, "children": [{"name": "Beat"}]}]}]}]})")
                                     .c_str());
        wheel = made.GetInChildren<TuneReactorIndicatorWheel>();
        canvas = made.GetInChildren<Canvas>();
        // The drum circle is found by its place, so "Drum" has to stay the last child of "Canvas".
        drum = canvas->object().children().back();
        return *made.Get<TuneTarget>();
    }

    static constexpr const char* lureOnly = R"("lureReactor": "Lure", )";
    static constexpr const char* lureAndSleep = R"("lureReactor": "Lure", "sleepReactor": "Sleep", )";

    // Looks the name up in the scenes and uses what it finds without a check, so it must be the
    // name of an existing object with a graphic.
    bool IsOn(const char* graphic) const { return Scenes::FindObject(graphic)->Get<Graphic>()->enabled(); }

    TuneEmitter& piper = SceneObject::Create("Piper").Add<TuneEmitter>();
    TuneImpactEmitter& drummer = SceneObject::Create("Drummer").Add<TuneImpactEmitter>();
    Alerts& alerts = SceneObject::Create("Alerts").Add<Alerts>();
    // This and the next two are null until MakeTarget has run, and each call of it points them at
    // the newest target.
    TuneReactorIndicatorWheel* wheel = nullptr;
    Canvas* canvas = nullptr;
    SceneObject* drum = nullptr;
};

TEST_F(TuneTargetTest, EachTuneIsTakenRefusedOrCalledWrong)
{
    // Refusal has several forms. Too low a level and a wrong tune are told, unless the target
    // ignores wrong instruments, the effect doesn't count as active or there is no effect at all.
    // The row with the overridden state shows that a tune can be taken and called wrong at once,
    // hence "wrong 0 for 0".
    struct {
        const char* target;
        const char* lure;
        Tune tune;
        int level;
        bool isTaken;
        const char* told;
    } cases[] = {
        {lureOnly, R"("requiredTuneLevel": 1)", Tune::Lure, 1, true, ""},
        {lureOnly, R"("requiredTuneLevel": 1)", Tune::Lure, 0, false, "low level"},
        {lureOnly, "", Tune::Sleep, 0, false, "wrong 1 for 0"},
        {R"("ignoreWrongInstrument": true, "lureReactor": "Lure", )", "", Tune::Sleep, 0, false, ""},
        {lureOnly, R"("countAsActive": false)", Tune::Sleep, 0, false, ""},
        {lureOnly, R"("overrideIndicator": true, "overrideState": "WrongTune")", Tune::Lure, 0, true,
         "wrong 0 for 0"},
        {"", "", Tune::Lure, 0, false, ""},
    };
    for (const auto& each : cases) {
        TuneTarget& target = MakeTarget(each.target, each.lure);
        bool isTaken = false;
        // The listener refers to a variable of this round, so the target is destroyed before the
        // round ends.
        target.OnEnjoyingMusicStart.Add(&target, [&](Tune) { isTaken = true; });
        target.StartTuneEffect(each.tune, each.level, piper);
        std::string name = std::string(each.target) + each.lure;
        EXPECT_EQ(isTaken, each.isTaken) << name;
        EXPECT_EQ(alerts.Take(), each.told) << name;
        DestroyNow(&target.object());
    }
}

TEST_F(TuneTargetTest, WhatABeginningEmitterTellsTwiceIsHeardOnce)
{
    TuneTarget& target = MakeTarget(lureAndSleep, R"("behaviour": "Instant")");
    int completions = 0;
    target.OnCurrentEffectComplete.Add(&target, [&] { ++completions; });
    target.StartTuneEffect(Tune::Lure, 0, piper);
    // The Instant effect is already complete after the first start. The repeat must neither
    // complete it again nor count as a wrong tune, although Sleep is awaited by now.
    target.StartTuneEffect(Tune::Lure, 0, piper);
    EXPECT_EQ(alerts.Take(), "");
    EXPECT_EQ(completions, 1);
    target.StopTuneEffect(Tune::Lure, piper);
    // After a stop the same call is a new song, and is judged against Sleep.
    target.StartTuneEffect(Tune::Lure, 0, piper);
    EXPECT_EQ(alerts.Take(), "wrong 0 for 1"); // it has had its song
}

TEST_F(TuneTargetTest, CompletionIsToldOnceAfterADrumCameBetween)
{
    TuneTarget& target =
        MakeTarget(R"("lureReactor": "Lure", "scareReactor": "Scare", )", R"("playTime": 1)");
    int completions = 0;
    target.OnCurrentEffectComplete.Add(&target, [&] { ++completions; });
    target.StartTuneEffect(Tune::Lure, 0, piper);
    // The drum comes while the song is still on and turns the target to another effect. No time
    // passes up to the second start of Lure.
    target.TriggerTuneImpact(Tune::Scare, 1, drummer);
    target.StopTuneEffect(Tune::Lure, piper);
    target.StartTuneEffect(Tune::Lure, 0, piper);
    // A little more than the playTime of 1. A target that listened to the Lure effect a second
    // time on returning to it would count two completions.
    Play(1.1f);
    EXPECT_EQ(completions, 1);
}

TEST_F(TuneTargetTest, APulseBelowTheLevelIsRefused)
{
    TuneTarget& target = MakeTarget(R"("scareReactor": "Scare", )");
    target.TriggerTuneImpact(Tune::Scare, 0, drummer);
    EXPECT_EQ(alerts.Take(), "low level");
    target.TriggerTuneImpact(Tune::Scare, 1, drummer);
    // One accepted pulse brings a fifth. The refused one before it added nothing, or this would be
    // more.
    EXPECT_FLOAT_EQ(target.GetActiveEffect()->GetProgress(), 0.2f);
    Frames(2);
    // The drum circle is authored inactive, so it was the pulse that switched it on; two seconds
    // without another one hide it again.
    EXPECT_TRUE(drum->activeSelf());
    EXPECT_NEAR(Scenes::FindObject("Beat")->transform().localScale().x, 0.96f, 0.001f);
    Play(2);
    EXPECT_FALSE(drum->activeSelf());
}

TEST_F(TuneTargetTest, NoMusicIsWrongThatSomebodyInReachHasWaitedFor)
{
    // The drum's trigger has a radius of 5 and no object is given a position, so both listeners
    // are well within reach.
    SceneObject& stones = Make(R"({"children": [
        {"name": "Two Beats", "components": {"SphereCollider": {"radius": 0.1},
            "ImpactCountTuneEffect": {"impactCount": 2}, "TuneTarget": {"scareReactor": "Two Beats"}}},
        {"name": "A Song", "components": {"SphereCollider": {"radius": 0.1},
            "TuneEffect": {}, "TuneTarget": {"lureReactor": "A Song"}}},
        {"name": "Drum", "components": {"SphereCollider": {"isTrigger": true, "radius": 5},
            "TuneImpactEmitter": {"tune": "Scare"}}}]})");
    Frames(3);
    // The first two pulses are what "Two Beats" waits for, so they aren't wrong for "A Song"
    // either. With the count of 2 reached, the third finds nobody but the one waiting for Lure,
    // which gives "wrong 2 for 0".
    for (const char* told : {"", "", "wrong 2 for 0"}) {
        stones.GetInChildren<TuneImpactEmitter>()->EmitPulse(0);
        EXPECT_EQ(alerts.Take(), told);
    }
}

TEST_F(TuneTargetTest, TheWheelFollowsTheProgressAndItsCooling)
{
    TuneTarget& target = MakeTarget(lureOnly, R"("requiredTuneLevel": 2)");
    EXPECT_FALSE(canvas->enabled());
    // Half a second is enough for the wheel to appear and grow to its full size.
    Play(0.5f);
    EXPECT_TRUE(canvas->enabled());
    EXPECT_EQ(canvas->transform().localScale(), Math::one);
    // Levels are shown counted from one, so a required level of 2 reads "3".
    EXPECT_EQ(Scenes::FindObject("Level")->Get<Label>()->text(), "3");
    EXPECT_TRUE(IsOn("Badge") && !IsOn("Track"));

    target.StartTuneEffect(Tune::Lure, 2, piper);
    Play(2.5f);
    EXPECT_TRUE(IsOn("Track") && !IsOn("Badge"));
    auto& ring = *Scenes::FindObject("Ring")->Get<Image>();
    // The fill runs from 0.25 to 0.75, so half the progress gives 0.25 + 0.5 * 0.5 = 0.5.
    EXPECT_NEAR(ring.fillAmount(), 0.5f, 0.003f);
    target.StopTuneEffect(Tune::Lure, piper);
    Play(1.5f);
    // A fill of 0.35 is a progress of 0.2, so 1.5 seconds of cooling took 0.3, a fifth each
    // second. The rest is gone after one more second, and the track with it.
    EXPECT_NEAR(ring.fillAmount(), 0.35f, 0.003f);
    Play(1.1f);
    EXPECT_FALSE(IsOn("Track"));

    target.GetActiveEffect()->SetReacting(false);
    Play(0.2f);
    EXPECT_TRUE(canvas->enabled()); // shrinking
    Play(0.2f);
    EXPECT_FALSE(canvas->enabled());
}

TEST_F(TuneTargetTest, TheWheelTellsOfARhythmGameUntilItIsWon)
{
    MakeTarget(lureOnly, R"("beatsAndDots": "Song")");
    SettingsManager::Initialise();
    // The order matters: the loop ends with the game not skipped, so that below only the solved
    // puzzle can hide the tambourine.
    for (bool skips : {true, false}) {
        SettingsManager::skipMusicGame = skips;
        Frames();
        EXPECT_EQ(IsOn("Tambourine"), !skips);
    }
    // The effect names the same "Song" asset, so solving it here reaches the wheel.
    Assets::Load<MinigameBeatsAndDots>("Song")->SetPuzzleComplete(true);
    Frames();
    EXPECT_FALSE(IsOn("Tambourine"));
}

TEST_F(TuneTargetTest, AWheelSwitchedOffWhileItGrowsIsWholeAfterwards)
{
    MakeTarget(lureOnly);
    Play(0.1f);
    // A tenth of a second is too short to finish growing, so the wheel is cut off at a partial
    // size and must not keep it.
    wheel->object().SetActive(false);
    Frames();
    wheel->object().SetActive(true);
    Play(0.5f);
    EXPECT_EQ(canvas->transform().localScale(), Math::one);
}

TEST_F(TuneTargetTest, ABlockerZoneKeepsMusicOut)
{
    TuneTarget& target = MakeTarget(lureOnly);
    SceneObject& zone =
        Make(R"({"components": {"BoxCollider": {"isTrigger": true}, "TuneEffectBlockerZone": {}}})");
    // Without the zone the wheel would be visible by now, as in the test of its progress.
    Play(0.5f);
    EXPECT_FALSE(canvas->enabled());
    Heard heard;
    heard.Note(target.OnStartTuneEffect(), "start");
    target.StartTuneEffect(Tune::Lure, 0, piper);
    EXPECT_THAT(heard, IsEmpty());
    // The same target works again once the zone is off, so the silence before came from the zone.
    zone.SetActive(false);
    Play(0.5f);
    EXPECT_TRUE(canvas->enabled());
    target.StartTuneEffect(Tune::Lure, 0, piper);
    EXPECT_THAT(heard, ElementsAre("start"));
}
