#include "HeroWorld.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "player/StaminaController.h"
#include "progress/achievements/AchievementManager.h"
#include "scripting/ElementReferences.h"
#include "scripting/ProgressProviderAsset.h"

class StaminaTest : public HeroWorld {
protected:
    StaminaTest()
        : HeroWorld({
              {"stamina/Bar.asset.json", R"({"type": "ProgressProviderAsset", "guid": "bar"})"},
              {"stamina/Bar Again.asset.json", R"({"type": "ProgressProviderAsset", "guid": "bar"})"},
              {"stamina/Size.asset.json", R"({"type": "ScaleElementReference", "guid": "size"})"},
              {"stamina/Growth Size.asset.json", R"({"type": "ScaleElementReference", "guid": "grown"})"},
              {"stamina/Growth.asset.json", R"({"type": "ToggleElementReference", "guid": "growth"})"},
              {"templates/Hero.template.json", HeroWithStamina()},
          })
    {
        AddFloor({0, 0, 0}, 60, 60).Bake();
        Begin({0, 0, 0});
        stamina = this->hero->Get<StaminaController>();
        bar = Assets::Load<ProgressProviderAsset>("stamina/Bar Again");
    }

    static std::string HeroWithStamina()
    {
        std::string hero = *Files::Read(Files::Path(CONTENT_DIR) / "templates/Hero.template.json");
        size_t start = hero.find("\"StaminaController\"");
        return hero.replace(start, hero.find("},", start) + 2 - start, R"("StaminaController": {
            "mover": "Hero", "maxStaminaLevels": [2, 4], "staminaBarScaleLevels": [[1, 0, 0], [2, 0, 0]],
            "timeoutMovementSpeedModifier": 0.5, "timeoutTime": 1,
            "staminaTrackerAsset": "stamina/Bar", "staminaScaleReference": "stamina/Size",
            "staminaBgGrowScaleRef": "stamina/Growth Size", "staminaToggleBgGrowRef": "stamina/Growth"},)");
    }

    StaminaController* stamina = nullptr;
    ProgressProviderAsset* bar = nullptr;
};

TEST_F(StaminaTest, SprintingTiresAndRestHelps)
{
    EXPECT_EQ(bar->progress(), 1);
    mover->SetSprinting(true);
    Play(1); // on the spot it costs nothing
    EXPECT_EQ(stamina->progress(), 1);
    Push({1, 0});
    mover->SetSprinting(true);
    Play(1);
    EXPECT_NEAR(stamina->progress(), 0.5f, 0.03f);
    EXPECT_EQ(bar->progress(), stamina->progress());
    Play(1.1f);
    EXPECT_FALSE(mover->isSprinting());
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 2);
    EXPECT_EQ(stamina->progress(), 0);
    Play(2); // also for who goes on holding the button
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4);
    EXPECT_NEAR(stamina->progress(), 0.5f, 0.1f);
}

TEST_F(StaminaTest, LevelsGrowAreShownAndKept)
{
    auto* size = Assets::Load<ScaleElementReference>("stamina/Size");
    auto* growth = Assets::Load<ToggleElementReference>("stamina/Growth");
    AchievementCollection tale;
    tale.AchievementList = {{AchievementNames::GetFullStamina}};
    AchievementManager::Initialise(tale);
    stamina->IncreaseLevelByOne(true);
    EXPECT_TRUE(AchievementManager::all()[0].completed()) << "there is no higher one";
    EXPECT_EQ(bar->progress(), 0.99f);
    EXPECT_TRUE(growth->show());
    Play(0.5f);
    EXPECT_EQ(size->xtraScale(), Vector3(2, 0, 0));
    Play(2);
    EXPECT_EQ(bar->progress(), 1);
    EXPECT_FALSE(growth->show());

    stamina->IncreaseLevelByOne(true); // it stays
    EXPECT_EQ(stamina->level(), 1);
    ASSERT_TRUE(SaveManager::Save());
    EXPECT_EQ(PersistentDataManager::playerData()["staminaLevel"].AsInt(0), 1);

    PersistentDataManager::playerData().Set("staminaLevel", 2); // there were more levels once
    Messenger::Dispatch(CPlayerLoadPosition{});
    EXPECT_EQ(stamina->level(), 1);
    EXPECT_EQ(stamina->progress(), 1);
}

TEST_F(StaminaTest, WhoLeavesWhileHisBarGrowsLeavesNothingOnTheScreen)
{
    auto* growth = Assets::Load<ToggleElementReference>("stamina/Growth");
    stamina->IncreaseLevelByOne(true);
    Play(0.5f);
    ASSERT_TRUE(growth->show());
    stamina->object().SetActive(false); // which ends what he was about to do
    Play(3);
    ASSERT_TRUE(growth->show());
    Messenger::Dispatch(NLevelReady{}); // of the next level
    EXPECT_FALSE(growth->show());
}
