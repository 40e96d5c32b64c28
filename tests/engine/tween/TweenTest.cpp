/*
 * Drives tweens frame by frame and checks the values they write, the callbacks they make and when
 * they disappear. Lamp and its transform are the usual targets. Told hangs a word on each callback
 * of a tween, and TakeTold hands over the words gathered since it was last asked. Expected values
 * follow from the frame length, so a duration of 0.04 is over after two frames. Several tests end
 * by asking that no tween is left.
 */
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "engine/render/ShaderTweens.h"
#include "engine/run/Time.h"
#include "engine/tween/TweenSlot.h"

#include <functional>

#include <gmock/gmock.h>

using testing::FloatNear;

// A frame is 0.02 s.
class TweenTest : public World {
protected:
    struct Lamp : Component {
        float glow = 0;
        Color color;
        // With its setter this forms a property that is no field: driving it to 1 leaves glow at
        // 0.5.
        float twice() const { return 2 * glow; }
        void SetTwice(float value) { glow = value / 2; }
    };

    Tween Told(Tween tween)
    {
        // Each closure keeps a pointer to its word, so only string literals, which outlive the
        // tween, should be passed.
        auto tell = [this](const char* what) { return [this, what] { told += what; }; };
        return tween.OnStart(&lamp, tell("start "))
            .OnUpdate(&lamp, tell("update "))
            .OnComplete(&lamp, tell("complete "))
            .OnKill(&lamp, tell("kill "));
    }

    // Emptying while reading lets each check see only what is new.
    std::string TakeTold() { return std::exchange(told, {}); }

    std::string told;
    // Must stay declared before transform, which is initialised from it.
    Lamp& lamp = SceneObject::Create("Lamp").Add<Lamp>();
    Transform& transform = lamp.transform();
};

TEST_F(TweenTest, TellsItsCourseInOrderAndEndsExactly)
{
    Tween tween = Told(Tween::Value(&lamp, &Lamp::glow, 0.7f, 0.04f).SetDelay(0.03f));
    lamp.glow = 0.2f;
    Frames();
    EXPECT_EQ(TakeTold(), "");
    lamp.glow = 0.5f; // the start value is read after the delay
    // The delay ends at 0.03, so this frame, at 0.04, is the first to move and stands 0.01 into
    // the tween.
    Frames();
    EXPECT_EQ(TakeTold(), "start update ");
    EXPECT_GT(lamp.glow, 0.5f);
    Frames(2);
    // The frames stand 0.03 and 0.05 into a duration of 0.04. The second passes the end, so it
    // sets the exact end value before completing.
    EXPECT_EQ(TakeTold(), "update update complete kill ");
    EXPECT_EQ(lamp.glow, 0.7f);
    EXPECT_FALSE(tween.active());
    EXPECT_EQ(Tweens::count(), 0);
}

TEST_F(TweenTest, KillNeverCompletesAndFinishDoes)
{
    // Killed within its delay, it never wrote a value, so glow keeps its 0.
    Told(Tween::Value(&lamp, &Lamp::glow, 1, 1).SetDelay(0.5f)).Kill();
    EXPECT_EQ(TakeTold(), "kill ");
    EXPECT_EQ(lamp.glow, 0);

    Tween tween = Told(Tween::Value(&lamp, &Lamp::twice, &Lamp::SetTwice, 1, 1));
    Frames();
    // Drops the start and first update, so that only what Finish causes is compared.
    TakeTold();
    tween.Finish();
    EXPECT_EQ(TakeTold(), "update complete kill ");
    EXPECT_EQ(lamp.glow, 0.5f);
    // A handle may outlive its tween; calls through it then do nothing.
    tween.Finish();
    tween.Kill();
    EXPECT_EQ(TakeTold(), "");
}

TEST_F(TweenTest, WithoutDurationItStillWaitsForTheNextFrame)
{
    Told(Tween::Value(&lamp, &Lamp::glow, 1, 0));
    EXPECT_EQ(TakeTold(), "");
    Frames();
    // The whole course is told in one frame, but not while the tween is being built, when
    // callbacks may still be added.
    EXPECT_EQ(TakeTold(), "start update complete kill ");
}

