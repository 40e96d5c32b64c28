/*
 * Checks effects that run over time by playing a number of seconds and reading the result from
 * where it lands: a global shader value, a material, a transform or a rectangle. Most of the
 * expectations sit a little before or after the moment a change is due, so they hold without
 * depending on exact frame times. Callbacks are counted through a shared delegate, which shows
 * that each request is answered once, also when another one cuts it short. The fade state is
 * global, while the reveal effect keeps its state in the material of its own image.
 */
#include "UIWorld.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"
#include "ui/effects/FadeController.h"
#include "ui/effects/RevealBgEffect.h"
#include "ui/effects/UISafeArea.h"
#include "ui/effects/WiggleUI.h"

#include <gmock/gmock.h>

// ---- Fade to black ----

class EffectsTest : public World {
protected:
    // Game time stands still for all these tests, so an effect that moves here does not depend on
    // the time scale.
    EffectsTest() { Time::SetScale(0); }

    static float Black() { return ShaderValues::global().Float("_FadeToBlackAlpha"); }

    int calls = 0;
    Delegate<> count{nullptr, [this] { ++calls; }};
};

TEST_F(EffectsTest, StaysBlackForAWhileAndClearsAgain)
{
    // Times add up to 0.3 (half dark), 0.7 (black, callback told), 1.05 (still black) and 1.85
    // (clear again). The callback belongs to reaching black, so the way back does not call it a
    // second time.
    FadeController::FadeToBlack(0.5f, count, 0, true);
    Play(0.3f);
    EXPECT_GT(Black(), 0.1f);
    EXPECT_LT(Black(), 0.95f);
    EXPECT_EQ(calls, 0);
    Play(0.4f);
    EXPECT_EQ(Black(), 1);
    EXPECT_EQ(calls, 1);
    Play(0.35f);
    EXPECT_EQ(Black(), 1);
    Play(0.8f);
    EXPECT_EQ(Black(), 0);
    EXPECT_EQ(calls, 1);
}

TEST_F(EffectsTest, ANewFadeFinishesAllThatWereToCome)
{
    FadeController::FadeToBlack(0.5f, count, 0, true);
    Frames();
    // The new fade calls the waiting callback at once instead of dropping it. The old fade's
    // return to clear is cancelled, so the screen is still black three seconds later.
    FadeController::FadeTo(1, {}, 0.2f, 0);
    EXPECT_EQ(calls, 1);
    Play(3);
    EXPECT_EQ(Black(), 1);
}

TEST_F(EffectsTest, ResetClearsAndSetToBlackStaysBlack)
{
    FadeController::FadeToBlack(0.5f, count, 0, true);
    Play(0.3f);
    // Setting black directly also completes the running fade: its callback comes at once and its
    // later clearing does not happen.
    FadeController::SetToBlack();
    EXPECT_EQ(calls, 1);
    Play(3);
    EXPECT_EQ(Black(), 1);

    FadeController::FadeToBlack(0.5f, count);
    Frames();
    // Reset answers the waiting callback too, but leaves the screen clear.
    FadeController::Reset();
    EXPECT_EQ(calls, 2);
    Play(3);
    EXPECT_EQ(Black(), 0);
}

TEST_F(EffectsTest, BlackCoversWhatCamerasSee)
{
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.background = Camera::Background::Color;
    camera.backgroundColor = {1, 1, 1, 1};
    Texture picture(8, 8);
    // The background is white, so the red channel is 1 without the fade and 0 under full black,
    // which is 1 - alpha.
    for (float alpha : {0.0f, 1.0f}) {
        FadeController::FadeTo(alpha, {}, 0);
        Frames(2);
        camera.Render(picture);
        EXPECT_EQ(picture.Pixel(4, 4).r, 1 - alpha);
    }
}

// ---- Moving with a panel ----

TEST_F(EffectsTest, StatesAreRelativeToHowThingsWereAuthored)
{
    SceneObject& object = SceneObject::Create("Badge");
    object.transform().SetLocalScale({2, 2, 2});
    PanelTweenSettings settings;
    settings.animationTypes = TweenSupportedType::LocalScale;
    settings.hideData.localScale = {0.8f, 0.8f, 1};
    settings.hideData.fadeHasParamsData = true;
    settings.hideData.fadeCustomParamsData = {.duration = 0.2f, .delay = 0.4f};

    std::vector<Ref<RectTransform>> elements = {&RectTransform::Of(object)};
    // The originals are taken before any state is applied; taken later they would hold an already
    // changed scale.
    std::vector<TweenElementOriginalStateData> originals = {TweenElementOriginalStateData(*elements[0])};
    // States multiply the authored scale: 2 * 0.8 = 1.6 for x and y, 2 * 1 = 2 for z. The
    // untouched show data leads back to 2.
    settings.TriggerState(elements, originals, false, settings.hideData);
    EXPECT_EQ(object.transform().localScale(), Vector3(1.6f, 1.6f, 2));
    settings.TriggerState(elements, originals, false, settings.showData);
    EXPECT_EQ(object.transform().localScale(), Vector3(2, 2, 2));
    // The length counts the delay as well: 0.4 + 0.2 = 0.6.
    EXPECT_FLOAT_EQ(settings.hideData.duration(), 0.6f);
}

