/*
 * Runs characters from the game's own content, and a few made from JSON, through walking, jumping,
 * turning and talking. The tests set a speed or direction or dispatch a message, let frames or
 * seconds pass, and then read the animator, the transforms or the marks that the animation told. A
 * Diary collects those marks as one text, so their order can be compared. As real templates and
 * clips are used, a change in the content can make these tests fail without a change in the code.
 * Many of them need a camera, because what a character shows depends on the view.
 */
#include "core/messages/DialogueMessages.h"
#include "core/messages/PlayerMessages.h"
#include "dialogue/Speakers.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "figures/AnimationEventReceiver.h"
#include "figures/BaseCharacterAnimation.h"
#include "figures/Bystander.h"
#include "figures/DirectionControllers.h"
#include "presentation/effects/TrailParticle.h"

/// Writes down what the animation of an object tells.
struct Diary : Object {
    explicit Diary(SceneObject& target)
    {
        // It listens to this one target, so marks of other objects don't get into the text.
        Messenger::AddListener<NAnimationEvent, &Diary::Note>(this, &target);
    }

    // The space after a name also stands after the last one, so expected texts must end with a
    // space.
    void Note(NAnimationEvent& message) { text += message.eventName + " "; }

    std::string text;
};

class CharactersTest : public World {
protected:
    CharactersTest() { Files::SetContent(CONTENT_DIR); }

    /// The game's own hero, without anybody who moves him.
    BaseCharacterAnimation& AddWanderer()
    {
        SceneObject& wanderer = Clone(*Assets::Load<SceneObject>("templates/Wanderer"));
        return *wanderer.Get<BaseCharacterAnimation>();
    }
};

