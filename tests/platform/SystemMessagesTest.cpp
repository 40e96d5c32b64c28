/*
 * Checks the queue of system messages and the conditions that switch scene objects on and off. A
 * messenger that writes text instead of drawing is created from a template named in the settings,
 * and its record shows which messages appeared, in which order, and how they left. The conditions
 * are tried one after another in small scenes on the Android SDK.
 */
#include "engine/Authored.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Time.h"
#include "platform/AndroidPlatformSDK.h"
#include "platform/NoopPlatformSDK.h"
#include "platform/Platform.h"
#include "platform/PlatformSettings.h"
#include "platform/PlatformWorld.h"
#include "platform/SystemMessenger.h"

/// Writes down what players would see.
struct Paper : PlatformSystemMessengerBase {
    void OnShowOverlay(const std::string& message) override { seen += message + "."; }
    void OnDiscardOverlay() override { seen += "gone."; }
    void OnShowConfirm(const std::string& message, const std::string& text, Button) override
    {
        seen += message + "[" + text + "].";
    }
    void OnShowPrompt(const std::string& message, const std::string& yes, const std::string& no, Button,
                      Button) override
    {
        seen += message + "[" + yes + "|" + no + "].";
    }
    void OnDiscardMessage(const std::string&) override { seen += "discarded."; }
    bool IsReadyToShowMessage() const override { return isReady; }

    using PlatformSystemMessengerBase::OnPrimaryButtonClick;
    using PlatformSystemMessengerBase::OnSecondaryButtonClick;
    // Returns the record and empties it, so each check covers only what happened since the one
    // before.
    std::string Seen() { return std::exchange(seen, ""); }

    std::string seen;
    bool isReady = true;
};
COMPONENT(Paper);

struct Words : ILocalisationService {
    Language DefaultLanguage() const override { return Language::Danish; }
    bool IsLanguageSupported(Language) const override { return true; }
    // The added mark shows that the text really went through this service. The form with a
    // language leaves it out, so the two can be told apart.
    std::string Translate(const TextID& text) const override { return text.id + "!"; }
    std::string Translate(const TextID& text, Language) const override { return text.id; }
};
RECORD(Words).base<ILocalisationService>();

TEST_F(PlatformTest, MessagesOfTheSystemComeOneAtATime)
{
    Author({{"Settings.asset.json", R"({"type": "PlatformSettings", "shared": {
                "systemMessengerTemplate": "asset:Paper", "localisationServiceType": {"type": "Words"}}})"},
            {"Paper.template.json", R"({"components": {"Paper": {}}})"}});
    // The messenger comes from the settings given to Init, so there is none before it.
    EXPECT_EQ(Platform::Messenger(), nullptr);
    Platform::RegisterPlatformSDK<NoopPlatformSDK>();
    Platform::Init(Assets::Load<PlatformSettings>("Settings"));
    EXPECT_EQ(Platform::Localisation()->Translate("saving"), "saving!");

    auto& paper = static_cast<Paper&>(*Platform::Messenger());
    std::string answers;
    // Messages have to time out even while the game is paused, so game time is stopped for the
    // whole test.
    Time::SetScale(0);
    paper.isReady = false;
    paper.ShowOverlay("saving", 1);
    // The same overlay asked for twice is shown once.
    paper.ShowOverlay("saving", 5);
    paper.ShowConfirm("full", "ok", [&] { answers += "ok "; });
    paper.ShowPrompt("leave", "yes", "no", [&](bool leaves) { answers += leaves ? "yes " : "no "; });
    // While the messenger is not ready, messages wait in the queue and none is lost.
    Frames();
    EXPECT_EQ(paper.Seen(), "");
    paper.isReady = true;
    Play(0.8f);
    // Asking again for the visible overlay restarts its time: 0.8 + 1 = 1.8 s. It is therefore
    // still there at 1.6 s and gone at 2.0 s, when the next message follows.
    paper.ShowOverlay("saving", 1); // stays longer
    Play(0.8f);
    EXPECT_EQ(paper.Seen(), "saving.");
    EXPECT_TRUE(paper.IsShowingMessage());
    Play(0.4f);
    EXPECT_EQ(paper.Seen(), "gone.full[ok].");
    // An overlay with the text of the visible confirm is a message of its own. It waits behind the
    // prompt and appears last.
    paper.ShowOverlay("full", 1);
    paper.OnPrimaryButtonClick();
    Frames();
    EXPECT_EQ(paper.Seen(), "leave[yes|no].");
    paper.OnSecondaryButtonClick();
    // The first click has answered the prompt, so the second must not call the callback again: "no
    // " is in the answers once.
    paper.OnSecondaryButtonClick();
    EXPECT_EQ(answers, "ok no ");
    Frames();
    // "saving" left long ago, so discarding it does nothing. "full" is the visible overlay and
    // goes through OnDiscardMessage, not through the "gone." of one whose time is up.
    paper.Discard("saving");
    paper.Discard("full");
    EXPECT_EQ(paper.Seen(), "full.discarded.");
    EXPECT_FALSE(paper.IsShowingMessage());
}

