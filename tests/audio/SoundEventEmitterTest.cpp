/*
 * Checks when a SoundEventEmitter starts and stops its sound: by direct calls, by events of its
 * object, by visitors, particles and pointers, and on its own destruction. The tests choose a play
 * event and a stop event, cause them through the engine and then ask either the emitter or the
 * count of running instances. The two answers can differ, because an instance may go on without
 * the emitter that started it. Most tests run frames between cause and check, so that the engine
 * can pass the event on.
 */
#include "audio/SoundEventEmitter.h"
#include "audio/AudioUtils.h"
#include "audio/ParticleSoundTrigger.h"
#include "audio/SoundWorld.h"
#include "core/messages/CharacterMessages.h"
#include "engine/Authored.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/controls/Button.h"
#include "engine/object/SceneObject.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/window/Screen.h"

class SoundEventEmitterTest : public SoundWorld {
protected:
    static SoundEventEmitter& Emitter(const char* key)
    {
        // Only the key is set, so both events keep their defaults until a test chooses others,
        // which it does before running frames.
        auto& emitter = SceneObject::Create("Emitter").Add<SoundEventEmitter>();
        emitter.audioName = key;
        return emitter;
    }

    using When = SoundEmitterGameEvent;
};

TEST_F(SoundEventEmitterTest, RestartsItsSoundOrLaysAnotherOverIt)
{
    SoundEventEmitter& bell = Emitter("uI_inGame_questNew");
    bell.Play();
    bell.Play();
    EXPECT_EQ(Playing("uI_inGame_questNew"), 1);
    // StartSound restarts the one instance as Play does, while PlaySoundInstance lays a second
    // over it, which makes 2.
    AudioUtils::StartSound(&bell);
    AudioUtils::PlaySoundInstance(&bell);
    EXPECT_EQ(Playing("uI_inGame_questNew"), 2);
    // Just one of the two overlaid instances ends here; the other plays on.
    AudioUtils::StopSound(&bell);
    EXPECT_EQ(Playing("uI_inGame_questNew"), 1);

    // A disabled emitter isn't started by PlaySound, and a null emitter is accepted and ignored.
    bell.SetEnabled(false);
    AudioUtils::PlaySound(&bell);
    AudioUtils::PlaySound(nullptr);
    EXPECT_FALSE(bell.IsPlaying());

    SoundEventEmitter& once = Emitter("amb_meadow");
    once.triggerOnce = true;
    once.Play();
    once.Stop();
    once.Play();
    EXPECT_FALSE(AudioUtils::IsPlaying(&once) && Playing("amb_meadow"));
}

TEST_F(SoundEventEmitterTest, PlaysAndStopsWithWhatHappensToItsObject)
{
    SoundEventEmitter& creek = Emitter("amb_water_creek");
    creek.playEvent = When::ObjectStart;
    creek.stopEvent = When::ObjectDisable;
    EXPECT_FALSE(creek.IsPlaying());
    // ObjectStart comes with the first frames and not when the component is added, so the creek is
    // silent up to here.
    Frames();
    EXPECT_TRUE(creek.IsPlaying());
    creek.object().SetActive(false);
    EXPECT_EQ(Playing("amb_water_creek"), 0);

    SceneObject& dancer = SceneObject::Create("Dancer");
    SoundEventEmitter& steps = Emitter("amb_meadow");
    // Animation events count when they are sent to the dancer. The same "LIFT" sent to another
    // object, here the creek's, starts nothing.
    steps.animEventTarget = &dancer;
    // Both events are of the same kind, so the names "LIFT" and "LAND" alone decide between
    // starting and stopping.
    steps.playEvent = steps.stopEvent = When::AnimationEvent;
    steps.animBeginName = "LIFT";
    steps.animEndName = "LAND";
    Frames();
    Messenger::Dispatch(NAnimationEvent{.eventName = "LIFT"}, &creek.object());
    EXPECT_FALSE(steps.IsPlaying());
    Messenger::Dispatch(NAnimationEvent{.eventName = "LIFT"}, &dancer);
    EXPECT_TRUE(steps.IsPlaying());
    Messenger::Dispatch(NAnimationEvent{.eventName = "LAND"}, &dancer);
    EXPECT_FALSE(steps.IsPlaying());
}

TEST_F(SoundEventEmitterTest, HearsVisitorsWithItsTag)
{
    SoundEventEmitter& zone = Emitter("amb_meadow");
    zone.playEvent = When::TriggerEnter;
    zone.stopEvent = When::TriggerExit;
    zone.collisionTag = "Player";
    zone.object().Add<BoxCollider>().SetTrigger(true);

    SceneObject& visitor = SceneObject::Create("Visitor");
    // A kinematic body isn't moved by gravity, so the visitor stays exactly where the test puts
    // it.
    visitor.Add<RigidBody>().SetKinematic(true);
    SceneObject::Create("Foot", &visitor).Add<SphereCollider>();
    // The visitor stands inside the zone from the start, but without the tag its entry is ignored.
    Frames(3);
    EXPECT_FALSE(zone.IsPlaying());

    visitor.SetTag("Player"); // the body's, not the collider's own
    // Entering means crossing the border, so the visitor, now tagged, is taken out to 9 and
    // brought back to cause a new entry.
    visitor.transform().SetPosition({9, 0, 0});
    Frames(3);
    visitor.transform().SetPosition({0, 0, 0});
    Frames(3);
    EXPECT_TRUE(zone.IsPlaying());
    visitor.transform().SetPosition({9, 0, 0});
    Frames(3);
    EXPECT_FALSE(zone.IsPlaying());
}

