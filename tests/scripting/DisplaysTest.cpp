/*
 * Tests components that show or hide, scale and colour objects, either at the word of a shared
 * asset or because the hero comes near. The fixture writes the assets first, since the scenes
 * refer to them by name. In the asset tests a value is set on the asset and the result read from
 * an object that the setter never touches. In the trigger tests colliders overlap for some frames,
 * and the saved state is loaded into a new copy of the scene.
 */
#include "Scripted.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "scripting/ElementReferences.h"
#include "scripting/ProgressProviderAsset.h"

class DisplaysTest : public World {
protected:
    DisplaysTest()
    {
        Author({{"Share.asset.json", R"({"type": "ProgressProviderAsset", "guid": "share"})"},
                {"Size.asset.json", R"({"type": "ScaleElementReference", "guid": "size"})"},
                {"Seen.asset.json", R"({"type": "ToggleElementReference", "guid": "seen"})"},
                {"Paint.asset.json", R"({"type": "Material"})"}});
    }
    ~DisplaysTest() override { Scenes::Quit(); }
};

TEST_F(DisplaysTest, ABarShowsAProgress)
{
    SceneObject& bar = Make(R"({"components": {"ProgressBar": {
        "progressPorvider": "asset:Share", "scalingObject": "Fill", "hideIfFull": true, "hideIfEmpty": true}},
        "children": [{"name": "Fill"}]})");
    Make(R"({"components": {"ProgressShaderProperty": {"progressPorvider": "asset:Share", "propertyName": "_Share"}}})");
    // The components need to run before they react to the asset. The bar is then hidden, because
    // the progress is still empty.
    Frames();
    auto* share = Assets::Load<ProgressProviderAsset>("Share");
    EXPECT_FALSE(bar.activeSelf());
    // 0.999 is not yet full and must show; 1 hides the bar, and 0.5 brings it back. The fill and
    // the shader value follow even while the bar is hidden, and no frame is needed in between.
    for (float progress : {0.999f, 1.0f, 0.5f}) {
        share->SetValue(progress);
        EXPECT_EQ(bar.activeSelf(), progress < 1) << progress;
        EXPECT_EQ(bar.Find("Fill")->transform().localScale(), Vector3(progress, 1, 1));
        EXPECT_EQ(ShaderValues::global().Float("_Share"), progress);
    }
}

TEST_F(DisplaysTest, CodeScalesWhatItDoesntKnow)
{
    SceneObject& part =
        Make(R"({"scale": [2, 1, 1], "components": {"ScaleByCmd": {"scaleElementReference": "Size"}}})");
    Frames();
    auto* size = Assets::Load<ScaleElementReference>("Size");
    auto scale = [&] { return part.transform().localScale(); };
    // The value is added to a scale and doesn't replace it: the authored 2 becomes 3 with the
    // first call and 4 with the second.
    size->SetValue({1, 0, 0}, true, false, false);
    Play(0.2f);
    size->SetValue({1, 0, 0}, true, false, true); // the first is over at once
    EXPECT_EQ(scale(), Vector3(3, 1, 1));
    Time::SetScale(0); // also while the game is paused
    Play(1);
    EXPECT_EQ(scale(), Vector3(4, 1, 1));
    // This one starts from the authored scale again and not from the 4 reached before: {2, 1, 1}
    // plus {0, 1, 0} is {2, 2, 1}, without any time passing.
    size->SetValue({0, 1, 0}, false, true, false);
    EXPECT_EQ(scale(), Vector3(2, 2, 1));
}

