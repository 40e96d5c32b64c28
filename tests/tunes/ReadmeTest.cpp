/*
 * Cuts JSON examples out of the README by name and plays them, so the page cannot drift away from
 * what the engine accepts. Copy does the cutting, and the tests move the hero or start a flute and
 * look at the result.
 */
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEmitter.h"

/// What designers copy from content/README.md works.
class ReadmeTest : public HeroWorld {
protected:
    ReadmeTest()
    {
        AddFloor({0, 0, 0}, 20, 20).Bake();
        Begin({0, 0, 0});
    }

    static SceneObject& Copy(const std::string& name)
    {
        std::string page = Files::Read(Files::Path(CONTENT_DIR) / "README.md").value_or("");
        // Finds the name, then goes back to the nearest opening fence. The fence with its line
        // break is 8 characters, so one at 100 gives a start of 108. The first mention of the name
        // decides, and it has to be written with exactly this spacing.
        size_t start = page.rfind("```json\n", page.find("\"name\": \"" + name + "\"")) + 8;
        return Make(page.substr(start, page.find("```", start) - start).c_str());
    }
};

TEST_F(ReadmeTest, TheLampBurnsWhileBothStonesAreOn)
{
    SceneObject& stones = Copy("Two Stones");
    SceneObject* light = stones.Find("Stone Lamp/Light");
    std::string seen;
    for (const char* stone : {"Left Stone", "Right Stone", "Left Stone"}) {
        hero->Teleport(stones.Find(stone)->transform().position(), Math::identity);
        Frames(3);
        seen += light->activeSelf() ? "on " : "off ";
        hero->Teleport({0, 0, 0}, Math::identity);
        Frames(3);
    }
    // One stone is not enough, both light the lamp, and a second step on the left one puts it out.
    EXPECT_EQ(seen, "off on off ");
}

TEST_F(ReadmeTest, TheStoneSinksToAFlute)
{
    SceneObject& stone = Copy("Sinking Stone");
    BeginLevel(stone);
    SceneObject& flute = Make(R"({"name": "Flute", "position": [2, 1, 2], "components": {
        "SphereCollider": {"isTrigger": true, "radius": 5}, "TuneEmitter": {"tune": "Sleep", "collider": "Flute"}}})");
    Frames(2);
    auto height = [&] { return stone.Find("Stone")->transform().position().y; };
    flute.Get<TuneEmitter>()->StartSong(0);
    Play(1.5f);
    EXPECT_NEAR(height(), -1.3f, 0.1f);
    Play(1.6f);
    flute.Get<TuneEmitter>()->StopSong();
    Play(2);
    // The tight tolerance holds because the stone has reached its end, unlike the one above, taken
    // in mid-motion.
    EXPECT_NEAR(height(), -2.6f, 0.001f);
}