TEST_F(SoundEventEmitterTest, ItsSoundGoesWithItUnlessItIsShortAndAnotherEventStopsIt)
{
    SoundEventEmitter& found = Emitter("interactables_key_pickUp");
    SoundEventEmitter& rope = Emitter("interactables_climbSpot_letGo");
    SoundEventEmitter& meadow = Emitter("amb_meadow");
    // These two wait for an animation event to stop them, so only the length of the sound tells
    // them apart: the short one may play out, the meadow is ended. The key's emitter keeps its
    // default stop event, and its sound ends with it.
    rope.stopEvent = meadow.stopEvent = When::AnimationEvent;
    for (SoundEventEmitter* each : {&found, &rope, &meadow}) {
        each->Play();
        Destroy(each);
    }
    Frames(2);
    EXPECT_EQ(Playing("interactables_key_pickUp"), 0);
    EXPECT_EQ(Playing("interactables_climbSpot_letGo"), 1);
    EXPECT_EQ(Playing("amb_meadow"), 0); // nobody could stop it any more
}

TEST_F(SoundEventEmitterTest, IsHeardWheneverParticlesComeOrGo)
{
    // With a rate of 0, particles come only from Emit, and each lives for one second, so the test
    // knows when one comes or goes.
    SceneObject& tap = Make(R"({"name": "Tap", "components": {
        "SoundEventEmitter": {"audioName": "amb_water_creek"},
        "ParticleSystem": {"rateOverTime": 0, "lifetime": 1},
        "ParticleSoundTrigger": {"particleSound": "Tap"}}})");
    auto& drops = *tap.Get<ParticleSystem>();
    auto& drip = *tap.Get<SoundEventEmitter>();
    // Silences the drip first, so that a true answer means it was started anew within the two
    // frames and isn't merely still running from before.
    auto isHeard = [&] {
        drip.Stop(true);
        Frames(2);
        return drip.IsPlaying();
    };
    EXPECT_FALSE(isHeard());
    drops.Emit(1);
    EXPECT_TRUE(isHeard());
    // The drop is still alive but nothing has come or gone since the last check, so the sound
    // isn't started again.
    EXPECT_FALSE(isHeard());
    Play(1);
    EXPECT_TRUE(drip.IsPlaying()); // it has gone
    // With emits off, even an explicit Emit brings no sound.
    drops.emits = false;
    drops.Emit(1);
    EXPECT_FALSE(isHeard());
}

TEST_F(SoundEventEmitterTest, LooksOnAtAPointerOnScreensAndInTheWorld)
{
    // The size makes (400, 300) the middle of the screen, where the camera looks straight at the
    // creek, while the button sits at the corner and holds (5, 5).
    Screen::SetSize(800, 600);
    auto& events = SceneObject::Create("Events").Add<EventSystem>();
    SceneObject& canvas =
        Make(R"({"name": "Canvas", "components": {"Canvas": {}, "GraphicRaycaster": {}}, "children": [
        {"name": "Button", "components": {"Button": {}, "RectTransform": {"anchorMin": [0, 0], "anchorMax": [0, 0]}},
         "children": [{"name": "Face", "components": {"Image": {}, "SoundEventEmitter": {
            "audioName": "amb_meadow", "playEvent": "MouseDown", "stopEvent": "MouseUp"}}}]}]})");
    int clicks = 0;
    // The emitter sits on the button's child and takes the press for itself as well; the count
    // shows that the button still gets its click.
    canvas.Find("Button")->Get<Button>()->onClick.Add(nullptr, [&] { ++clicks; });
    auto& face = *canvas.Find("Button/Face")->Get<SoundEventEmitter>();
    Make(R"({"name": "Camera", "position": [0, 0, -9], "components": {"Camera": {}}})");
    SceneObject& creek = Make(R"({"name": "Creek", "components": {"BoxCollider": {}, "SoundEventEmitter": {
        "audioName": "amb_water_creek", "playEvent": "MouseEnter", "stopEvent": "MouseExit"}}})");
    Frames();

    events.PressPointer(-1, {5, 5});
    EXPECT_TRUE(face.IsPlaying());
    events.ReleasePointer(-1, {5, 5});
    EXPECT_FALSE(face.IsPlaying());
    EXPECT_EQ(clicks, 1) << "the button has its press all the same";

    events.MovePointer(-1, {400, 300});
    EXPECT_TRUE(creek.Get<SoundEventEmitter>()->IsPlaying());
    // The pointer moves from the creek in the world onto the button on the canvas, which has to
    // count as leaving the creek.
    events.MovePointer(-1, {5, 5});
    EXPECT_FALSE(creek.Get<SoundEventEmitter>()->IsPlaying());
}