TEST_F(CharactersTest, TheWandererWalksRunsAndJumpsInTimeWithItsMarks)
{
    // The camera stands ten units back and has the wanderer in view. Out of sight he wouldn't be
    // posed, as the next test shows.
    SceneObject::Create("Camera").Add<Camera>().transform().SetPosition({0, 1, -10});
    BaseCharacterAnimation& wanderer = AddWanderer();
    auto& animator = *wanderer.object().Get<Animator>();
    Frames();
    // The diary starts after the first frame, so marks told up to then are not in it.
    Diary diary(wanderer.object());
    wanderer.SetMoveSpeedAndDirection(1, {0, 0, 1}, false);
    Frames();
    // One frame brings 0.08 of the wanted 1.
    EXPECT_NEAR(animator.GetFloat("movementSpeed"), 0.08f, 1e-4f); // it gathers speed
    Play(1);
    EXPECT_EQ(animator.current().name, "Walk");
    EXPECT_NE(diary.text.find("AudioFootstep AudioFootstep AudioFootstep "), std::string::npos) << diary.text;

    Time::SetScale(0);
    Frames();
    // Stopped time has frames without length, in which a gradual slowing would change nothing. The
    // speed must therefore be set to zero directly, so that he doesn't walk on the spot.
    EXPECT_EQ(animator.GetFloat("movementSpeed"), 0);
    Time::SetScale(1);
    wanderer.SetMoveSpeedAndDirection(1.6f, {}, false);
    Play(1);
    EXPECT_EQ(animator.current().name, "Run");

    wanderer.SetMoveSpeedAndDirection(0, {}, false);
    Play(1);
    // The text is compared as a whole below, so the footsteps from before have to go first.
    diary.text.clear();
    wanderer.SetTrigger("jump");
    Play(1);
    // This is the full order of a jump, down to the return to idle. Sounds and effects that wait
    // for these marks depend on none being lost, doubled or swapped.
    EXPECT_EQ(diary.text, "JUMP_ENTER AudioJump JUMP_LIFTOFF AudioLand JUMP_COMPLETE IDLE_ENTER ");
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(CharactersTest, OutOfSightItOnlyTells)
{
    // The camera itself isn't moved in this test; it follows the virtual camera, so turning View
    // turns what is seen.
    Make(R"({"name": "Eye", "components": {"Camera": {}, "CameraBrain": {}}})");
    Transform& view = Make(R"({"name": "View", "components": {"VirtualCamera": {}}})").transform();
    view.SetPosition({0, 1, -10});
    BaseCharacterAnimation& wanderer = AddWanderer();
    const Transform& leg = wanderer.object().Find("Hips/Left Leg")->transform();
    auto& hat = *wanderer.object().Find("Hips/Torso/Head/Hat")->Get<MeshRenderer>();
    wanderer.SetMoveSpeedAndDirection(1, {}, false);
    Play(0.5f);
    EXPECT_FALSE(hat.renderingOff);

    view.SetEuler({0, 180, 0});
    // The turned view takes effect with the frames, so the pose is noted after them. Noted while
    // he was still in view, the leg could move on and fail the comparison.
    Frames(2);
    Vector3 pose = leg.localEuler();
    Diary diary(wanderer.object());
    Play(0.6f);
    EXPECT_TRUE(hat.renderingOff);
    EXPECT_EQ(leg.localEuler(), pose);
    // The limbs rest, but the animation goes on and its marks still come, so whatever depends on
    // them keeps working off screen.
    EXPECT_NE(diary.text, "");
}

TEST_F(CharactersTest, MarksAreToldOnceAFrameUnlessSwallowed)
{
    SceneObject& dancer = Make(R"({"name": "Dancer", "components": {"MeshRenderer": {},
        "AnimationEventReceiver": {"messageTarget": "Dancer", "renderer": "Dancer"}}})");
    Diary diary(dancer);
    auto& receiver = *dancer.Get<AnimationEventReceiver>();
    // The second DIG falls into the same frame as the first and is dropped. CRANK_END is another
    // name and passes.
    for (const char* name : {"DIG", "DIG", "CRANK_END"})
        receiver.StateEvent(name);
    Frames();
    // While the renderer is off, a mark is dropped and isn't noted as told, so the same name can
    // still pass later in this frame.
    dancer.Get<MeshRenderer>()->SetEnabled(false);
    receiver.StateEvent("DIG");
    dancer.Get<MeshRenderer>()->SetEnabled(true);
    receiver.StateEvent("DIG"); // the frame doesn't count as told
    // The first frame gives "DIG CRANK_END ", the second a single "DIG ", from the call with the
    // renderer on.
    EXPECT_EQ(diary.text, "DIG CRANK_END DIG ");

    SceneObject& silent =
        Make(R"({"name": "Silent", "components": {"AnimationEventKiller": {"messageTarget": "Silent"}}})");
    Diary empty(silent);
    auto& killer = *silent.Get<AnimationEventKiller>();
    // The mark is called by its name through the type description, and the killer must answer to
    // that name without passing anything on.
    killer.type().FindCall("AudioFootstep")->call(static_cast<Object*>(&killer), {});
    EXPECT_EQ(empty.text, "");
}

TEST_F(CharactersTest, SpeedIsMappedAndDialoguesMoveTheirCharacter)
{
    BaseCharacterAnimation::SpeedParameterMapping mapping{"pace", 0, 2, 1, 3};
    // The range 0 to 2 goes to 1 to 3. The sign of the input is dropped, so -1 counts as 1 and
    // gives 2. Nothing is clamped, so 4 lies beyond the range and gives 5.
    EXPECT_EQ(mapping.Map(-1), 2);
    EXPECT_EQ(mapping.Map(4), 5);
    mapping.fromMax = 0;
    // A source range without width can't be divided by; the lower end of the target, 1, is the
    // answer for any speed.
    EXPECT_EQ(mapping.Map(4), 1);

    BaseCharacterAnimation& wanderer = AddWanderer();
    auto& animator = *wanderer.object().Get<Animator>();
    Frames();
    CDialogueSetCharacterAnimation jump{.animationName = "jump", .animationFloat = 1.f};
    Messenger::Dispatch(jump, CharacterIds::Orvanel);
    EXPECT_FALSE(animator.GetBool("jump")); // numbers do nothing
    jump.animationFloat.reset();
    // The same message under another id must not reach the wanderer, or one character's lines
    // would move the others.
    Messenger::Dispatch(jump, CharacterIds::None);
    EXPECT_FALSE(animator.GetBool("jump"));
    Messenger::Dispatch(jump, CharacterIds::Orvanel);
    EXPECT_TRUE(animator.GetBool("jump"));
}

