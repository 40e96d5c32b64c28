/*
 * Checks what characters wear, carry and sound like, and that looks and animator states survive a
 * save or a change of controller. Tests on the hero clone templates from the game's content, so
 * they depend on the names of its parts and meshes; the others author small skins and controllers
 * of their own. Chance is tested by repeating a choice often enough that a missing result is very
 * unlikely. Where something is loaded, the state is saved first and then put into a second object
 * or back into a changed one.
 */
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"
#include "figures/AnimationStateSaver.h"
#include "figures/AnimatorStates.h"
#include "figures/drivers/OrvanelCharacterAnimation.h"
#include "figures/ground/SurfaceData.h"
#include "figures/looks/OrvanelSkinChanger.h"
#include "scripting/Scripted.h"
#include "text/settings/SettingsManager.h"

#include <set>

class LooksTest : public World {
protected:
    LooksTest() { Files::SetContent(CONTENT_DIR); }
};

TEST_F(LooksTest, TheHeroWearsWhatThePlayerChoseAndHasTheLanternInTheDark)
{
    // The settings are set up before the hero is made, as he is dressed from them. The first
    // checks expect the choices that hold before the player changes any.
    SettingsManager::Initialise();
    SceneObject& hero = Clone(*Assets::Load<SceneObject>("templates/Wanderer"));
    auto shows = [&](const char* slot) {
        Mesh* mesh = hero.Find(slot)->Get<MeshRenderer>()->mesh;
        return mesh ? mesh->name() : "";
    };
    Frames();
    EXPECT_EQ(shows("Hips/Torso/Head/Mouth"), "Straw");
    EXPECT_EQ(shows("Hips/Torso/Head/Hat/Deco"), "HatFlower");
    EXPECT_EQ(shows("Hips/Lantern"), "");

    hero.Get<OrvanelCharacterAnimation>()->SetLanternSkin(true);
    // No frame runs between these lines and the checks, so assigning a setting must change the
    // looks of a hero who already exists.
    SettingsManager::useMouthPipe = true;
    SettingsManager::useHatFruit = true;
    EXPECT_EQ(shows("Hips/Torso/Head/Mouth"), "Pipe");
    EXPECT_EQ(shows("Hips/Torso/Head/Hat/Deco"), "HatBerries");
    EXPECT_EQ(shows("Hips/Lantern"), "Lantern");
    hero.Get<OrvanelCharacterAnimation>()->SetLanternSkin(false);
    EXPECT_EQ(shows("Hips/Lantern"), "");
}

TEST_F(LooksTest, WhatHeCarriesIsTheThingItselfWithItsLight)
{
    SceneObject& hero = Clone(*Assets::Load<SceneObject>("templates/Wanderer"));
    SceneObject& hands = *hero.Find("Hips/Torso/Carried");
    auto& animation = *hero.Get<BaseCharacterAnimation>();
    SceneObject& lantern = Clone(*Assets::Load<SceneObject>("templates/spawnables/Lantern"));
    SceneObject& kettle = Clone(*Assets::Load<SceneObject>("templates/spawnables/Kettle"));
    Sprite lit, copper;
    // The order matters: the lantern is put away, the kettle taken, and the lantern taken again.
    // The third item must bring back the first copy and hide the second.
    animation.SetCarryItem(&lit, &lantern);
    animation.SetCarryItem(nullptr);
    animation.SetCarryItem(&copper, &kettle);
    animation.SetCarryItem(&lit, &lantern);

    ASSERT_EQ(hands.children().size(), 2u); // each is made once
    // The children stand in the order in which they were first carried, so the lantern is the
    // first.
    const SceneObject &held = *hands.children()[0], &other = *hands.children()[1];
    EXPECT_TRUE(held.activeSelf());
    EXPECT_FALSE(other.activeSelf());
    EXPECT_TRUE(held.GetInChildren<Light>(true));
    // The held copy keeps its light but neither colliders nor parts that save. Otherwise it could
    // push against its bearer or enter the saved state as a second lantern.
    EXPECT_FALSE(held.GetInChildren<Collider>(true));
    EXPECT_FALSE(held.GetInChildren<ISaveable>(true));
    // The copy is shifted by the opposite of its grip's position, so the grip and not the origin
    // of the thing lies in the hand.
    EXPECT_EQ(held.transform().localPosition() + held.Find("Grip")->transform().localPosition(), Math::zero);
}

