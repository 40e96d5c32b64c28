/*
 * Follows camera pans from request to end: the way there, the rest, the way back, and what happens
 * when one is interrupted, repeated or removed. Requests go through the static manager by guid or
 * straight to a panner, while the fixture's ear writes each message and callback into one string.
 * That string proves both what was sent and in which order. Time is moved on with Play, and the
 * manager's state is asked between the steps.
 */
#include "presentation/pans/CameraPanner.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "presentation/pans/CameraPannerManager.h"

using Pans = CameraPannerManager;

class CameraPannerTest : public World {
protected:
    CameraPannerTest()
    {
        // The guid is what the manager's calls take, in lower case, while a panner refers to the
        // asset by its path, such as pans/Gate.
        Author({{"pans/Gate.asset.json", R"({"type": "CameraPannerReference", "guid": "gate"})"},
                {"pans/Bridge.asset.json", R"({"type": "CameraPannerReference", "guid": "bridge"})"}});
        Pans::Initialize();
        Messenger::AddListener<NCameraPanner, &Ear::OnPan>(&ear);
        Messenger::AddListener<CSetDialogueBGTransparency, &Ear::OnTint>(&ear);
    }

    /// Two seconds there, one of rest, and two back.
    static CameraPanner& AddPanner(const std::string& reference, const char* fadeOut = "2")
    {
        // The camera starts switched off, so a test can tell that the pan switched it on. The fade
        // is pasted into the JSON as text and must therefore be a valid number.
        SceneObject& made =
            Make((R"({"name": "Pan", "components": {"VirtualCamera": {"enabled": false},
            "CameraPanner": {"virtualCamera": "Pan", "waitDuration": 1, "fadeOutDuration": )" +
                  std::string(fadeOut) + R"(, "cameraIdReference": "pans/)" + reference + "\"}}}")
                     .c_str());
        // The awakening is stepped by hand, so the panner can be used before a frame has run.
        made.Get<CameraPanner>()->ManualAwake().Step();
        return *made.Get<CameraPanner>();
    }

    Delegate<> Noting(const char* name)
    {
        // Keeps the pointer and not a copy of the text, so the name must outlive the delegate;
        // string literals do.
        return {&ear, [this, name] { ear.heard += name; }};
    }

    // Writes o when the dialogue background turns transparent and * when it returns, < when a pan
    // starts and > when it ends. Callbacks made by Noting add their own text to the same string.
    struct Ear : Object {
        void OnPan(NCameraPanner& message) { heard += message.isStarting ? "<" : ">"; }
        void OnTint(CSetDialogueBGTransparency& message) { heard += message.transparent ? "o" : "*"; }
        std::string heard;
    } ear;
};

TEST_F(CameraPannerTest, AWholePanGoesThereStaysAndComesBack)
{
    struct Case {
        const char* fadeOut;
        float tintReturns, ends; // seconds after the way back has begun
    };
    // With a fade of 3 seconds the background returns as the way back begins, and the pan ends
    // after 3. With a fade of 1 it returns after 1 second, and the pan ends after 2.
    for (const Case& each : {Case{"3", 0, 3}, Case{"1", 1, 2}}) {
        SCOPED_TRACE(each.fadeOut);
        CameraPanner& panner = AddPanner("Gate", each.fadeOut);
        ear.heard.clear();
        Pans::TriggerPann("gate", Noting("!"));
        EXPECT_EQ(ear.heard, "o<");
        EXPECT_TRUE(panner.Get<VirtualCamera>()->enabled());
        EXPECT_TRUE(Pans::isTransitioning());
        // Lands in the rest, which lasts from second 2 to second 3: nothing moves, but dialogue
        // still has to wait.
        Play(2.5f);
        EXPECT_FALSE(Pans::isTransitioning());
        EXPECT_TRUE(Pans::isBlockingDialogueContinue());
        // Now at 3.2 seconds, 0.2 into the way back.
        Play(0.7f);
        EXPECT_FALSE(panner.Get<VirtualCamera>()->enabled());
        EXPECT_TRUE(Pans::isTransitioning());
        Play(each.tintReturns);
        EXPECT_EQ(ear.heard, "o<*");
        // Stops 0.2 seconds before the end and the next Play goes 0.2 beyond it. For a fade of 3
        // that is 0.2 + 0 + 2.6 = 2.8, then 3.2.
        Play(each.ends - each.tintReturns - 0.4f);
        EXPECT_EQ(ear.heard, "o<*");
        EXPECT_TRUE(Pans::hasActivePanner());
        Play(0.4f);
        EXPECT_EQ(ear.heard, "o<*>!");
        EXPECT_FALSE(Pans::hasActivePanner() || Pans::isTransitioning() ||
                     Pans::isBlockingDialogueContinue());
        // The next round adds a panner with the same reference, and a name that two panners share
        // shows neither.
        DestroyNow(&panner.object());
    }
}