TEST_F(CharactersTest, TheBodyNearestToTheMiddleSpeaks)
{
    SceneObject::Create("Camera").Add<Camera>();
    // Without a body in the scene the answer is null, which callers have to expect.
    EXPECT_EQ(BaseCharacterAnimation::TryGetCharacterTransform(CharacterIds::Orvanel), nullptr);
    BaseCharacterAnimation &aside = AddWanderer(), &middle = AddWanderer();
    aside.transform().SetPosition({3, 0, 10});
    middle.transform().SetPosition({1, 0, 10});
    // The camera stands at the origin and looks along z. Both bodies are 10 ahead, one 3 and the
    // other 1 to the side, so the second is nearer to the middle.
    EXPECT_EQ(BaseCharacterAnimation::TryGetCharacterTransform(CharacterIds::Orvanel), &middle.transform());
    middle.SetVisible(false);
    // A body that isn't visible drops out, even though it is nearer to the middle.
    EXPECT_EQ(BaseCharacterAnimation::TryGetCharacterTransform(CharacterIds::Orvanel), &aside.transform());
}

TEST_F(CharactersTest, PeopleTurnToTheHeroNearThemAndGestureWhileTheySpeak)
{
    // Stands in for the player: the query for his position is answered from a field that the test
    // can change.
    struct Hero : Object {
        void Tell(QPlayerPosition& query) { query.position = position; }
        Vector3 position{0, 0, 20};
    } hero;
    Messenger::AddListener<QPlayerPosition, &Hero::Tell>(&hero);

    SceneObject& miller = Clone(*Assets::Load<SceneObject>("templates/people/Brannock"));
    miller.transform().SetLocalEuler({0, 90, 0});
    auto& body = miller.GetInChildren<Bystander>()->object();
    Play(2);
    // At 20 units the hero is too far away to matter, and the miller keeps the 90 degrees he was
    // given.
    EXPECT_NEAR(body.transform().euler().y, 90, 1);
    hero.position = {0, 0, -3};
    Play(2);
    // From 3 units in the direction of -z the hero draws his look, and facing -z is a heading of
    // 180.
    EXPECT_NEAR(body.transform().euler().y, 180, 1);

    NDialogueSpeechCharactersRevealed letters;
    letters.characterId = Speakers::Durrow;
    Messenger::Dispatch(letters);
    // Somebody else's letters must not make him gesture.
    EXPECT_FALSE(body.Get<Animator>()->GetBool("isTalking"));
    letters.characterId = Speakers::Brannock;
    Messenger::Dispatch(letters);
    EXPECT_TRUE(body.Get<Animator>()->GetBool("isTalking"));
    Play(1);
    // No message ends the speech. Without new letters the gesture has to stop by itself within the
    // second.
    EXPECT_FALSE(body.Get<Animator>()->GetBool("isTalking"));
}

