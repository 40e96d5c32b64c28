/*
 * Has the hero turn up at things and leave again, and checks how cloth, flowers, a bridge and a
 * pair of swapped objects answer. Go teleports him and runs three frames, so triggers notice him
 * come or go without a walk between; he starts at z -8, out of their reach. Where he is not the
 * cause, a test calls Trigger or onWillRender itself. For what must last, a test takes the
 * SavedState, destroys the object and lets Add make it again from the same JSON with that state.
 */
#include "player/HeroWorld.h"

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "levels/scenery/Renderers.h"
#include "scripting/Scripted.h"

/// The hero passes by.
class PassingTest : public HeroWorld {
protected:
    PassingTest()
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        HeroWorld::Begin({0, 0, -8});
        using Kind = AnimatorController::Parameter::Kind;
        // These are the parameters that the tests read back. The one state has no transitions, so
        // nothing uses up a trigger before a test has looked.
        _life.parameters = {
            {"hitN", Kind::Trigger}, {"hitS", Kind::Trigger}, {"dirtState", Kind::Int}, {"isBroken"}};
        _life.layers.emplace_back().states.emplace_back().name = "Rest";
        _life.OnLoaded();
    }

    SceneObject& Add(const char* authored, const Json& saved = {})
    {
        SceneObject& made = Make(authored);
        // Some of the things have no Animator. Where there is one, it gets its parameters before
        // BeginLevel can restore them.
        if (auto* animator = made.Get<Animator>())
            animator->SetController(&_life);
        BeginLevel(made, saved);
        Frames(3);
        return made;
    }
    void Go(Vector3 place)
    {
        hero->Teleport(place);
        Frames(3);
    }

private:
    AnimatorController _life;
};

TEST_F(PassingTest, AClothSwingsAwayFromHimAndIsDirtierThreeTimes)
{
    const char* authored =
        R"({"name": "Sheet", "components": {"GuidComponent": {"guid": "sheet"}, "Animator": {},
        "BoxCollider": {"size": [2, 3, 0.5], "isTrigger": true}, "ClothDirt": {"clothAnimator": "Sheet"}}})";
    SceneObject* sheet = &Add(authored);
    // Clears what it reads, so that a passage is not credited with the hit of the one before.
    auto took = [&](const char* trigger) {
        bool isSet = sheet->Get<Animator>()->GetBool(trigger);
        sheet->Get<Animator>()->SetBool(trigger, false);
        return isSet;
    };
    for (int passage = 1; passage <= 4; ++passage) {
        // Odd passages put him at z -0.4 and expect hitS, even ones put him at 0.4 and expect
        // hitN.
        bool isFromBehind = passage % 2;
        Go({0, 0, isFromBehind ? -0.4f : 0.4f});
        EXPECT_EQ(took("hitS"), isFromBehind);
        EXPECT_EQ(took("hitN"), !isFromBehind);
        // The dirt goes 1, 2, 3 and stays at 3 on the fourth passage.
        EXPECT_EQ(sheet->Get<Animator>()->GetInteger("dirtState"), std::min(passage, 3));
        Go({0, 0, -8});
    }
    Json saved = SavedState(*sheet);
    // The old object goes first, as both bear the same guid.
    DestroyNow(sheet);
    sheet = &Add(authored, saved);
    EXPECT_EQ(sheet->Get<Animator>()->GetInteger("dirtState"), 3);
}

TEST_F(PassingTest, AFlowerBreaksOnce)
{
    const char* authored =
        R"({"name": "Flower", "components": {"GuidComponent": {"guid": "flower"}, "Animator": {},
        "SphereCollider": {"isTrigger": true}, "FlowerBreakable": {"anim": "Flower", "triggerMask": ["Player"]}}})";
    SceneObject* flower = &Add(authored);
    int completions = 0;
    // A count shows a second breaking, which isComplete alone could not tell from the first.
    flower->Get<ICompleteStateProvider>()->OnComplete().Add(nullptr, [&] { ++completions; });
    for (int i = 0; i < 2; ++i) {
        Go({0, 0, 0});
        Go({0, 0, -8});
    }
    EXPECT_EQ(completions, 1);
    Json saved = SavedState(*flower);
    DestroyNow(flower);
    flower = &Add(authored, saved);
    EXPECT_TRUE(flower->Get<ICompleteStateProvider>()->isComplete());
    EXPECT_TRUE(flower->Get<Animator>()->GetBool("isBroken"));
}