// A skin belongs to a group by the start of its name. Hair has two to choose from and Coat one, so
// a test can expect green coats without exception while the hair varies.
static constexpr const char* villagers = R"({"type": "SkeletonData", "skins": [
    {"name": "Hair Red", "attachments": [{"slot": "Hair", "color": [1, 0, 0]}]},
    {"name": "Hair Blue", "attachments": [{"slot": "Hair", "color": [0, 0, 1]}]},
    {"name": "Coat Green", "attachments": [{"slot": "Coat", "color": [0, 1, 0]}]}]})";

// Rest comes first and is where an animator begins, so one that is found in Dance must have been
// brought there.
static constexpr const char* puppet = R"({"type": "AnimatorController",
    "parameters": [{"name": "isHappy"}, {"name": "reset", "kind": "Trigger"}, {"name": "size", "kind": "Float"},
                   {"name": "count", "kind": "Int"}],
    "layers": [{"states": [{"name": "Rest"}, {"name": "Dance"}]}]})";

TEST_F(LooksTest, VillagersGetTheirLooksByChanceAndTwinsTheSame)
{
    Author({{"Villagers.json", villagers}});
    SceneObject& pair = Make(R"({"name": "Pair", "components": {
            "MultiSkeletonSkinSelector": {"skeletonAnimations": ["Pair/A", "Pair/B"], "skinBaseNames": ["Hair", "Coat"]}},
        "children": [
            {"name": "A", "components": {"Skeleton": {"data": "Villagers"}}, "children": [
                {"name": "Hair", "components": {"MeshRenderer": {}}}, {"name": "Coat", "components": {"MeshRenderer": {}}}]},
            {"name": "B", "components": {"Skeleton": {"data": "Villagers"}}, "children": [
                {"name": "Hair", "components": {"MeshRenderer": {}}}, {"name": "Coat", "components": {"MeshRenderer": {}}}]}]})");
    auto colour = [&](const char* part) { return pair.Find(part)->Get<MeshRenderer>()->color; };
    const Color red{1, 0, 0}, blue{0, 0, 1}, green{0, 1, 0}, plain;
    bool isRedSeen = false, isBlueSeen = false;
    Frames();
    for (int i = 0; i < 40; ++i) {
        // The call goes by name through the type description, so the test needs no header of the
        // selector. Index 0 is right as long as the selector is the first component of Pair.
        pair.components()[0]
            ->type()
            .FindCall("RandomizeSkin")
            ->call(static_cast<Object*>(pair.components()[0]), {});
        EXPECT_EQ(colour("A/Coat"), green);
        // Both skeletons must get the same throw; one throw for each would differ in about half of
        // the rounds.
        EXPECT_EQ(colour("A/Hair"), colour("B/Hair"));
        isRedSeen |= colour("A/Hair") == red;
        isBlueSeen |= colour("A/Hair") == blue;
    }
    // If both colours are equally likely, forty rounds miss one of them with a chance of about 2
    // to the power of -39.
    EXPECT_TRUE(isRedSeen && isBlueSeen);
    pair.Find("A")->Get<Skeleton>()->SetSkin(Skeleton::defaultName);
    // Going back to the default skin has to take off the colour as well, not just leave the last
    // one on.
    EXPECT_EQ(colour("A/Hair"), plain);
}

