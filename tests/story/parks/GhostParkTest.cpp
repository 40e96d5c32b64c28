/*
 * Plays a haunted park through its stages, from the hero's first visit to the completed park. The
 * level is put together from JSON text: the guards come from one pattern, and the state manager is
 * handed both of them along with a scare zone for each stage. The test steers by teleporting the
 * hero along x and letting time pass, then compares the list of objects that are active with what
 * the stage should show. Time adds up from step to step, so changing one wait shifts the checks
 * after it.
 */
#include "core/contracts/Contracts.h"
#include "core/messages/ParkMessages.h"
#include "engine/animation/Animator.h"
#include "player/HeroWorld.h"
#include "progress/parks/ParkReference.h"
#include "story/parks/Park.h"

#include <regex>

/// Guards who have had enough as soon as somebody comes near.
static constexpr const char* timid = R"(
begins: Walks

Walks:
    stands there
    when the hero is within 1.5 -> Shivers

Shivers:
    notices nothing
)";

// Fills one pattern per guard. NAME goes first, also inside paths such as NAME/Mind/Shivers, so
// each guard refers to its own children; PLACE follows. A name must therefore not contain PLACE,
// nor a $, which has a meaning of its own in a regex replacement.
static std::string Guard(const char* name, int x)
{
    std::string authored = R"({"name": "NAME", "active": false, "position": [PLACE, 0, 0], "components": {
        "CapsuleCollider": {"center": [0, 0.75, 0], "radius": 0.3, "height": 1.5}, "NavigationAgent": {},
        "CharacterMoverNavmesh": {"rotationObject": "NAME"}, "TuneRelay": {},
        "ParkGuardNewAI": {"ai": "NAME/Mind", "mover": "NAME", "fov": "NAME/Eyes"},
        "PatrollNodeGraphFollowController": {},
        "GhostParkGuard": {"guard": "NAME", "patrollPath": "NAME", "finalState": "NAME/Mind/Shivers"}},
        "children": [{"name": "Eyes", "components": {"FieldOfView": {}}}, {"name": "Mind", "template": "minds/Timid"}]})";
    authored = std::regex_replace(authored, std::regex("NAME"), name);
    return std::regex_replace(authored, std::regex("PLACE"), std::to_string(x));
}

/// A park from x = 10 on with two guards: the first stage needs one of them, the second more than there are.
class GhostParkTest : public HeroWorld {
protected:
    // The trigger box is 30 wide around x = 25, so the park reaches from 10 to 40. The door, where
    // guards are to appear, is at 17: a hero at 14 is 3 away from it, beyond the 1.5 at which the
    // timid mind gives in, and a hero at 17 is within it.
    GhostParkTest()
        : HeroWorld({{"minds/Timid.mind", timid},
                     {"parks/Haunted.asset.json", R"({"type": "ParkReference", "guid": "haunted"})"},
                     {"scenes/Levels/Ground.scene.json", R"({"objects": [
            {"name": "Park", "components": {"Park": {"parkReference": "parks/Haunted", "completePosition": "Park", "parkArea": "Park"},
                "BoxCollider": {"center": [25, 1, 0], "size": [30, 4, 30], "isTrigger": true}, "ParkCompoundCollider": {}},
                "children": [)" + Guard("Guard 1", 20) + "," +
                                                             Guard("Guard 2", 24) + R"(]},
            {"name": "Door", "position": [17, 0, 0]},
            {"name": "Ghosts", "components": {"Animator": {}, "GhostCharacterAnimation": {}, "GhostParkStateManager": {
                "park": "Park", "ghost": "Ghost", "ghostVisuals": "Ghost/Seen", "anim": "Ghosts", "guardSpawnPosition": "Door",
                "ghostAppearTime": 1.5, "guards": ["Guard 1", "Guard 2"], "stageElements": [
                    {"scareZone": "First"}, {"guardCount": 9, "scareZone": "Second"}]}},
                "children": [{"name": "Ghost", "children": [{"name": "Seen"}]}, {"name": "First"}, {"name": "Second"}]}]})"}})
    {
    }

    // The floor is added only after the level has begun, so the hero is set down once more when it
    // is there. At x = 0 he is outside the park, and the first stage has not been touched yet.
    void SetUp() override
    {
        Begin({0, 0, 0});
        AddFloor({15, 0, 0}, 60, 30).Bake();
        hero->Teleport({0, 0, 0});
        Frames(5);
    }

    // A teleport skips the way between, so going from 14 to 0 does not bring the hero near the
    // door.
    void Go(float x, float seconds)
    {
        hero->Teleport({x, 0, 0});
        Play(seconds);
    }

    // Names come in the order of the paths below, not in the order in which things appeared. An
    // object that isn't found is left out just like an inactive one.
    static std::string Seen()
    {
        std::string seen;
        for (const char* path :
             {"Park/Guard 1", "Park/Guard 2", "Ghosts/Ghost", "Ghosts/First", "Ghosts/Second"})
            if (SceneObject* object = Scenes::FindObject(path); object && object->activeInHierarchy())
                seen += object->name() + ";";
        return seen;
    }
};

TEST_F(GhostParkTest, EachStageLastsUntilItsGuardsHaveHadEnough)
{
    // The checks fall 0.9, 1.3 and 1.8 seconds after he enters; the ghostAppearTime of 1.5 lies
    // between the last two, so the ghost is back only at the third.
    Go(14, 0.9f);
    EXPECT_EQ(Seen(), "Ghost;") << "it dissolves";
    Play(0.4f);
    EXPECT_EQ(Seen(), "Guard 1;");
    Play(0.5f);
    EXPECT_EQ(Seen(), "Guard 1;Ghost;First;");
    Go(0, 0.1f);
    EXPECT_EQ(Seen(), "Ghost;First;") << "the guards go home when he leaves";

    Go(14, 1.2f);
    EXPECT_EQ(Seen(), "Guard 1;");
    // Going to 17 and back to 14 is one scare. The first ends stage one, and the second leaves one
    // of the two guards of stage two still standing.
    Go(17, 0.2f); // at the door
    Go(14, 1.2f);
    Go(17, 0.2f);
    Go(14, 1.1f);
    EXPECT_EQ(Seen(), "Guard 1;Guard 2;Ghost;Second;") << "only one has had enough";
    Go(17, 0.2f);
    // The last scare doesn't complete the park at once: 0.7 seconds later the status is still
    // unchanged, and a second after that it is complete. Two scared guards suffice although the
    // stage asks for 9.
    Go(14, 0.7f);
    EXPECT_EQ(Scenes::Get<Park>()->id(), "haunted");
    EXPECT_EQ(ParkManager::GetParkStatus("haunted"), ParkStatus::Unchanged);
    Play(1);
    EXPECT_EQ(ParkManager::GetParkStatus("haunted"), ParkStatus::Complete);
}
