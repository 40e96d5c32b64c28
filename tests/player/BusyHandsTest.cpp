#include "TerraceWorld.h"

#include "engine/Authored.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/run/Random.h"
#include "figures/BaseCharacterAnimation.h"
#include "interactables/climbing/ClimbSpot.h"
#include "interactables/pickups/Pickupable.h"
#include "player/interaction/OrvanelInteractor3D.h"

/// A yard with jars, a ladder, a wall of ivy and mud.
class BusyHandsTest : public TerraceWorld {
protected:
    static constexpr size_t jars = 6;

    BusyHandsTest()
        : TerraceWorld(16, {{"catalogue.json", R"({
                          "folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                          "labels": {"Spawnables": ["templates/spawnables/"]}})"},
                            {"templates/spawnables/Jar.template.json",
                             R"({"name": "Jar", "components": {
                          "GuidComponent": {}, "SphereCollider": {"radius": 0.1, "isTrigger": true},
                          "Pickupable": {"spawnableID": "Jar", "speedModifier": 0.5, "pickupTime": 0.5}}})"}})
    {
        Make(R"({"name": "Mud", "position": [-6, 0, -6], "components": {
            "BoxCollider": {"size": [3, 3, 3], "isTrigger": true}, "MovementSpeedModifierZone": {"speedModifier": 0.1}}})");
        Begin({0, 0, 0});
        for (size_t i = 0; i < jars; ++i) {
            Vector3 place{float(i) * 2 - 5, 0, -1};
            auto* jar = dynamic_cast<Pickupable*>(SpawnManager::Spawn("Jar", place, Math::identity));
            OrvanelInteractor3D::OnDropItem(*jar, place, Math::identity, Math::forward);
        }
    }

    static void Hold(const char* button, bool isDown) { InputFeed::Set(button, {isDown, 0}); }

    void DoAnything()
    {
        int choice = Random::Range(0, 100);
        if (choice < 50) {
            float angle = Random::Range(0.0f, 2 * glm::pi<float>());
            Push({std::sin(angle), std::cos(angle)});
        } else if (choice < 75) {
            Hold("<Gamepad>/buttonWest", choice < 65);
        } else if (choice < 90) {
            Hold("<Gamepad>/buttonSouth", choice < 82);
        } else if (choice < 94) {
            hero->Teleport({Random::Range(-6.0f, 6.0f), 0, Random::Range(-6.0f, 1.0f)});
        } else {
            SceneObject& gone = choice < 97 ? hero->object() : *ladder;
            gone.SetActive(false);
            Frames(Random::Range(1, 20));
            gone.SetActive(true);
        }
        Play(Random::Range(0.02f, 0.8f));
    }

    void LoadWhatWasSaved()
    {
        ASSERT_TRUE(SaveManager::Save());
        SaveManager::LoadLevelFromSlot(0);
        Frames(5);
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        hero = Scenes::Get<PlayerCharacter>();
        ASSERT_TRUE(hero);
        mover = hero->mover();
    }
};

TEST_F(BusyHandsTest, WhateverHeDoesHeEndsWithWhatHeHoldsAndNothingIsLost)
{
    Random::Seed(5);
    int carried = 0, climbed = 0;
    for (int round = 0; round < 120; ++round) {
        SCOPED_TRACE(round);
        for (int i = 0; i < 15; ++i)
            DoAnything();
        if (round % 20 == 19)
            LoadWhatWasSaved();
        Push({0, 0});
        Hold("<Gamepad>/buttonWest", false);
        Hold("<Gamepad>/buttonSouth", false);
        Play(7); // longer than all waits

        OrvanelInteractor3D* hands = hero->interactor();
        bool isCarrying = hands->currentPickup(), isClimbing = hands->currentGrabable();
        carried += isCarrying;
        climbed += isClimbing;
        ASSERT_EQ(Scenes::GetAll<Pickupable>(true).size(), jars);
        const Animator& body = *hands->Anim()->object().Get<Animator>();
        ASSERT_EQ(body.GetBool("isCarrying"), isCarrying);
        ASSERT_FALSE(body.GetBool("isPickingUp"));
        ASSERT_EQ(body.GetBool("isClimbingFree") || body.GetBool("isClimbingVertical"), isClimbing);
        ASSERT_EQ(mover->hasPositionOverrider(), isClimbing);
        ASSERT_FALSE(mover->hasMovementBlocker());
        if (isClimbing)
            continue;
        ASSERT_LT(OffGround(), 0.2f);
        hero->Teleport({0, 0, 0});
        Frames(3);
        ASSERT_FLOAT_EQ(mover->currentMoveSpeed(), isCarrying ? 2 : 4);
    }
    EXPECT_GT(carried, 3);
    EXPECT_GT(climbed, 3);
}
