/*
 * Checks components that turn what happens to a thing into sound: completion, tunes, progress,
 * movement, falls, level phases, entering a place and climbing. The fixture authors one object
 * with a child emitter for each sound, named like the sound, so that a controller's JSON can refer
 * to it by that name. A test then raises events, sends messages or moves the object and compares
 * what is heard. Short sounds ring on until time passes, so several steps first play a few seconds
 * to let them end.
 */
#include "audio/SoundEventEmitter.h"
#include "audio/SoundWorld.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneWorld.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class StateSoundsTest : public TuneWorld {
protected:
    StateSoundsTest() : TuneWorld("sounds") {}

    /// Content with an emitter for each sound, as a child that is called like it.
    SceneObject& Sounding(const std::string& components, std::vector<std::string> sounds)
    {
        // Joins the children as JSON text, with a comma before every one but the first; no sounds
        // give an empty list.
        std::string children;
        for (const std::string& sound : sounds)
            children += (children.empty() ? "" : ",") + (R"({"name": ")" + sound) +
                        R"(", "components": {"SoundEventEmitter": {"audioName": ")" + sound + R"("}}})";
        std::string authored =
            R"({"name": "Thing", "components": {)" + components + R"(}, "children": [)" + children + "]}";
        SceneObject& thing = Make(authored.c_str());
        BeginLevel(thing);
        // Replaces the former list, so Heard() speaks of the thing made last.
        _sounds = std::move(sounds);
        return thing;
    }

    /// What plays of the sounds, fading ones not counted.
    std::vector<std::string> Heard()
    {
        // The result follows the order in which the sounds were given to Sounding(), not the order
        // in which they started. Expected lists must be written in that order.
        std::vector<std::string> heard;
        for (const std::string& sound : _sounds)
            if (Playing(sound))
                heard.push_back(sound);
        return heard;
    }

private:
    std::vector<std::string> _sounds;
};

static const std::string creek = "amb_water_creek", meadow = "amb_meadow", insects = "amb_insects",
                         key = "interactables_key_pickUp", drop = "interactables_bucket_drop";

TEST_F(StateSoundsTest, StatesSoundWhenTheyBeginLastAndEnd)
{
    SceneObject& thing = Sounding(R"("TuneEffect": {},
        "CompleteStateSoundController": {"stateProvider": "Thing", "completedSound": "interactables_key_pickUp",
            "completeLoopSound": "amb_meadow", "uncompletedSound": "interactables_bucket_drop"},
        "ActiveStateSoundController": {"stateProvider": "Thing", "inactiveLoopSound": "amb_insects"})",
                                  {key, meadow, drop, insects});
    // Not completed and not active from the start, so the short sound for the one and the loop for
    // the other are both heard.
    EXPECT_THAT(Heard(), ElementsAre(drop, insects));
    // Lets the bucket's drop ring out, or it would still be counted after completion.
    Play(5);
    // Completion also ends the inactive loop: the insects stop while the key and the meadow begin.
    thing.Get<TuneEffect>()->SetComplete(true, nullptr);
    EXPECT_THAT(Heard(), ElementsAre(key, meadow));
    Play(5);
    // Goes back all the way: the completed loop ends, and the sounds of the beginning return.
    thing.Get<TuneEffect>()->ResetCompleteness();
    EXPECT_THAT(Heard(), ElementsAre(drop, insects));
}

TEST_F(StateSoundsTest, AnsweringATuneIsHeardFromItsStartToItsEnd)
{
    // Effects and reactors must sound alike. The kind is pasted in twice, once for the component
    // and once for its sound controller.
    for (std::string kind : {"TuneEffect", "TuneReactor"}) {
        SceneObject& thing = Sounding('"' + kind + R"(": {"playTime": 2}, ")" + kind + R"(SoundController": {
            "tuneReactor": "Thing", "followSound": "amb_meadow", "startSound": "interactables_bucket_grab",
            "stopSound": "interactables_bucket_drop", "completeSound": "interactables_key_pickUp"})",
                                      {meadow, "interactables_bucket_grab", drop, key});
        auto& piper = SceneObject::Create("Piper").Add<TuneEmitter>();
        // Calls whichever of the two interfaces the thing has, so the steps below serve both
        // kinds.
        auto play = [&](bool on) {
            if (auto* effect = thing.Get<ITuneEffect>())
                on ? effect->StartTuneEffect(Tune::Lure, 0, piper)
                   : effect->StopTuneEffect(Tune::Lure, piper);
            else if (auto* reactor = thing.Get<ITuneReactor>())
                on ? reactor->StartTuneEffect(Tune::Lure, 0, piper)
                   : reactor->StopTuneEffect(Tune::Lure, piper);
        };
        play(true);
        EXPECT_THAT(Heard(), ElementsAre(meadow, "interactables_bucket_grab"));
        play(false);
        // The following loop stops at once. No time has passed, so the start sound is still
        // ringing beside the stop sound.
        EXPECT_THAT(Heard(), ElementsAre("interactables_bucket_grab", drop));
        play(true);
        // Long enough for the start and stop sounds to end before completion.
        Play(5);
        thing.Get<ICompletable>()->SetComplete(true, &piper);
        // Ending a tune after completion must not add the stop sound; the completion sound is
        // heard alone.
        play(false);
        EXPECT_THAT(Heard(), ElementsAre(key));
        Play(5);
        // The next round makes another object called "Thing".
        DestroyNow(&thing);
    }
}

