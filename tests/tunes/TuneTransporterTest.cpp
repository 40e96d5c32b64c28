/*
 * Sends a cart with the hero between two stops and checks where both end up, which of the two
 * songs may be played next and when the game can be saved. Completing "Out" or "Home" by the
 * hero's flute begins a ride; the tests then let time pass and read the positions. Begin has to
 * run before anything asks for the station or its effects.
 */
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"

/// A cart that carries the hero ten metres to the east, and back.
class TuneTransporterTest : public HeroWorld {
protected:
    TuneTransporterTest()
    {
        AddFloor({0, 0, 0}, 40, 20).Bake();
        // The base class has to be named, since the Begin below hides its own.
        HeroWorld::Begin({-3, 0, 0});
        // The flute hangs under the hero, which makes him the passenger when it completes a song.
        flute = &SceneObject::Create("Flute", &hero->object()).Add<TuneEmitter>();
    }

    void Begin(const Json& saved = {})
    {
        // "Out" and "Home" are each both the song that calls for a ride and the stage that carries
        // it out. The stops lie at x 0 and 10, and the doors 3 to the side, so getting off can be
        // told from staying on the cart.
        station = &Make(R"({"children": [
            {"name": "Cart", "children": [{"name": "Seat", "position": [0, 1, 0]}]},
            {"name": "West"}, {"name": "East", "position": [10, 0, 0]},
            {"name": "WestDoor", "position": [0, 0, 3]}, {"name": "EastDoor", "position": [10, 0, 3]},
            {"name": "Out", "components": {"TuneEffect": {"behaviour": "Instant"}, "MoveObjectTransportStage": {
                "movingObject": "Cart", "startPoint": "West", "endPoint": "East", "moveDuration": 3,
                "jumpOnPosition": "Cart/Seat", "jumpOffPosition": "EastDoor"}}},
            {"name": "Home", "components": {"TuneEffect": {"behaviour": "Instant"}, "MoveObjectTransportStage": {
                "movingObject": "Cart", "startPoint": "East", "endPoint": "West", "moveDuration": 3,
                "jumpOnPosition": "Cart/Seat", "jumpOffPosition": "WestDoor"}}},
            {"name": "Station", "components": {"GuidComponent": {"guid": "station"}, "TuneTransporter": {
                "activateTrigger": "Out", "deactivateTrigger": "Home",
                "forwardTransport": "Out", "backwardTransport": "Home", "requirements": ["Ticket"]}}},
            {"name": "Ticket", "components": {"TuneEffect": {}}}]})");
        Effect("Ticket").SetComplete(false, nullptr);
        BeginLevel(*station, saved);
    }

    TuneEffect& Effect(const char* name) { return *station->Find(name)->Get<TuneEffect>(); }
    // 0 at the western stop, 10 at the eastern one.
    float Cart() { return station->Find("Cart")->transform().position().x; }

    SceneObject* station = nullptr;
    TuneEmitter* flute = nullptr;
};

TEST_F(TuneTransporterTest, TheHeroIsCarriedThereAndBack)
{
    Begin();
    EXPECT_TRUE(Effect("Out").reacting() && !Effect("Home").reacting());
    Effect("Out").SetComplete(true, flute);
    Play(0.3f);
    EXPECT_EQ(Cart(), 0) << "it waits for him";
    // Saving is refused during the ride and possible again after it.
    EXPECT_FALSE(SaveManager::Save());
    Effect("Ticket").ResetCompleteness(); // a requirement changes to and fro on the way
    Effect("Ticket").SetComplete(true, nullptr);
    // The requirement is met again, but the way home must not open before the ride is over.
    EXPECT_FALSE(Effect("Home").reacting());
    // The move itself takes 3 seconds; the rest is for getting on and off.
    Play(6);
    EXPECT_EQ(Cart(), 10);
    EXPECT_NEAR(glm::distance(mover->position(), {10, 0, 3}), 0, 0.6f);
    EXPECT_FALSE(mover->hasTargetOverrider());
    EXPECT_TRUE(SaveManager::Save());
    EXPECT_TRUE(Effect("Home").reacting() && !Effect("Out").reacting());

    // The state is read from the old station before Begin replaces the pointer. The new cart would
    // stand at 0 if the state were not restored.
    Begin(SavedState(*station));
    EXPECT_EQ(Cart(), 10);
    Effect("Home").SetComplete(true, flute);
    Play(6);
    EXPECT_EQ(Cart(), 0);
    EXPECT_NEAR(glm::distance(mover->position(), {0, 0, 3}), 0, 0.6f);
}

TEST_F(TuneTransporterTest, WhoCannotComeAboardPlaysAgain)
{
    Begin();
    // This emitter is not under the hero, so no ride begins and the song is open again at once.
    Effect("Out").SetComplete(true, &SceneObject::Create("Pipe").Add<TuneEmitter>());
    EXPECT_TRUE(Effect("Out").reacting()) << "a pipe is no passenger";
    hero->Teleport({-3, 0, 0});
    // The seat moves with the cart, far beyond the floor of 40 by 20, where the hero can't get to
    // it.
    station->Find("Cart")->transform().SetPosition({0, 0, 50});
    Effect("Out").SetComplete(true, flute);
    EXPECT_TRUE(Effect("Out").reacting());
    // A failed boarding must not leave him under the control of the ride.
    EXPECT_FALSE(mover->hasTargetOverrider());
}
