/*
 * Tests who hears a held tune from TuneEmitter and a single pulse from TuneImpactEmitter. Ears are
 * small objects that write down each call they get, and Around is the area that decides what is in
 * view. A tune is followed over frames, as ears move in and out between StartSong and StopSong,
 * while a pulse is delivered at once inside EmitPulse. Several tests let an ear act on the emitter
 * or on other ears while it is being told, so the emitters must bear changes in the middle of
 * their rounds.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// Keeps what it hears.
struct Ear : Component, ITuneReactor, ITuneImpactReactor {
    std::vector<std::string> heard;
    // The answers to the emitter's questions: whether the ear goes on hearing outside the range,
    // whether height is left out for it, and whether it causes a loud ending.
    bool keeps = false, isDeafToHeight = false, isLoud = false;
    // Does nothing unless a test replaces it, so Hear can call it without a check.
    std::function<void()> onHeard = [] {};

    SceneObject& sceneObject() override { return object(); }
    void StartTuneEffect(Tune, int level, TuneEmitter&) override { Hear("start " + std::to_string(level)); }
    void StopTuneEffect(Tune, TuneEmitter&) override { Hear("stop"); }
    void TriggerTuneImpact(Tune, int level, TuneImpactEmitter&) override
    {
        Hear("beat " + std::to_string(level));
    }
    bool ReactsToTune(Tune) const override { return true; }
    bool keepOutsideTuneRange() const override { return keeps; }
    bool ignoreHeightDifference() const override { return isDeafToHeight; }
    bool IsTriggeringLoudEnding(Tune) const override { return isLoud; }

    void Hear(std::string what)
    {
        // Noted before the callback runs, because the callback may stop the song and so come back
        // here. The other way round, "stop" would stand before its own "start 0".
        heard.push_back(std::move(what));
        onHeard();
    }
};

/// Reaches three metres.
struct Around : Component, IVisionArea {
    bool isShown = true;
    float fade = 0;

    void SetVisible(bool visible, bool) override { isShown = visible; }
    bool IsPositionVisible(Vector3 place) const override
    {
        // The border belongs to the area, and height counts in the distance.
        return glm::distance(place, transform().position()) <= 3;
    }
    float MaxExtent(Vector3) const override { return 3; }
    void UpdateFade(float progress) override { fade = progress; }
};

// Lets the authored JSON below name this component. Ear is added in code and does not need it.
COMPONENT(Around);

class EmitterTest : public World {
protected:
    static Ear& AddEar(Vector3 place)
    {
        SceneObject& object = SceneObject::Create("Ear");
        object.transform().SetPosition(place);
        // Gives the emitters' triggers something to touch.
        object.Add<SphereCollider>().SetRadius(0.1f);
        return object.Add<Ear>();
    }

    // Empties the list as well, so the next check sees only what came after this one.
    static std::vector<std::string> Taken(Ear& ear) { return std::exchange(ear.heard, {}); }

    // The trigger reaches five metres but the area only three, so an ear four metres away touches
    // the flute without being in view.
    SceneObject& flute = Make(R"({"name": "Flute", "components": {
        "Around": {}, "SphereCollider": {"isTrigger": true, "radius": 5},
        "TuneEmitter": {"tune": "Sleep", "area": "Flute", "collider": "Flute", "limitHeightDifference": true}}})");
    SceneObject& drum = Make(R"({"name": "Drum", "components": {
        "Around": {}, "SphereCollider": {"isTrigger": true, "radius": 5},
        "TuneImpactEmitter": {"tune": "Scare", "area": "Drum"}}})");
    // These read the two objects above and must stay declared after them, since members are
    // initialised in the order of declaration.
    TuneEmitter& song = *flute.Get<TuneEmitter>();
    TuneImpactEmitter& beat = *drum.Get<TuneImpactEmitter>();
};

TEST_F(EmitterTest, AHeldTuneFollowsWhoComesAndGoes)
{
    Ear &near = AddEar({1, 0, 0}), &far = AddEar({4, 0, 0}), &loyal = AddEar({0, 0, 1});
    loyal.keeps = loyal.isLoud = true;
    // Time for the triggers to notice the new colliders before the song asks who is there.
    Frames(3);
    EXPECT_THAT(near.heard, IsEmpty());
    song.StartSong(2);
    EXPECT_FALSE(song.isSatisfied());
    EXPECT_TRUE(flute.Get<Around>()->isShown);
    EXPECT_THAT(Taken(near), ElementsAre("start 2"));
    EXPECT_THAT(far.heard, IsEmpty());

    // Near goes from 1 to 4 metres and out of view, far comes from 4 to 2, and loyal leaves even
    // the five-metre trigger but asked to be kept.
    near.transform().SetPosition({4, 0, 0});
    far.transform().SetPosition({2, 0, 0});
    loyal.transform().SetPosition({0, 0, 9});
    Frames(2);
    EXPECT_THAT(Taken(near), ElementsAre("stop"));
    EXPECT_THAT(Taken(far), ElementsAre("start 2"));
    EXPECT_THAT(Taken(loyal), ElementsAre("start 2"));
    EXPECT_TRUE(song.HasLoudEndingReactors());
    song.StopSong();
    EXPECT_THAT(Taken(far), ElementsAre("stop"));
    EXPECT_THAT(Taken(loyal), ElementsAre("stop"));
    EXPECT_FALSE(song.HasLoudEndingReactors());
    // Being kept lasts for one song only. Loyal is still nine metres away and is not picked up
    // again, while far at two metres is.
    song.StartSong(0);
    EXPECT_THAT(far.heard, ElementsAre("start 0"));
    EXPECT_THAT(loyal.heard, IsEmpty());
}

TEST_F(EmitterTest, WhoHearsASongCanEndIt)
{
    Ear &first = AddEar({1, 0, 0}), &second = AddEar({2, 0, 0});
    Frames(3);
    first.onHeard = [&] {
        // Stopping calls this ear again, with "stop". The song already counts as satisfied by
        // then, so the check keeps StopSong from being called a second time.
        if (!song.isSatisfied())
            song.StopSong();
    };
    song.StartSong(0);
    EXPECT_TRUE(song.isSatisfied());
    EXPECT_THAT(first.heard, ElementsAre("start 0", "stop"));
    // The song ended before the second ear had its turn, so it gets a "stop" that had no "start".
    // Reactors have to accept that.
    EXPECT_THAT(second.heard, ElementsAre("stop")); // and no start after it
}

TEST_F(EmitterTest, WhoWasSwitchedOffDuringASongDoesNotHearTheNext)
{
    Ear& loyal = AddEar({1, 0, 0});
    loyal.keeps = true;
    Frames(3);
    song.StartSong(0);
    loyal.object().SetActive(false);
    Frames(2);
    song.StopSong();
    EXPECT_THAT(Taken(loyal), ElementsAre("start 0", "stop"));
    // Too far away to be found anew, so a "start" could only come from an entry left over from the
    // first song.
    flute.transform().SetPosition({50, 0, 0});
    song.StartSong(0);
    EXPECT_THAT(loyal.heard, IsEmpty());
}

TEST_F(EmitterTest, HeightCanMatter)
{
    // All three stand straight above the flute. A difference of 2 is allowed and 2.1 is not,
    // though both lie within the three metres; the one at 4 is beyond them and hears only because
    // its height is ignored.
    Ear &low = AddEar({0, 2, 0}), &high = AddEar({0, 2.1f, 0}), &light = AddEar({0, 4, 0});
    light.isDeafToHeight = true;
    Frames(3);
    song.StartSong(0);
    EXPECT_THAT(low.heard, ElementsAre("start 0"));
    EXPECT_THAT(high.heard, IsEmpty());
    EXPECT_THAT(light.heard, ElementsAre("start 0"));
}

TEST_F(EmitterTest, APulseHitsAllInViewAlsoWhenTheyDestroyEachOther)
{
    Ear &first = AddEar({1, 0, 0}), &second = AddEar({2, 0, 0}), &third = AddEar({0, 0, 2});
    Frames(3);
    // The handle is held instead of a plain pointer because the second pulse runs this again, when
    // the object is already gone. The reference `second` must not be used after the first pulse.
    first.onHeard = [second = Ref(&second.object())] { DestroyNow(second); };
    beat.EmitPulse(1);
    EXPECT_THAT(first.heard, ElementsAre("beat 1"));
    EXPECT_THAT(third.heard, ElementsAre("beat 1"));

    Play(0.1f);
    beat.EmitPulse(1);
    // Now 0.26 seconds after the first pulse but only 0.16 after the second, so the area is still
    // shown only if the second pulse began the time anew.
    Play(0.16f); // the first flash would be over
    EXPECT_TRUE(drum.Get<Around>()->isShown);
    Play(0.1f);
    EXPECT_FALSE(drum.Get<Around>()->isShown);
    // The fade runs to its end value before the area is hidden.
    EXPECT_EQ(drum.Get<Around>()->fade, 1);
}
