/*
 * Follows music from an instrument into one pipe and out of the other. The instruments stand at
 * the origin, three metres from the near pipe, and the listener stands two metres from the far
 * one, so whatever it hears must have come through. Its relay events are turned into words in
 * `heard`, which the tests take and compare. As the pipes are connected both ways, sound coming
 * out must not be taken as sound going in.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/canvas/Canvas.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneRelay.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// Two pipes far from each other and connected both ways, somebody who plays at the one, somebody who listens at the
/// other.
class MusicalPipeTest : public World {
protected:
    MusicalPipeTest()
    {
        Files::SetContent(CONTENT_DIR);
        // Only the near pipe names an instrument. The far one points back at it, which is what
        // would make an echo possible.
        place = &Make(R"({"name": "Place", "children": [
            {"name": "Near", "template": "templates/tunes/Musical Pipe", "position": [0, 0, 3],
             "components": {"MusicalPipe": {"connectedPipes": ["Far"], "instrumentToUse": "Drum"}}},
            {"name": "Far", "template": "templates/tunes/Musical Pipe", "position": [40, 0, 0],
             "components": {"MusicalPipe": {"connectedPipes": ["Near"]}}},
            {"name": "Listener", "position": [42, 0, 0], "components": {"SphereCollider": {}, "TuneRelay": {}}},
            {"name": "Harmonica", "template": "templates/tunes/Harmonica Music"},
            {"name": "Drum", "template": "templates/tunes/Drum Music"}]})");
        auto& listener = *place->Find("Listener")->Get<TuneRelay>();
        listener.OnStartTuneEffect.Add(&listener, [this](Tune, int level, TuneEmitter&) {
            heard.push_back("start " + std::to_string(level));
        });
        listener.OnStopTuneEffect.Add(&listener, [this](Tune) { heard.push_back("stop"); });
        listener.OnTriggerTuneImpact.Add(&listener,
                                         [this](Tune, int, TuneImpactEmitter&) { heard.push_back("beat"); });
        // Lets the pipes and triggers settle before the first sound.
        Frames(5);
    }

    // The relay's callbacks write to `heard`, so the place has to go while that member still
    // exists. Left to the base class, it would go after the members.
    ~MusicalPipeTest() override { DestroyNow(place); } // what falls silent then is still heard

    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    SceneObject* place;
    std::vector<std::string> heard;
};

TEST_F(MusicalPipeTest, AHeldTuneComesOutOfTheOtherPipe)
{
    auto& harmonica = *place->Find("Harmonica")->Get<TuneEmitter>();
    harmonica.StartSong(3);
    Frames(5);
    EXPECT_THAT(Take(), ElementsAre("start 3"));
    harmonica.transform().SetEuler({0, 130, 0});
    Frames();
    // The mouth of the far pipe turns along with the instrument that plays into the near one.
    EXPECT_NEAR(place->Find("Far/Mouth")->transform().euler().y, 130, 0.1f);
    // Each pipe has emitters of its own to play with. The near one's must stay silent, or the tune
    // would run in a circle.
    EXPECT_FALSE(place->Find("Near/Harmonica Music")->Get<TuneEmitter>()->isPlayingTune()); // no echo
    harmonica.StopSong();
    Frames(5);
    EXPECT_THAT(Take(), ElementsAre("stop"));
}

TEST_F(MusicalPipeTest, EachBeatComesOutOnceAndTheWheelMakesWay)
{
    auto& drum = *place->Find("Drum")->Get<TuneImpactEmitter>();
    const Canvas& wheel = *place->Find("Near")->GetInChildren<Canvas>(true);
    EXPECT_TRUE(wheel.enabled());
    EXPECT_FALSE(place->Find("Far")->GetInChildren<Canvas>(true)->enabled()); // it is for nothing
    drum.EmitPulse(0);
    Play(0.5f);
    // The wheel is still hidden half a second after a beat. After the second beat it is hidden at
    // 0.8 seconds and back at 1.4.
    EXPECT_FALSE(wheel.enabled());
    drum.EmitPulse(0);
    Play(0.8f);
    EXPECT_FALSE(wheel.enabled());
    Play(0.6f);
    EXPECT_TRUE(wheel.enabled());
    // Two pulses, two beats: neither is lost on the way or passed on twice.
    EXPECT_THAT(Take(), ElementsAre("beat", "beat"));

    // One that is played into keeps silent.
    place->Find("Harmonica")->transform().SetPosition({40, 0, 2});
    Frames(5);
    place->Find("Harmonica")->Get<TuneEmitter>()->StartSong(0);
    Frames(2);
    // Throws away what the harmonica itself caused, so only the drum can fill the list.
    Take();
    drum.EmitPulse(0);
    EXPECT_THAT(Take(), IsEmpty());
}
