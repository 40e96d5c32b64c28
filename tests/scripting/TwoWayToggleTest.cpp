/*
 * Checks a mover that carries a bridge between two points, with one effect to open it, another to
 * close it and a third as its requirement. Begin makes the scene, meets the requirement and starts
 * the level; a test calls it again with saved state to go on in a fresh scene. Armed and X then
 * tell which way is on offer and where the bridge stands.
 */
#include "Scripted.h"
#include "engine/World.h"
#include "engine/object/Scene.h"
#include "tunes/TuneEffect.h"

/// A bridge that one thing opens and another closes, if there is power.
class TwoWayToggleTest : public World {
protected:
    ~TwoWayToggleTest() override { Scenes::Quit(); }

    void Begin(const Json& saved = {})
    {
        scene = &Make(R"({"children": [
            {"name": "Bridge"}, {"name": "Start", "position": [2, 0, 0]}, {"name": "End", "position": [6, 0, 0]},
            {"name": "Open", "components": {"TuneEffect": {}}}, {"name": "Close", "components": {"TuneEffect": {}}},
            {"name": "Power", "components": {"TuneEffect": {}}},
            {"name": "Mover", "components": {"GuidComponent": {"guid": "mover"}, "TwoWayToggleMover": {
                "activateTrigger": "Open", "deactivateTrigger": "Close", "requirements": ["Power"],
                "movingObject": "Bridge", "startPoint": "Start", "endPoint": "End", "moveDuration": 2}}}]})");
        // Has to come before BeginLevel, so that the requirement is already met when the mover
        // starts. Each new scene needs it again.
        Effect("Power").SetComplete(false, nullptr);
        BeginLevel(*scene, saved);
    }

    TuneEffect& Effect(const char* name) { return *scene->Find(name)->Get<TuneEffect>(); }
    float X() { return scene->Find("Bridge")->transform().position().x; }
    /// Which of the two would answer music now.
    std::string Armed()
    {
        return std::string(Effect("Open").reacting() ? "open" : "") +
               (Effect("Close").reacting() ? "close" : "");
    }

    SceneObject* scene = nullptr;
};

TEST_F(TwoWayToggleTest, OnlyTheWayThatIsOpenCanBeChosen)
{
    Begin();
    // The bridge is authored without a position, so the mover must have put it at Start.
    EXPECT_EQ(X(), 2);
    EXPECT_EQ(Armed(), "open");
    Effect("Open").SetComplete(true, nullptr);
    Play(1);
    // One of two seconds from 2 to 6 gives 4.
    EXPECT_NEAR(X(), 4, 0.1f);
    Effect("Power").ResetCompleteness();
    Effect("Power").SetComplete(true, nullptr); // back on the way: nothing answers yet
    EXPECT_EQ(Armed(), "");
    // Saved on the way, at about 4, yet the scene that loads it must begin at the end, with the
    // way back armed.
    Json saved = SavedState(*scene);
    Play(1.1f);
    EXPECT_EQ(X(), 6);
    EXPECT_EQ(Armed(), "close");
    Effect("Power").ResetCompleteness();
    EXPECT_EQ(Armed(), "");

    Begin(saved);
    EXPECT_EQ(X(), 6);
    EXPECT_EQ(Armed(), "close");
    Effect("Close").SetComplete(true, nullptr);
    Play(2.1f);
    EXPECT_EQ(X(), 2);
    EXPECT_EQ(Armed(), "open");
}