struct Tank : Component, IProgressProvider {
    // Stays 0 throughout, so the expected sounds have to come from what the event carries.
    float progress() const override { return 0; }
    Event<float, float>& OnProgressChanged() override { return changed; }
    // Carries the new progress and the change that led to it: (0.5, 0.1) is filling, (0.4, -0.1)
    // is draining.
    Event<float, float> changed;
};
COMPONENT(Tank);

TEST_F(StateSoundsTest, ProgressIsHeardWhileItChanges)
{
    SceneObject& thing = Sounding(R"("Tank": {}, "ProgresSoundController": {"progressProvider": "Thing",
        "fillingProgressSound": "amb_water_creek", "drainingProgressSound": "amb_meadow"})",
                                  {creek, meadow});
    auto& changed = thing.Get<Tank>()->changed;
    changed(0.5f, 0.1f);
    EXPECT_THAT(Heard(), ElementsAre(creek));
    Play(0.15f);
    // A change of direction swaps the sounds immediately.
    changed(0.4f, -0.1f);
    EXPECT_THAT(Heard(), ElementsAre(meadow));
    Play(0.15f);
    EXPECT_THAT(Heard(), ElementsAre(meadow));
    // A sound outlasts the last change by a little: 0.15 seconds later it is still heard, after
    // 0.25 it is gone.
    Play(0.1f);
    EXPECT_THAT(Heard(), ElementsAre());

    changed(1, 0.6f);
    // Switched off in the same moment as its last change, the thing must not leave a sound
    // running.
    thing.Get<Tank>()->object().SetActive(false); // gone when full
    EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(StateSoundsTest, MovementIsHeardOnceItLastsAndRestHasFadedOut)
{
    SceneObject& thing = Sounding(R"("MovementSoundController": {"idleSound": "amb_meadow",
        "movementDettectionAxis": [1, 0, 0], "movingSound": "amb_water_creek", "movingNegativeSound": "amb_insects"})",
                                  {meadow, creek, insects});
    // Moves by the step along x, the axis the controller watches, and runs a frame after every
    // step. A step of 0 is a frame of rest.
    auto move = [&](float step, int frames) {
        for (int i = 0; i < frames; ++i) {
            thing.transform().SetPosition(thing.transform().position() + Vector3(step, 0, 0));
            Frames();
        }
    };
    move(0, 150);
    EXPECT_THAT(Heard(), ElementsAre(meadow));
    // Five moving frames are still taken for rest; the sixth one ends the idle sound.
    move(0.1f, 5);
    EXPECT_THAT(Heard(), ElementsAre(meadow));
    move(0.1f, 1);
    EXPECT_THAT(Heard(), ElementsAre()); // the meadow fades for two seconds
    move(0.1f, 60);
    EXPECT_THAT(Heard(), ElementsAre());
    // The moving sound waits for the fade to end: nothing after 60 more frames, the creek after
    // 130.
    move(0.1f, 70);
    EXPECT_THAT(Heard(), ElementsAre(creek));

    // Between the two directions there is no wait; one frame the other way is enough.
    move(-0.1f, 1);
    EXPECT_THAT(Heard(), ElementsAre(insects));
    // Four frames of rest are too few to end the movement.
    move(0, 4); // no way back to the other sound
    EXPECT_THAT(Heard(), ElementsAre(insects));
    // After a longer rest the idle sound is back.
    move(0, 130);
    EXPECT_THAT(Heard(), ElementsAre(meadow));

    for (int start : {7, 8}) { // what moves in every other frame moves, whenever the meadow has faded out
        move(0, 150);
        // Seven or eight steps shift the pattern by one frame, so the end of the fade meets a
        // moving frame in one round and a resting frame in the other.
        move(0.1f, start);
        for (int i = 0; i < 75; ++i) {
            move(0, 1);
            move(0.1f, 1);
        }
        EXPECT_THAT(Heard(), ElementsAre(creek));
    }

    move(0.1f, 130);
    // The thing was authored with this one controller, so asking for any component finds it.
    // Disabling it has to silence the creek that is playing.
    thing.Get<Component>()->SetEnabled(false);
    EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(StateSoundsTest, WhatFallsIsHeardWhenItLiesStill)
{
    SceneObject& thing = Sounding(R"("VerticalMovementSoundController": {
        "fallingStoppedSound": "interactables_bucket_drop"})",
                                  {drop});
    // Sets the height, runs one frame and tells whether anything is heard after it.
    auto at = [&](float height) {
        thing.transform().SetPosition({0, height, 0});
        Frames();
        return !Heard().empty();
    };
    // The pause at 1.75 follows a single step down and stays silent. The rest at 1.5 follows two
    // steps in a row, and its second frame brings the sound.
    for (float height : {2.0f, 1.75f, 1.75f, 1.6f, 1.5f})
        EXPECT_FALSE(at(height));
    EXPECT_TRUE(at(1.5f));
}