TEST_F(CameraPannerTest, APanThatStaysHoldsNoDialogueUp)
{
    AddPanner("Gate");
    // Nothing is being shown, so there is no way back to wait for and the callback comes at once.
    Pans::EndPann("gate", Noting("out "));
    EXPECT_EQ(ear.heard, "out ");
    Pans::StartPann("gate", Noting(" in"));
    EXPECT_TRUE(Pans::isBlockingDialogueContinue());
    // Far longer than a triggered pan of 5 seconds takes, so this one plainly stays until it is
    // ended.
    Play(10);
    EXPECT_EQ(ear.heard, "out o< in");
    EXPECT_TRUE(Pans::hasActivePanner());
    EXPECT_FALSE(Pans::isBlockingDialogueContinue());
    // The camera is there already: the callback comes at once, with no second o or <.
    Pans::StartPann("gate", Noting(" still"));
    EXPECT_EQ(ear.heard, "out o< in still");
    Pans::EndPann("gate");
    Play(3);
    EXPECT_EQ(ear.heard, "out o< in still*>");
    EXPECT_FALSE(Pans::hasActivePanner());
}

TEST_F(CameraPannerTest, ANameOfTwoPansShowsNeither)
{
    AddPanner("Gate");
    CameraPanner& other = AddPanner("Gate");
    AddPanner("Bridge");
    Pans::TriggerPann("gate", Noting("!"));
    Pans::TriggerPann("unknown", Noting("!"));
    EXPECT_EQ(ear.heard, "");
    // With the double gone the guid is unambiguous again, and the pan starts without a new lookup
    // being asked for.
    DestroyNow(&other);
    Pans::TriggerPann("gate");
    EXPECT_EQ(ear.heard, "o<");
}

TEST_F(CameraPannerTest, ANewRequestTakesOverAndNobodyWaitsForEver)
{
    AddPanner("Gate");
    // Two seconds there and one of rest put second 4 in the middle of the way back. The new
    // request then answers the first caller at once instead of dropping it.
    Pans::TriggerPann("gate", Noting("first "));
    Play(4); // on the way back
    Pans::StartPann("gate", Noting("second "));
    EXPECT_EQ(ear.heard, "o<*ofirst "); // the hero is held already, and must be let go only once
    Play(3);
    Pans::EndPann("gate");
    Play(3);
    EXPECT_EQ(ear.heard, "o<*ofirst second *>");
    EXPECT_FALSE(Pans::hasActivePanner());
}

TEST_F(CameraPannerTest, WhoHearsOfItsEndMayAskForTheNextAtOnce)
{
    CameraPanner& panner = AddPanner("Gate");
    // Arrival comes after 2 seconds and its callback asks for the way back, so the panner must
    // cope with a new request while it is still answering the old one.
    panner.StartPanner({&ear, [&] { panner.EndPanner(Noting("back ")); }});
    Play(2.2f);
    EXPECT_TRUE(Pans::isTransitioning());
    panner.StartPanner(); // stops the way back
    Play(3);
    EXPECT_EQ(ear.heard, "o<*oback ");
    EXPECT_TRUE(panner.Get<VirtualCamera>()->enabled());
    EXPECT_FALSE(Pans::isTransitioning());
}

TEST_F(CameraPannerTest, APannerThatGoesLetsTheHeroGo)
{
    for (float after : {1.f, 5.f}) { // on the way, and there
        CameraPanner& panner = AddPanner("Gate");
        ear.heard.clear();
        panner.StartPanner(Noting("!"));
        Play(after);
        panner.object().SetActive(false);
        // On the way, the caller is still waiting and is answered last, after the pan has ended.
        // After 5 seconds it was answered on arrival, so its mark stands before the closing
        // messages. No frame runs in between: switching the object off does it all.
        EXPECT_EQ(ear.heard, after < 2 ? "o<*>!" : "o<!*>");
        EXPECT_FALSE(Pans::hasActivePanner() || Pans::isTransitioning());
        EXPECT_FALSE(panner.Get<VirtualCamera>()->enabled());
        DestroyNow(&panner.object());
    }
}

TEST_F(CameraPannerTest, TheNextLevelBeginsWithoutPans)
{
    AddPanner("Gate").StartPanner();
    // Sent in the middle of the way there, and the state must be clear as soon as the dispatch
    // returns.
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_FALSE(Pans::hasActivePanner() || Pans::isTransitioning() || Pans::isBlockingDialogueContinue());
}