TEST_F(TweenTest, CallbacksMayReplaceAndKillAnything)
{
    TweenSlot slot;
    int rounds = 0;
    std::function<void()> again = [&] {
        // The slot must already count as empty while the completion runs, so that a new tween can
        // be put into it there.
        EXPECT_FALSE(slot);
        if (++rounds < 3)
            slot = Tween::Value(&lamp, &Lamp::glow, float(rounds), 0.02f).OnComplete(&lamp, again);
    };
    slot = Tween::Value(&lamp, &Lamp::glow, 1, 0.02f).OnComplete(&lamp, again);
    Frames(3);
    // Each tween lasts one frame: the first completion starts a second tween, that one a third,
    // and the third starts none.
    EXPECT_EQ(rounds, 3);

    // This OnUpdate takes the place of the one from Told, so no update is heard. Killing from
    // inside the callback also keeps the tween from completing.
    slot = Told(Tween::Value(&lamp, &Lamp::glow, 1, 1)).OnUpdate(&lamp, [&] { slot.Kill(); });
    Frames(2);
    EXPECT_EQ(TakeTold(), "start kill ");
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetButNotWithItsActivity)
{
    SceneObject& other = SceneObject::Create("Other");
    std::string heard;
    Tween::Move(other.transform(), {1, 0, 0}, 0.1f).OnKill(&lamp, [&] { heard += "kill"; });
    Tween::Call(&other, 0.1f, [&] { heard += "call"; });
    // An inactive object still moves; only destroying it ends its tweens.
    other.SetActive(false);
    Frames(2);
    EXPECT_GT(other.transform().position().x, 0);
    Destroy(&other);
    // Both tweens would have been over at 0.1, so a callback that survived its target would be
    // heard here.
    Play(0.2f);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(Tweens::count(), 0);
}

TEST_F(TweenTest, FoundByTargetAndByOwner)
{
    Tween moved = Tween::Move(transform, {1, 0, 0}, 1);
    Tween glowing = Tween::Value(&lamp, &Lamp::glow, 1, 1);
    Tween owned = Tween::Between(nullptr, 0.f, 1.f, 1, [](float) {}).SetOwner(transform);
    // Matches nothing: the tweens belong to the lamp and the transform, not to the object that
    // holds them.
    Tween::KillAll(&lamp.object());
    EXPECT_TRUE(moved && glowing && owned);
    // Ends the one that has the transform as its target and the one that has it as its owner.
    Tween::KillAll(transform);
    EXPECT_TRUE(!moved && glowing && !owned);
    Tween::FinishAll(&lamp);
    EXPECT_EQ(lamp.glow, 1);
    EXPECT_FALSE(Tween::AnyOf(&lamp));
}

TEST_F(TweenTest, EachFollowsItsClock)
{
    Time::SetScale(0);
    Tween::Move(transform, {1, 0, 0}, 0.1f);
    Tween::Value(&lamp, &Lamp::glow, 1, 0.1f).SetRealTime();
    Play(0.2f);
    // With time scaled to 0 this one stands still, while the one on real time runs to its end.
    EXPECT_EQ(transform.position().x, 0);
    EXPECT_EQ(lamp.glow, 1);
}

TEST_F(TweenTest, LoopsAndTurnsBack)
{
    // Each loop takes two frames and every second one runs backwards, so an even number of loops
    // ends at the start value.
    Tween tween = Tween::Value(&lamp, &Lamp::glow, 1, 0.04f).SetEase(Ease::Linear).SetLoops(4, true);
    std::vector<float> seen;
    for (int i = 0; i < 8; ++i) {
        Frames();
        seen.push_back(lamp.glow);
        // The share counts over the four loops together, one eighth a frame, and is 0 once the
        // tween has ended.
        EXPECT_NEAR(tween.elapsedShare(), i < 7 ? (i + 1) / 8.f : 0, 1e-4);
    }
    EXPECT_THAT(seen,
                testing::Pointwise(FloatNear(1e-4), std::vector<float>{0.5, 1, 0.5, 0, 0.5, 1, 0.5, 0}));
    EXPECT_FALSE(tween);
}