TEST_F(StateSoundsTest, LevelsSoundWhileTheyPlayAndPlacesSwapTheirSounds)
{
    SceneObject& thing = Sounding(R"("LevelAudioStart": {"audioObject": "amb_insects"},
        "BoxCollider": {"isTrigger": true}, "SwapSoundEmitters": {
            "emitterOnEnter": "amb_meadow", "emitterOnExit": "amb_water_creek", "collisionTag": "Player"})",
                                  {meadow, creek, insects});
    EXPECT_TRUE(thing.Find(insects)->activeSelf()); // it came into a level that plays
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_FALSE(thing.Find(insects)->activeSelf());
    Messenger::Dispatch(NLevelReady{});
    EXPECT_TRUE(thing.Find(insects)->activeSelf());

    SceneObject& visitor = SceneObject::Create("Visitor");
    visitor.Add<RigidBody>().SetKinematic(true);
    visitor.Add<SphereCollider>();
    // Three frames give physics time to report the entry or exit before listening.
    auto visit = [&](float x) {
        visitor.transform().SetPosition({x, 0, 0});
        Frames(3);
        return Heard();
    };
    visit(9);
    // An untagged visitor changes nothing; the tag is put on outside, so that the next entry is
    // the first one that counts.
    EXPECT_THAT(visit(0), ElementsAre());
    visit(9);
    visitor.SetTag("Player");
    EXPECT_THAT(visit(0), ElementsAre(meadow));
    // Leaving swaps the two: the creek starts and the meadow stops.
    EXPECT_THAT(visit(9), ElementsAre(creek));
    // The message has the same effect as an entry, though the visitor is still outside at 9.
    Messenger::Dispatch(CSwapEndMusic{.startEndMusic = true});
    EXPECT_THAT(Heard(), ElementsAre(meadow));

    Messenger::Dispatch(CLevelUnload{});
    // Waits until the level is no longer ready, with a limit of 500 frames so that the test can't
    // hang.
    for (int i = 0; i < 500 && LevelManager::isReady(); ++i)
        Frames();
    SceneObject& early =
        Make(R"({"name": "Early", "components": {"LevelAudioStart": {"audioObject": "Birds"}},
        "children": [{"name": "Birds"}]})");
    // Made while no level is ready, the birds are off until the message comes. The thing above,
    // made in a running level, had its sound on at once.
    EXPECT_FALSE(early.Find("Birds")->activeSelf());
    Messenger::Dispatch(NLevelReady{});
    EXPECT_TRUE(early.Find("Birds")->activeSelf());
}

TEST_F(StateSoundsTest, ClimbingSoundsLikeWhatIsClimbed)
{
    SceneObject& thing = Sounding(R"("ClimbSurfaceParameterController": {"emitters": ["player_climb", ""]})",
                                  {"player_climb"});
    // Runs a frame first so that a message just sent can take effect, then reads the value set on
    // the emitter; -1 means that none has been set.
    auto surface = [&] {
        Frames();
        const auto& holders = thing.Find("player_climb")->Get<SoundEventEmitter>()->paramHolders;
        return holders.empty() ? -1 : holders[0].value;
    };
    EXPECT_EQ(surface(), -1);
    Messenger::Dispatch(NClimbSurfaceSet{.surface = OrvanelClimbSurface::WoodLadder});
    // A wooden ladder arrives at the emitter as the value 3.
    EXPECT_EQ(surface(), 3);
}