TEST_F(DisplaysTest, CodeShowsWhatItDoesntKnow)
{
    SceneObject& part =
        Make(R"({"components": {"CanvasGroup": {}, "ToggleByCmd": {"toggleElementReference": "Seen"}}})");
    Frames();
    auto* seen = Assets::Load<ToggleElementReference>("Seen");
    EXPECT_FALSE(part.activeSelf());
    for (bool show : {true, false}) {
        seen->SetValue(show, true, false);
        Play(0.1f);
        // Active in both directions: an object that fades in has to be switched on first, and one
        // that fades out stays on until it can't be seen any more.
        EXPECT_TRUE(part.activeSelf()) << show;
        Play(0.6f);
        EXPECT_EQ(part.activeSelf(), show);
        EXPECT_EQ(part.Get<CanvasGroup>()->alpha(), show);
    }
    // The fade left alpha at 0, so switching the object on is not enough; alpha has to be put back
    // to 1 as well.
    seen->SetValue(true, false, false); // at once, after it had faded away
    EXPECT_TRUE(part.activeSelf());
    EXPECT_EQ(part.Get<CanvasGroup>()->alpha(), 1);
}

TEST_F(DisplaysTest, WhatWaitsForTheHeroIsSeenWhenHeIsThereBeforeTheLevelBegins)
{
    SceneObject& glade = Make(R"({"components": {"BoxCollider": {"isTrigger": true},
        "ActivateObjectTrigger": {"enableObject": "Sprite"}}, "children": [{"name": "Sprite"}]})");
    Make(R"({"name": "Hero", "layer": "Player", "components": {"SphereCollider": {}}})");
    // Lets the physics find the overlap while the level has not begun. The entry is over by then,
    // so the trigger has to remember it or look again at the beginning.
    Frames(3);
    BeginLevel(glade);
    EXPECT_TRUE(glade.Find("Sprite")->activeSelf());
}

TEST_F(DisplaysTest, TheHeroWakesWhatWaitedForHim)
{
    const char* authored = R"({"components": {
            "GuidComponent": {"guid": "glade"}, "BoxCollider": {"isTrigger": true},
            "ActivateObjectTrigger": {"enableObject": "Sprite", "enableTweenVector": [0, 2, 0]},
            "TriggerTween": {"tweens": [{"renderer": "Bloom", "delay": 0.5, "duration": 1, "curve": [[0, 0], [1, 1]], "shaderParams": [
                {"propertyName": "_Open", "isTweeningColour": false, "valueFrom": 0.2, "valueTo": 1}]}]}},
        "children": [{"name": "Sprite"}, {"name": "Bloom", "active": false, "components": {"MeshRenderer": {"materials": ["Paint"]}}}]})";
    SceneObject* glade = &Make(authored);
    // Captures the pointer by reference, so it reads the new glade after the scene is made again
    // below.
    auto open = [&] { return glade->Find("Bloom")->Get<Renderer>()->MaterialAt(0)->values.Float("_Open"); };
    BeginLevel(*glade);
    // The bird has a collider but not the Player layer, so it must wake nothing.
    Make(R"({"name": "Bird", "components": {"SphereCollider": {}}})");
    Frames(3);
    EXPECT_FALSE(glade->Find("Sprite")->activeSelf());
    SceneObject& hero = Make(R"({"name": "Hero", "layer": "Player", "components": {"SphereCollider": {}}})");
    Play(0.4f);
    EXPECT_FALSE(glade->Find("Bloom")->activeSelf());
    // During the delay of 0.5 the Bloom is still hidden, yet its material already holds the
    // starting value 0.2. The change ends at 1.5 seconds, before the next check at 1.7.
    EXPECT_EQ(open(), 0.2f);
    Play(1.3f);
    EXPECT_EQ(open(), 1);
    // The hero leaves with i = 0 and comes back with i = 1. A second run would lift the sprite
    // from 2 to 4.
    for (int i = 0; i < 2; ++i) {
        hero.SetActive(i);
        Play(1.1f);
    }
    EXPECT_EQ(glade->Find("Sprite")->transform().position().y, 2); // once

    Json saved = SavedState(*glade);
    // With the hero gone, only the saved state can open the new glade. No time is played after
    // loading, so the end values must be there at once.
    DestroyNow(&hero);
    DestroyNow(glade);
    glade = &Make(authored);
    BeginLevel(*glade, saved);
    EXPECT_TRUE(glade->Find("Bloom")->activeSelf());
    EXPECT_EQ(open(), 1);
}