TEST_F(TweenTest, ReachesEveryKindOfEnd)
{
    using Make = std::function<Tween()>;
    // The goal is 5 away from the origin, so the case by speed, at 5 a second, also takes one
    // second.
    const Vector3 goal{3, 0, 4};
    auto place = [&] { return transform.position(); };
    auto scale = [&] { return transform.localScale(); };
    auto turned = [&] { return transform.forward(); };
    // The default ease has covered three quarters at half time: 1 + 4 * 0.75 = 4. The curve's own
    // span, from 2 to 4, is stretched over the tween, so half time reads its middle and gives 3.
    struct {
        const char* what;
        Make make;
        std::function<Vector3()> read;
        Vector3 middle, end;
    } cases[] = {
        {"move",
         [&] { return Tween::Move(transform, goal, 1).SetEase(Ease::Linear); },
         place,
         {1.5f, 0, 2},
         goal},
        {"one axis",
         [&] { return Tween::MoveLocal(transform, goal, 1, Tween::Z).SetEase(Ease::Linear); },
         place,
         {0, 0, 2},
         {0, 0, 4}},
        {"by speed",
         [&] { return Tween::Move(transform, goal, 5).SetBySpeed().SetEase(Ease::Linear); },
         place,
         {1.5f, 0, 2},
         goal},
        {"default ease", [&] { return Tween::Scale(transform, 5, 1); }, scale, {4, 4, 4}, {5, 5, 5}},
        {"curve",
         [&] { return Tween::Scale(transform, 5, 1).SetEase(Curve::Line(2, 0, 4, 1)); },
         scale,
         {3, 3, 3},
         {5, 5, 5}},
        {"jump", [&] { return Tween::Jump(transform, goal, 2, 1); }, place, {1.5f, 2, 2}, goal},
        {"path",
         [&] {
             // The path is 3 + 1 + 4 = 8 long, and half of that ends at the third point. Progress
             // goes by distance; by number of points it would be at 3.5.
             return Tween::Follow(transform, {{0, 0, 0}, {0, 0, 3}, {0, 0, 4}, {4, 0, 4}}, 1,
                                  Tween::Path::Straight)
                 .SetEase(Ease::Linear);
         },
         place,
         {0, 0, 4},
         {4, 0, 4}},
        {"short turn",
         [&] {
             // The nearer way to 270 degrees is 90 backwards, so at half time it faces 45 degrees
             // to the left.
             return Tween::Rotate(transform, {0, 270, 0}, 1).SetEase(Ease::Linear);
         },
         turned,
         {-0.70711f, 0, 0.70711f},
         {-1, 0, 0}},
        {"full turn",
         [&] {
             // Taken the short way, 360 degrees would be no turn at all. A full one faces
             // backwards at half time.
             return Tween::Rotate(transform, {0, 360, 0}, 1, Tween::Turn::Full).SetEase(Ease::Linear);
         },
         turned,
         {0, 0, -1},
         {0, 0, 1}},
        {"punch",
         [&] {
             return Tween::PunchScale(transform, {2, 0, 0}, 1, 1, 0);
         },
         scale,
         {3, 1, 1},
         {1, 1, 1}},
    };
    for (auto& each : cases) {
        // Tweens start from the current value, so each case needs the transform back at its
        // origin.
        transform.SetLocalPosition(Math::zero);
        transform.SetLocalRotation(Math::identity);
        transform.SetLocalScale(Math::one);
        // The handle is dropped at once; the tween runs on without it.
        each.make();
        Play(0.5f);
        EXPECT_LT(glm::distance(each.read(), each.middle), 0.01f) << each.what;
        Play(0.52f);
        EXPECT_LT(glm::distance(each.read(), each.end), 1e-5f) << each.what;
        EXPECT_EQ(Tweens::count(), 0) << each.what;
    }
}

TEST_F(TweenTest, MovesShaderValues)
{
    ShaderValues& values = ShaderValues::global();
    values.SetFloat("_Night", 1);
    ShaderTweens::Float(nullptr, values, "_Night", 0, 0.04f).SetEase(Ease::Linear);
    ShaderTweens::Color(&lamp, values, "_Glow", {1, 0, 0, 1}, 0.04f);
    Frames();
    // The value falls from 1 to 0 in two frames, so one frame leaves half.
    EXPECT_FLOAT_EQ(values.Float("_Night"), 0.5f);
    Frames();
    EXPECT_EQ(values.Float("_Night"), 0);
    EXPECT_EQ(values.GetColor("_Glow"), (Color{1, 0, 0, 1}));
}