// ---- The safe part of the screen ----

class SafeAreaTest : public UIWorld {};

TEST_F(SafeAreaTest, ContentStaysInsideAndBackgroundsReachOut)
{
    Screen::SetSize(2400, 1080);
    // The safe area leaves 80 pixels free on each side: 80 + 2240 = 2320 of 2400. The canvas is
    // authored at half the screen size, so those 80 pixels are 40 canvas units, and the background
    // reaches out by that much on both sides.
    Screen::SetSafeArea({80, 0, 2240, 1080});
    auto& canvas = *root->Get<Canvas>();
    canvas.SetReferenceSize({1200, 540});
    SceneObject& content = SceneObject::Create("Content", root);
    SceneObject& background = SceneObject::Create("Background", &content);
    background.Add<UISafeAreaIgnorer>();
    auto& area = content.Add<UISafeArea>();
    content.Add<Canvas>();
    Frames(2);
    EXPECT_NEAR(RectTransform::Of(content).anchorMin().x, 80 / 2400.0f, 1e-4f);
    EXPECT_EQ(RectTransform::Of(background).offsetMin(), Vector2(-40, 0));
    EXPECT_EQ(RectTransform::Of(background).offsetMax(), Vector2(40, 0));

    // The override is given in fractions of the screen: 0.1 + 0.8 puts the right anchor at 0.9.
    area.SetOverride(true, {0.1f, 0, 0.8f, 1});
    EXPECT_FLOAT_EQ(RectTransform::Of(content).anchorMax().x, 0.9f);
    area.SetOverride(false);
    Screen::SetSafeArea({0, 0, 2400, 1080}); // the device was turned
    Frames();
    EXPECT_EQ(RectTransform::Of(content).anchorMax().x, 1);
}

// ---- Backgrounds ----

class RevealTest : public UIWorld {
protected:
    RevealTest()
    {
        // The curves end at different times, 0.4 seconds for coming in and 0.2 for going out. The
        // template has to be authored before it can be loaded, so effect is set here and not where
        // it is declared.
        Author({{"Blob.template.json", R"({ "name": "Blob", "components": { "Image": {}, "RevealBgEffect": {
            "blobImage": "Blob", "useCustomCurves": true,
            "revealCurveIn": [[0, 0], [0.4, 1]], "revealCurveOut": [[0, 0], [0.2, 1]] } } })"}});
        effect = Clone(*Assets::Load<SceneObject>("Blob"), root).Get<RevealBgEffect>();
    }

    float Shown() const { return effect->Get<Image>()->material()->values.Float("_RevealDriver"); }

    RevealBgEffect* effect;
    int calls = 0;
    Delegate<> count{nullptr, [this] { ++calls; }};
};

TEST_F(RevealTest, ComesAndGoesAlongItsCurves)
{
    // At 0.2 seconds the curve is about half way, at 0.5 it has passed its end at 0.4.
    effect->ShowBg(0, count, false, true);
    Play(0.2f);
    EXPECT_GT(Shown(), 0.2f);
    EXPECT_LT(Shown(), 0.8f);
    Play(0.3f);
    EXPECT_EQ(Shown(), 1);
    EXPECT_EQ(calls, 1);

    // The delay of 0.2 and the curve of 0.2 end at 0.4 seconds; the check comes at 0.5.
    effect->HideBg(0.2f, count);
    Play(0.1f);
    EXPECT_EQ(Shown(), 1); // until its delay is over
    Play(0.4f);
    EXPECT_EQ(Shown(), 0);
    EXPECT_EQ(calls, 2);

    effect->ShowBg(0, count);
    Frames(3);
    // The show is still running, so the hide skips its curve. The count goes up by one for the
    // pair, not by two.
    effect->HideBg(0, count); // in the middle: at once
    EXPECT_EQ(Shown(), 0);
    EXPECT_EQ(calls, 3);
}

TEST_F(EffectsTest, SwingsLessAndLessAndComesToRest)
{
    SceneObject& icon = SceneObject::Create("Icon");
    icon.Add<WiggleUI>().WiggleMe(icon.transform(), 0);
    std::vector<int> turns;
    float before = 0;
    int way = 0;
    for (int i = 0; i < 200; ++i) {
        PlayFrame(0.01f);
        // DeltaAngle gives a signed angle, so a turn to 330 degrees counts as -30.
        float now = Math::DeltaAngle(0, icon.transform().localEuler().z);
        // Changes below 0.001 count as standing still, which keeps rounding noise from looking
        // like a turn.
        int newWay = now > before + 0.001f ? 1 : now < before - 0.001f ? -1 : 0;
        // A change of direction means that the frame before held the extreme. With 29, 30, 29 the
        // third frame notes 30. A standstill keeps the last direction, so a pause at the top does
        // not hide the turn.
        if (newWay && way && newWay != way)
            turns.push_back(Math::Round(before));
        way = newWay ? newWay : way;
        before = now;
    }
    EXPECT_THAT(turns, testing::ElementsAre(30, -30, 15, -10, 7, -6, 5, -4, 3));
    EXPECT_NEAR(before, 0, 0.01f);
}