TEST_F(PassingTest, AFlowerFreezesFromMeshToMesh)
{
    // Ball and Box come twice in the list but Fence only once, so seeing Fence proves that the end
    // was reached. Leaves belongs to the third pair; a flower that simply took the first would
    // turn to Frosted Poppy and fail.
    const char* authored =
        R"({"name": "Flower", "components": {"GuidComponent": {"guid": "frost"}, "MeshRenderer": {"materials": ["materials/Leaves"]},
        "FreezingFlower": {"flowerRenderer": "Flower",
            "flowerMeshes": ["meshes/Ball", "meshes/Box", "meshes/Column", "meshes/Ball", "meshes/Box", "meshes/Fence"],
            "materialPairs": [{"flowerUnfrozen": "materials/Poppy", "flowerFrozen": "materials/Frosted Poppy"},
                {"flowerUnfrozen": "materials/Cornflower", "flowerFrozen": "materials/Frosted Cornflower"},
                {"flowerUnfrozen": "materials/Leaves", "flowerFrozen": "materials/Water"}]}}})";
    SceneObject* flower = &Add(authored);
    auto shows = [&](const char* mesh) {
        return flower->Get<MeshRenderer>()->mesh == Assets::Find("meshes/" + std::string(mesh));
    };
    auto isColoured = [&](const char* material) {
        return flower->Get<MeshRenderer>()->materials.at(0) ==
               Assets::Find("materials/" + std::string(material));
    };
    flower->Get<ITriggerEffect>()->Trigger();
    EXPECT_TRUE(shows("Box"));
    // The second mesh shows at once. With even steps the fourth comes two steps later, between
    // 0.25 and 0.35 s, and the material changes with it.
    Play(0.25f);
    EXPECT_TRUE(isColoured("Leaves"));
    Play(0.1f); // the fourth
    EXPECT_TRUE(isColoured("Water")) << "it keeps to its kind";
    Play(0.4f);
    EXPECT_TRUE(shows("Fence"));
    // Starting over would show Box again at once, so a frozen flower must ignore this.
    flower->Get<ITriggerEffect>()->Trigger();
    EXPECT_TRUE(shows("Fence"));

    Json saved = SavedState(*flower);
    DestroyNow(flower);
    flower = &Add(authored, saved);
    EXPECT_TRUE(shows("Fence"));
    // The JSON gives the renderer Leaves again, so only the saved state can have changed it.
    EXPECT_FALSE(isColoured("Leaves"));
}

TEST_F(PassingTest, ABridgeSagsUnderHimWhileItIsSeen)
{
    SceneObject& bridge = Add(R"({"name": "Bridge", "components": {
        "HangingBridgeController": {"moverBone": "Bridge/Bone", "bridgeRenderRelay": "Bridge/Deck"}}, "children": [
            {"name": "Bone", "position": [0, -0.44, 0]},
            {"name": "Deck", "components": {"MeshRenderer": {"mesh": "meshes/Box"}, "OnWillRenderRelay": {}}}]})");
    auto bone = [&] { return bridge.Find("Bone")->transform().localPosition(); };
    auto& relay = *bridge.GetInChildren<OnWillRenderRelay>();
    // The bridge sags only if its deck was rendered not long ago, so the relay is called by hand
    // before he steps on.
    relay.onWillRender();
    Go({2.5f, 0, 0});
    // The bone is lowered by 1 from its -0.44 within the three frames of Go.
    EXPECT_NEAR(bone().y, -1.44f, 0.01f);
    Play(1);
    // It moves towards him along x, but no further than 1 although he stands at 2.5.
    EXPECT_NEAR(bone().x, 1, 0.01f);
    Go({0, 0, -8});
    EXPECT_NEAR(bone().y, -0.44f, 0.01f);
    relay.object().SetActive(false); // nobody sees it
    // With the deck off nothing reports it as seen, and after more than 5 s the bridge must stay
    // still under him.
    Play(5.1f);
    Go({2.5f, 0, 0});
    EXPECT_NEAR(bone().y, -0.44f, 0.01f);
}

TEST_F(PassingTest, ThingsChangeBehindHisBack)
{
    SceneObject& corner =
        Add(R"({"name": "Corner", "components": {"SphereCollider": {"isTrigger": true, "radius": 2},
        "TriggerVolumeReplaceObject": {"appearingObject": "There", "removedObject": "Here"}},
        "children": [{"name": "Here", "active": false}, {"name": "There"}]})");
    // Joins both names, so two visible objects would read as herethere and none as an empty
    // string.
    auto where = [&] {
        return std::string(corner.Find("Here")->activeSelf() ? "here" : "") +
               (corner.Find("There")->activeSelf() ? "there" : "");
    };
    // The JSON has it the other way round, with Here off and There on, so the volume itself must
    // set both before he comes.
    EXPECT_EQ(where(), "here");
    Go({0, 0, 0});
    // His coming in changes nothing yet; the swap waits until he has left.
    EXPECT_EQ(where(), "here");
    Go({0, 0, -8});
    EXPECT_EQ(where(), "there");
}