TEST_F(TweenTest, ShakesAndComesToRest)
{
    Tween::ShakePosition(transform, {0, 0.1f, 0}, 0.5f);
    float most = 0;
    // The shake lasts 25 frames, so after the 26th it must be over and the position exactly
    // restored.
    for (int i = 0; i < 26; ++i) {
        Frames();
        most = std::max(most, std::abs(transform.position().y));
        EXPECT_EQ(transform.position().x, 0);
    }
    EXPECT_GT(most, 0.01f);
    EXPECT_LE(most, 0.1f);
    EXPECT_EQ(transform.position(), Math::zero);
}

TEST_F(TweenTest, EasesMeetTheirEndsAndKeepToTheirSide)
{
    for (const auto& [ease, name] : EnumNames<Ease>::all) {
        // Asked just inside the ends, where special treatment of exactly 0 or 1 could not hide a
        // leap.
        EXPECT_NEAR(Eased(ease, 1e-6f), 0, 0.002f) << name;
        EXPECT_NEAR(Eased(ease, 1 - 1e-6f), 1, 0.002f) << name;
    }
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Eased(Ease::InOutCubic, 0.25f), 0.0625f);
    // The first touch of the ground: 7.5625 / 2.75² = 1.
    EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 1 / 2.75f), 1);
    EXPECT_GT(Eased(Ease::OutBack, 0.7f, 3), Eased(Ease::OutBack, 0.7f));
}

TEST_F(TweenTest, GroupsPlayTheirPartsInTurnAgainAndAgain)
{
    auto glow = [&](float end) { return Tween::Value(&lamp, &Lamp::glow, end, 0.04f).SetEase(Ease::Linear); };
    auto call = [&](const char* what) { return Tween::Call(&lamp, 0, [this, what] { told += what; }); };
    // One round takes six frames: two up, two waiting, two down. The calls take no time.
    Tween all = Tween::InTurn({glow(1), call("up "), Tween::Wait(0.04f), glow(0), call("down ")}).SetLoops(2);
    Frames();
    EXPECT_FLOAT_EQ(lamp.glow, 0.5f);
    Frames(2);
    EXPECT_EQ(TakeTold(), "up ");
    EXPECT_EQ(lamp.glow, 1);
    Frames(2);
    EXPECT_FLOAT_EQ(lamp.glow, 0.5f);
    // Makes 13 frames in all, one more than the two rounds need.
    Frames(8);
    EXPECT_EQ(TakeTold(), "down up down ");
    EXPECT_FALSE(all);
    EXPECT_EQ(Tweens::count(), 0);
}

TEST_F(TweenTest, AGroupGoesOnWithoutWhatIsGone)
{
    SceneObject& other = SceneObject::Create("Other");
    Tween::InTurn({Tween::Scale(other.transform(), 2, 0.1f), Tween::Fade(lamp, 0, 0.1f),
                   Tween::Value(&lamp, &Lamp::glow, 1, 0.1f)});
    Frames();
    Destroy(&other);
    // The group loses its first part after one frame. Even if that part's time were waited out,
    // the other two would be over by now.
    Play(0.3f);
    // Only the alpha fades; the other channels stay as they were.
    EXPECT_EQ(lamp.color, (Color{1, 1, 1, 0}));
    EXPECT_EQ(lamp.glow, 1);
    Frames();
    EXPECT_EQ(Tweens::count(), 0);
}

TEST_F(TweenTest, AKeptOneIsPlayedAgain)
{
    Tween tween =
        Told(Tween::Value(&lamp, &Lamp::glow, 1, 0.04f).SetDelay(0.02f).SetEase(Ease::Linear).SetKept());
    Frames(5);
    // A kept tween completes without being killed, so its handle stays active though it no longer
    // plays.
    EXPECT_EQ(TakeTold(), "start update update update complete ");
    EXPECT_TRUE(tween.active());
    EXPECT_FALSE(tween.playing());
    tween.Rewind();
    tween.Pause();
    tween.GoTo(0.01f);
    Frames();
    // GoTo counts without the delay: 0.01 of 0.04 is a quarter. The frame adds nothing, as the
    // tween is paused.
    EXPECT_FLOAT_EQ(lamp.glow, 0.25f);
    tween.Play();
    Frames(3);
    // One update comes from GoTo and two from playing on, at 0.03 and past the end. Start is not
    // told again.
    EXPECT_EQ(TakeTold(), "update update update complete ");
    tween.Kill();
    EXPECT_EQ(TakeTold(), "kill ");
}
