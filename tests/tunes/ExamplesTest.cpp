/*
 * Builds the handbook's JSON examples as they are printed and plays them with a hero or an
 * emitter. Example fetches the text by page and name, Make builds it, and BeginLevel starts those
 * that need a running level or a saved state. Renaming an object in the handbook breaks the
 * lookups here.
 */
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"

/// What designers copy from content/handbook works.
class ExamplesTest : public HeroWorld {
protected:
    ExamplesTest()
    {
        // The floor is there and baked before the hero is put on it.
        AddFloor({0, 0, 0}, 20, 20).Bake();
        Begin({0, 0, 0});
    }
};

TEST_F(ExamplesTest, TheLampBurnsWhileBothStonesAreOn)
{
    SceneObject& stones = Make(Example("logic.md", "Two Stones").c_str());
    SceneObject* light = stones.Find("Stone Lamp/Light");
    std::string seen;
    for (const char* stone : {"Left Stone", "Right Stone", "Left Stone"}) {
        // Lands on the stone and then goes back to the middle, which touches neither, so that the
        // next visit is a new step.
        hero->Teleport(stones.Find(stone)->transform().position(), Math::identity);
        Frames(3);
        seen += light->activeSelf() ? "on " : "off ";
        hero->Teleport({0, 0, 0}, Math::identity);
        Frames(3);
    }
    // After the left stone only one is on, after the right one both are, and the second step on
    // the left turns it off again.
    EXPECT_EQ(seen, "off on off ");
}

TEST_F(ExamplesTest, TheStoneSinksToAFlute)
{
    SceneObject& stone = Make(Example("music.md", "Sinking Stone").c_str());
    BeginLevel(stone);
    SceneObject& flute = Make(R"({"name": "Flute", "position": [2, 1, 2], "components": {
        "SphereCollider": {"isTrigger": true, "radius": 5}, "TuneEmitter": {"tune": "Sleep", "collider": "Flute"}}})");
    Frames(2);
    auto height = [&] { return stone.Find("Stone")->transform().position().y; };
    flute.Get<TuneEmitter>()->StartSong(0);
    // The way down is 2.6 and takes about three seconds, so half the time gives about 1.3.
    Play(1.5f);
    EXPECT_NEAR(height(), -1.3f, 0.1f);
    Play(1.6f);
    flute.Get<TuneEmitter>()->StopSong();
    // After 3.1 seconds of music the stone has arrived. Two seconds of silence must not lift it
    // again.
    Play(2);
    EXPECT_NEAR(height(), -2.6f, 0.001f);
}

TEST_F(ExamplesTest, TheFenceStaysOpenAfterALoad)
{
    // The fence is on another page than the stone it listens to, so both are put under one parent
    // where they can find each other.
    std::string yard = R"({"name": "Yard", "children": [)" + Example("music.md", "Singing Stone") + "," +
                       Example("logic.md", "Charmed Fence") + "]}";
    SceneObject& before = Make(yard.c_str());
    BeginLevel(before);
    EXPECT_TRUE(before.Find("Charmed Fence")->activeSelf());
    before.Find("Singing Stone")->Get<TuneEffect>()->SetComplete(true, nullptr);
    EXPECT_FALSE(before.Find("Charmed Fence")->activeSelf());

    Json saved = SavedState(before);
    // The first yard goes before the second is made, so the state can reach the new fence only
    // through `saved`.
    DestroyNow(&before);
    SceneObject& after = Make(yard.c_str());
    BeginLevel(after, saved);
    EXPECT_FALSE(after.Find("Charmed Fence")->activeSelf());
}