TEST_F(PlatformTest, ScenesShowSomeThingsOnSomePlatformsOnly)
{
    Platform::RegisterPlatformSDK<AndroidPlatformSDK>();
    Platform::Init(nullptr);
    // By default a shared flag is enough for SystemMatch, so Mobile matches on Android, while
    // Exact wants the full set. FeatureMatch wants all its features unless told Any, and this SDK
    // has just one of the two. Empty lists follow logic: Any and Or give false, And gives true.
    const std::pair<const char*, bool> cases[] = {
        {R"({"type": "SystemMatch", "systemId": ["Mobile", "IOS"]})", true},
        {R"({"type": "SystemMatch", "systemId": ["Mobile", "IOS"], "match": "Exact"})", false},
        {R"({"type": "SystemMatch", "systemId": ["Mobile", "Android"], "match": "Exact"})", true},
        {R"({"type": "PlatformMatch", "platformId": "Steam"})", false},
        {R"({"type": "FeatureMatch", "features": ["Achievements", "OpenURL"]})", false},
        {R"({"type": "FeatureMatch", "features": ["Achievements", "OpenURL"], "match": "Any"})", true},
        {R"({"type": "FeatureMatch", "match": "Any"})", false},
        {R"({"type": "NotCondition", "condition": {"type": "PlatformMatch", "platformId": "Steam"}})", true},
        {R"({"type": "OrConditions"})", false},
        {R"({"type": "OrConditions", "conditions": [{"type": "NeverCondition"}, {"type": "AlwaysCondition"}]})",
         true},
        {R"({"type": "AndConditions"})", true},
        {R"({"type": "AndConditions", "conditions": [{"type": "AlwaysCondition"}, {"type": "NeverCondition"}]})",
         false},
    };
    for (const auto& [condition, holds] : cases) {
        // Each outcome switches one object on and the other off, so a condition that is not
        // evaluated fails at least one of the two checks.
        std::string text =
            R"({"name": "Here", "components": {"ConditionalObjectActivation": {"condition": )" +
            std::string(condition) + R"(,
            "objectsToActiveIfSatisfied": ["Phone"], "objectsToDeactiveIfSatisfied": ["Desk"],
            "objectsToActiveIfNotSatisfied": ["Desk"], "objectsToDeactiveIfNotSatisfied": ["Phone"]}},
            "children": [{"name": "Phone"}, {"name": "Desk"}]})";
        SceneObject& here = Make(text.c_str());
        EXPECT_EQ(here.Find("Phone")->activeSelf(), holds) << condition;
        EXPECT_EQ(here.Find("Desk")->activeSelf(), !holds) << condition;
        // The next round uses the same names, so this one has to be gone before its paths are
        // looked up.
        DestroyNow(&here);
    }
}
