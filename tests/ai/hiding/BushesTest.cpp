/*
 * Checks when the hero counts as hidden, in a bush he wears and in one he jumps into. Each bush
 * stands in a park whose alarm the test switches by hand, and an alarm keeps him visible in either
 * kind. Pushes are held until they are changed, so the tests set them back to zero before
 * measuring rest, and the time played between pushes decides whether he looks out or leaves.
 */
#include "core/messages/SomePark.h"
#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "player/HeroWorld.h"
#include "player/interaction/InteractionContracts.h"
#include "player/interaction/OrvanelInteractor3D.h"

// Registers the park as a component, so that the scene text in AddBush can name it.
COMPONENT(SomePark);

class BushesTest : public HeroWorld {
protected:
    void SetUp() override
    {
        Begin({0, 0, 0});
        AddFloor({0, 0, 0}, 40, 40).Bake();
        // Well outside the bush's radius of 1, so that no test begins inside by accident.
        hero->Teleport({-5, 0, 0});
    }

    /// In a park.
    SceneObject& AddBush(const char* bush)
    {
        // The given text is set in after the collider, so it must be bare members of "components"
        // without outer braces.
        SceneObject& garden = Make(
            (R"({"name": "Park", "components": {"SomePark": {}}, "children": [{"name": "Bush", "components": {
                "SphereCollider": {"radius": 1, "isTrigger": true}, )" +
             std::string(bush) + "}}]}")
                .c_str());
        park = garden.Get<SomePark>();
        return *garden.Find("Bush");
    }

    SomePark* park = nullptr;
};

TEST_F(BushesTest, WhoeverStandsStillInADisguiseIsHidden)
{
    SceneObject& bush = AddBush(R"("DisguiseBush": {"speedModifier": 0.5, "blockedInteractions": ["Jump"]})");
    float speed = mover->currentMoveSpeed();
    // Called directly, so he needn't stand near: the bush comes to him. The same call further down
    // takes it off and must undo both the speed and the block.
    bush.Get<IActvatable>()->OnInteract(*hero->interactor());
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), speed / 2);
    EXPECT_FALSE(hero->interactionBlocker()->IsAllowed(PlayerInteraction::Jump));
    Frames(2);
    EXPECT_TRUE(hero->isHidden());

    Push({0, 1});
    Frames(3);
    EXPECT_FALSE(hero->isHidden());
    // The worn bush goes along exactly, even while he is visible.
    EXPECT_EQ(bush.transform().position(), mover->position());

    Push({0, 0});
    Play(0.3f);
    EXPECT_TRUE(hero->isHidden());
    // He stands still and was hidden a moment ago; the alarm alone must reveal him.
    park->isAlarmed = true;
    Frames(2);
    EXPECT_FALSE(hero->isHidden()) << "a guard runs after him";

    bush.Get<IActvatable>()->OnInteract(*hero->interactor());
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), speed);
    EXPECT_TRUE(hero->interactionBlocker()->IsAllowed(PlayerInteraction::Jump));
}

TEST_F(BushesTest, HeJumpsIntoABushAndOutWhereHePushes)
{
    AddBush(R"("HideableBush": {})");
    park->isAlarmed = true;
    hero->Teleport({-2, 0, 0});
    Push({1, 0});
    Play(0.6f);
    EXPECT_FALSE(hero->isHidden()) << "a guard runs after him";

    park->isAlarmed = false;
    // The push ends before he is set back, or he would walk into the bush before the calm case
    // begins.
    Push({0, 0});
    hero->Teleport({-2, 0, 0});
    Frames(3);
    Push({1, 0});
    Play(0.4f);
    EXPECT_TRUE(hero->isHidden());
    Push({0, 0});
    Play(1);
    // Once inside he is drawn to the middle of the bush, which stands at the origin.
    EXPECT_NEAR(glm::length(mover->position()), 0, 0.1f);

    // Two pushes of 0.2 seconds with a rest between them don't add up to a leaving; only the third
    // stretch, 0.8 without a break, takes him out.
    Push({0, 1});
    Play(0.2f);
    Push({0, 0});
    Frames(2);
    Push({0, 1});
    Play(0.2f);
    EXPECT_TRUE(hero->isHidden()) << "he only looked out";
    Play(0.6f);
    EXPECT_FALSE(hero->isHidden());
    // The push was along z, and more than 1 means beyond the bush's edge.
    EXPECT_GT(mover->position().z, 1);
    EXPECT_FALSE(mover->hasPositionOverrider());
}

TEST_F(BushesTest, WhoeverIsPutElsewhereIsOutOfTheBush)
{
    AddBush(R"("HideableBush": {})");
    hero->Teleport({0.5f, 0, 0});
    Play(1);
    ASSERT_TRUE(hero->isHidden());
    // The bush must let go of him, or its hold on his position would draw him back from 8 to 0.
    hero->Teleport({8, 0, 0});
    Play(0.2f);
    EXPECT_FALSE(hero->isHidden());
    EXPECT_NEAR(mover->position().x, 8, 0.1f);
}

TEST_F(BushesTest, WhoHasNoRoomBesideTheBushLeavesTheWayHeCame)
{
    AddFloor({60, 0, 0}, 2, 2).Bake(); // hardly wider than the bush
    AddBush(R"("HideableBush": {})").transform().SetPosition({60, 0, 0});
    hero->Teleport({60.4f, 0, 0});
    Play(1);
    ASSERT_TRUE(hero->isHidden());
    // He came in on the right at 60.4 and pushes left, where the floor ends at the bush's edge. He
    // must not be set down in the air there.
    Push({-1, 0});
    Play(1.2f);
    EXPECT_FALSE(hero->isHidden());
    EXPECT_LT(OffGround(), 0.2f);
}
