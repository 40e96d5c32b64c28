/*
 * Destroys an object that seven components refer to and then keeps using those components. After
 * the destruction nothing is compared: the test passes if messages, direct calls, running frames
 * and the final deactivation all get by without the lost object.
 */
#include "engine/Authored.h"
#include "engine/World.h"

#include "core/contracts/Contracts.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "tunes/TuneReactorIndicatorWheel.h"

class LostNeedsTest : public World {};

TEST_F(LostNeedsTest, WhatNeedsSomethingOutlivesIt)
{
    SceneObject& bereft = Make(R"({
        "components": {
            "CanvasCameraFitter": {"canvas": "Needed"},
            "CopyRendererState": {"localRenderer": "Needed", "copyFromRenderer": "Needed"},
            "MakeObjectTriggerEffect": {"original": "Needed"},
            "RootMotionHelper": {"animator": "Needed"},
            "StaminaController": {"mover": "Needed"},
            "TuneReactorIndicatorWheel": {
                "canvas": "Needed", "progressBars": [{"countdown": "Needed"}], "levelObject": "Needed",
                "levelFill": "Needed", "levelLabel": "Needed", "instrumentIcon": "Needed", "progressBg": "Ring"},
            "WalkingHint": {"hint": "Needed", "keys": "Needed", "stick": "Needed", "finger": "Needed"}},
        "children": [{"name": "Needed", "components": {
            "Canvas": {}, "MeshRenderer": {}, "Animator": {}, "CharacterMoverNavmesh": {}, "Image": {}, "Label": {}}},
            {"name": "Ring", "components": {"Image": {}}}]})");
    // Guards the setup: if a component were not built, the rest would pass without having tried
    // it.
    ASSERT_EQ(bereft.components().size(), 7u);
    // The components run while their references are still alive, so that they lose something they
    // already use.
    Frames(2);
    auto* wheel = bereft.Get<TuneReactorIndicatorWheel>();
    wheel->SetVisible(true, true);
    // The wheel belongs to the parent, so the pointer to it stays valid. Its progressBg is Ring,
    // which also survives, leaving the wheel with one living reference among lost ones.
    DestroyNow(bereft.Find("Needed"));

    Messenger::Dispatch(NLevelReady{});
    Messenger::Dispatch(NControllerUpdate{});
    bereft.Get<ITriggerEffect>()->Trigger();
    wheel->SetVisible(false, true);
    wheel->SetProgress(0.5f);
    wheel->SetRequiredLevel(1);
    wheel->UpdateLevelBg(0);
    wheel->SetInstrumentIcon(InstrumentType::Flute);
    wheel->LowLevelAnim();
    Play(2);
    Messenger::Dispatch(NLevelUnloading{});
    bereft.SetActive(false);
}