TEST_F(LooksTest, ASkinThatTheStoryChangedAndAStateThatItSetAreThereAfterALoad)
{
    Author({{"Villagers.json", villagers}, {"Puppet.json", puppet}});
    const char* authored = R"({"name": "Elder", "components": {
            "GuidComponent": {"guid": "elder"}, "Skeleton": {"data": "Villagers"}, "Animator": {"controller": "Puppet"},
            "TriggerSkinChange": {"skeletonAnimation": "Elder", "skinName": "Hair Blue"},
            "AnimationStateSaver": {"animators": ["Elder"]}},
        "children": [{"name": "Hair", "components": {"MeshRenderer": {}}}]})";
    SceneObject& elder = Make(authored);
    elder.Get<ITriggerEffect>()->Trigger();
    auto& saver = *elder.Get<AnimationStateSaver>();
    saver.SetBool("isHappy", false);
    // The same name is set twice, and the later value must be the one that is saved.
    saver.SetBool("isHappy", true);
    saver.SetFloat("size", 2);
    saver.SetTrigger("reset");

    SceneObject& later = Make(authored);
    // The second elder has the same guid and was never triggered, so blue hair and the parameters
    // can come only from the saved state.
    BeginLevel(later, SavedState(elder));
    const Color blue{0, 0, 1};
    EXPECT_EQ(later.Find("Hair")->Get<MeshRenderer>()->color, blue);
    auto& animator = *later.Get<Animator>();
    EXPECT_TRUE(animator.GetBool("isHappy"));
    EXPECT_EQ(animator.GetFloat("size"), 2);
    EXPECT_TRUE(animator.GetBool("reset")); // shows it at once
}

TEST_F(LooksTest, AnAnimatorGoesOnWhereItWasAlsoWithAnotherController)
{
    Author({{"Puppet.json", puppet}, {"Twin.json", puppet}});
    auto& animator =
        *Make(R"({"name": "Puppet", "components": {"Animator": {"controller": "Puppet"}}})").Get<Animator>();
    animator.SetInteger("count", 3);
    animator.Play("Dance", 0, 0.5f);
    std::string kept = AnimatorStateSaveLoad::SaveAnimatorStateJSON(animator);

    // Twin has the same states and parameters under another name, so the state and the values can
    // be carried over by name.
    AnimatorEx::SwitchAnimatorController(animator, Assets::Load<AnimatorController>("Twin"));
    EXPECT_EQ(animator.current().name, "Dance");
    EXPECT_EQ(animator.GetInteger("count"), 3);
    // Number and state are changed after the save, so the checks below can't pass on what was
    // still there.
    animator.SetInteger("count", 0);
    animator.Play("Rest");
    AnimatorStateSaveLoad::LoadAnimatorStateJSON(kept, animator);
    EXPECT_EQ(animator.current().name, "Dance");
    // Exact comparison works here because 0.5 has an exact binary form.
    EXPECT_EQ(animator.current().time, 0.5f);
    EXPECT_EQ(animator.GetInteger("count"), 3);
}

TEST_F(LooksTest, WhatTheHandbookTellsOfLooksWorks)
{
    // Both texts are read from the handbook, so its examples are tested as they are printed. A
    // change to the page or to the components can fail here.
    std::string looks = Example("figures.md", "Ripe"), harvest = Example("figures.md", "Harvest");
    Author({{"animations/Harvest.asset.json", looks.c_str()},
            {"meshes/Pumpkin.asset.json", R"({"type": "Mesh", "shapes": [{"kind": "Ball"}]})"}});
    std::set<std::string> seen;
    for (int i = 0; i < 30; ++i) {
        SceneObject& fruit = Make(harvest.c_str());
        Frames();
        seen.insert(fruit.Get<Skeleton>()->skinName());
    }
    // Thirty fruits have to show the three skins and no other, so an example that gains a skin
    // needs a change here.
    EXPECT_EQ(seen, (std::set<std::string>{"Green", "Ripe", "Stolen"}));
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(LooksTest, StepsSoundLikeTheGround)
{
    // The box is 1 high with its centre at -0.5, so its top lies at 0.
    SceneObject& floor = Make(R"({"name": "Floor", "layer": "Ground", "components": {
        "BoxCollider": {"center": [0, -0.5, 0], "size": [9, 1, 9], "material": "settings/surfaces/Wood"}}})");
    SceneObject& hero = Clone(*Assets::Load<SceneObject>("templates/Wanderer"));
    // The surface is taken from the last parameter of the emitter. A parameter added behind it in
    // the template would be read instead.
    auto surface = [&] { return hero.Get<SoundEventEmitter>()->paramHolders.back().value; };
    Frames(12);
    EXPECT_EQ(surface(), float(OrvanelStepSurface::Wood));
    // Without a material the ground counts as grass. He stands still meanwhile, so the surface
    // must be looked up again from time to time and not just once.
    floor.Get<Collider>()->SetMaterial(nullptr);
    Frames(12);
    EXPECT_EQ(surface(), float(OrvanelStepSurface::Grass));
}
