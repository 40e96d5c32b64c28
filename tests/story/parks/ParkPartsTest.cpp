/*
 * Tries single parts of parks in a bare world: the camera that keeps to the park, the path, the
 * tutorial park and the card about the first sign. Each test makes its objects from JSON, and the
 * hero is replaced by what the parts notice of him, either a message or a collider on the Player
 * layer. The fixture writes down the names of messages as they are sent, so a test can check both
 * which ones came and in what order.
 */
#include "core/messages/DialogueMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "interactables/pickups/ParkSigns.h"
#include "progress/parks/ParkReference.h"
#include "scripting/Scripted.h"
#include "story/parks/ParkAreas.h"
#include "story/parks/ParkCamera.h"

/// What stands in parks, without a hero.
class ParkPartsTest : public World {
protected:
    ParkPartsTest()
    {
        // The garden has to be authored before a test makes a park that refers to it.
        Author({{"catalogue.json", R"({})"},
                {"parks/Garden.asset.json", R"({"type": "ParkReference", "guid": "garden"})"}});
        Messenger::Watch([this](const std::string& name) { heard += name + ";"; });
    }

    // The height is fixed at 3, and the camera test expects that same height back.
    static void HeroAt(float x, float z)
    {
        Messenger::Dispatch(NPlayerPositionChange{.position = {x, 3, z}});
    }
    // Empties the record as it reads it, so each check sees only what was sent since the one
    // before.
    std::string Heard() { return std::exchange(heard, ""); }

    std::string heard;
};

TEST_F(ParkPartsTest, TheCameraShowsNothingBeyondThePark)
{
    // Seen from above: 20 wide and 10 deep.
    Make(R"({"tag": "MainCamera", "position": [0, 50, 0], "rotation": [90, 0, 0], "components": {
        "Camera": {"orthographic": true, "orthographicSize": 5}}})")
        .Get<Camera>()
        ->SetAspect(2);
    // An orthographic size of 5 is half the height of the picture, and an aspect of 2 makes half
    // its width 10. A park 60 wide reaches to 30, so the camera may go to 30 - 10 = 20; one 40
    // deep leaves 20 - 5 = 15. A hero at (-90, 90) thus gives (-20, 15). With a depth of 8 no room
    // is left, and the camera stays at the middle, 0. The y of these vectors holds z.
    struct {
        const char* size;
        Vector2 hero, camera;
    } cases[] = {
        {"[60, 4, 40]", {3, -5}, {3, -5}},
        {"[60, 4, 40]", {-90, 90}, {-20, 15}},
        {"[60, 4, 40]", {29, -19}, {20, -15}},
        {"[60, 4, 8]", {29, 3}, {20, 0}}, // less deep than the picture
    };
    for (const auto& each : cases) {
        SceneObject& park =
            Make((R"({"name": "Park", "components": {"BoxCollider": {"isTrigger": true, "size": )" +
                  std::string(each.size) + R"(}}, "children": [{"name": "Eye", "components": {
            "VirtualCamera": {}, "ParkCamera": {"boundaryCollider": "Park", "camera": "Eye"}}}]})")
                     .c_str());
        HeroAt(each.hero.x, each.hero.y);
        Frames();
        Vector3 place = park.Find("Eye")->transform().position();
        EXPECT_LT(glm::distance(place, Vector3(each.camera.x, 3, each.camera.y)), 0.01f)
            << each.size << " " << each.hero.x << ": " << place.x << " " << place.z;
        // The next case makes a park with the same names, and its references are to find the new
        // objects, not these.
        DestroyNow(&park);
    }
}

TEST_F(ParkPartsTest, APathForgetsWhoWasOnItWhenItGoes)
{
    SceneObject& path =
        Make(R"({"components": {"BoxCollider": {"isTrigger": true, "size": [4, 4, 4]}, "ParkPath": {}}})");
    // Two colliders of one player stand on the path, so it is entered twice.
    Make(R"({"layer": "Player", "components": {"CapsuleCollider": {}, "SphereCollider": {}}})");
    Frames(2);
    EXPECT_TRUE(ParkPath::isPlayerSteppingOnPath());
    // The answer is static and outlives the object. The player hasn't moved, so it is the end of
    // the path itself that must clear it.
    DestroyNow(&path);
    EXPECT_FALSE(ParkPath::isPlayerSteppingOnPath());
}

TEST_F(ParkPartsTest, ATutorialParkGoesWhenItIsComplete)
{
    SceneObject& park =
        Make(R"({"name": "Park", "position": [20, 0, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [9, 9, 9]},
        "ParkCompoundCollider": {}, "TutorialParkController": {
            "parkReference": "parks/Garden", "completePosition": "Park", "parkArea": "Park"}}})");
    BeginLevel(park);
    Frames();
    // Drops what the start of the level sent, so that the next check begins with the player's
    // arrival.
    Heard();
    Make(R"({"layer": "Player", "position": [20, 0, 0], "components": {"SphereCollider": {}}})");
    Frames(2);
    EXPECT_EQ(Heard(), "NParkPlayerEnter;");
    park.Get<IPark>()->SetComplete();
    // A second call must not count again: the record below holds a single NParkStatusChanged. The
    // exit is reported although the player's collider never moved.
    park.Get<IPark>()->SetComplete();
    Play(1);
    EXPECT_EQ(Heard(), "NParkStatusChanged;NParkPlayerExit;");
    EXPECT_EQ(Assets::Load<ParkReference>("parks/Garden")->status(), ParkStatus::Complete);
    EXPECT_FALSE(park.activeSelf());
    auto darkness = [] { return ShaderValues::global().Float("_FadeToBlackAlpha"); };
    // A second after completion the screen is black and the park is already inactive, so it
    // vanishes unseen; two seconds later the picture is back.
    EXPECT_EQ(darkness(), 1);
    Play(2);
    EXPECT_EQ(darkness(), 0);
}

TEST_F(ParkPartsTest, ACardTellsOnceWhereTheFirstSignGoes)
{
    SceneObject& homes = Make(R"({"children": [
        {"name": "First", "components": {"GuidComponent": {"guid": "1"}, "SignSpot": {"pickup": "First/Sign"},
            "SignPlaceTutorialTrigger": {"popupDelay": 1.5}}, "children": [{"name": "Sign", "components": {"ParkSignPickup": {}}}]},
        {"name": "Other", "components": {"GuidComponent": {"guid": "2"}, "SignSpot": {"pickup": "Other/Sign"}},
            "children": [{"name": "Sign", "components": {"ParkSignPickup": {}}}]}]})");
    struct Ear : Object {
        // Cards are added to the string and never cleared, so an unchanged string means that no
        // further card came.
        void OnOpen(CTriggerOpenInstructionPopup& command) { cards += command.optionalValue + ";"; }
        std::string cards;
    } ear;
    Messenger::AddListener<CTriggerOpenInstructionPopup, &Ear::OnOpen>(&ear);
    BeginLevel(homes);
    auto take = [&](const char* home) {
        Messenger::Dispatch(
            NPlayerIsPickingUp{.pickup = homes.Find(home)->Find("Sign")->Get<BaseSignPickup>()});
        return ear.cards;
    };
    // Only the spot named First has the tutorial trigger. Taking the other sign first shows
    // nothing and doesn't use up the card.
    EXPECT_EQ(take("Other"), "");
    EXPECT_EQ(take("First"), "4,1.5;");
    EXPECT_EQ(take("First"), "4,1.5;");
    // Starting again from the saved state must not bring the card back, so the string still holds
    // the one from before.
    BeginLevel(homes, SavedState(homes));
    EXPECT_EQ(take("First"), "4,1.5;");
}