TEST_F(CharactersTest, FlatCharactersShowTheSideThatFits)
{
    using enum Direction;
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.transform().SetEuler({45, 0, 0});
    struct Case {
        const char* kind;
        Direction shown;
        float heading; // of the character, clockwise from the view
        Direction expected;
    };
    // A row gives the side shown before, the new heading and the side that must follow. The side
    // before matters near a border: 178 degrees points slightly to the right, yet SW stays.
    const Case cases[] = {
        {"Character2DirectionController", SE, 90, E},
        {"Character2DirectionController", SE, 0, W},
        {"Character2DirectionController", E, 3, E}, // straight along the view: as it was
        {"Character2DirectionController", E, -90, W},
        {"Character4DiagonalDirectionController", SE, 20, NE},
        {"Character4DiagonalDirectionController", SE, -20, NW},
        {"Character4DiagonalDirectionController", SE, -100, SW},
        {"Character4DiagonalDirectionController", SW, 178, SW},
        {"Character6DirectionController", SE, 0, NW}, // the pitched view is 0.707 long
        {"Character6DirectionController", SE, 30, E},
        {"Character6DirectionController", SE, -150, W},
    };
    for (const Case& each : cases) {
        std::string authored = std::string(R"({"name": "Flat", "components": {")") + each.kind +
                               R"(": {"flipTransform": "Flat", "direction": ")" +
                               Value::Kind<Direction>::Write(each.shown).AsText() + R"("}}})";
        auto& flat = *Make(authored.c_str()).Get<BaseCharacterDirectionController>();
        // A side can't change again too soon, so some time has to pass before the turn.
        Frames(4);
        flat.SetDirection(Math::Euler({0, each.heading, 0}) * Math::forward);
        EXPECT_EQ(flat.direction(), each.expected) << each.kind << " " << each.heading;
        bool isLeft = each.expected == W || each.expected == NW || each.expected == SW;
        // The flip is checked only where the side has changed, because a side that stays needs no
        // new flip. W, NW and SW are the mirrored ones.
        EXPECT_TRUE(flat.direction() == each.shown || flat.isFlipped() == isLeft);
    }
}

TEST_F(CharactersTest, FlatCharactersTurnSmoothlyAndNotTooOften)
{
    SceneObject::Create("Camera").Add<Camera>();
    auto& flat =
        *Make(
             R"({"name": "Flat", "components": {"Character2DirectionController": {"flipTransform": "Flat"}}})")
             .Get<BaseCharacterDirectionController>();
    Frames(4);
    flat.SetDirection({1, 0, 0});
    EXPECT_EQ(flat.direction(), Direction::E);
    Frames();
    flat.SetDirection({-1, 0, 0});
    EXPECT_EQ(flat.direction(), Direction::E); // too soon
    // With the frame before, four have passed since the last turn, which is enough for the next.
    Frames(3);
    flat.SetDirection({-1, 0, 0});
    EXPECT_EQ(flat.direction(), Direction::W);

    // From the back left in small steps over the view's axis: it lags by five degrees, then by five more.
    Frames(4);
    flat.SetDirection(Math::Euler({0, -20, 0}) * Math::forward);
    flat.SetDirection(Math::Euler({0, 9, 0}) * Math::forward);
    // With the lag of five degrees, 9 counts as 4, which is still within the five around the axis,
    // so the left side stays.
    EXPECT_EQ(flat.direction(), Direction::W);
    flat.SetDirection(Math::Euler({0, 12, 0}) * Math::forward);
    // Now 12 counts as 7, which is past those five, and the side changes. Without this play a
    // character walking along the view would flicker between both sides.
    EXPECT_EQ(flat.direction(), Direction::E);
}

TEST_F(CharactersTest, SmallCreaturesSplashInPuddlesOnly)
{
    SceneObject& ground = Make(R"({"name": "Ground", "components": {
        "BoxCollider": {"center": [0, -0.5, 0], "size": [9, 1, 9]}, "TrailParticle": {"ParticleType": "Dust"}}})");
    SceneObject& creature = Make(
        R"({"name": "Creature", "components": {"Animator": {"controller": "animations/wanderer/Wanderer"},
        "FennickWaterSplashTrigger": {"messageReceiverObject": "Creature", "animationEventName": "JUMP_COMPLETE",
            "animator": "Creature", "animatorTrigger": "jump"}}})");
    creature.Get<Animator>()->speed = 0;
    Frames();
    NAnimationEvent landed;
    landed.eventName = "JUMP_COMPLETE";
    Messenger::Dispatch(landed, &creature);
    EXPECT_FALSE(creature.Get<Animator>()->GetBool("jump"));
    // The kind of ground is looked up when the mark comes, so the same creature splashes at its
    // next landing without being made anew.
    ground.Get<TrailParticle>()->ParticleType = TrailParticleType::WaterPuddle;
    Messenger::Dispatch(landed, &creature);
    EXPECT_TRUE(creature.Get<Animator>()->GetBool("jump"));
}
