/*
 * Builds a platform whose ground collider sits on a child object, finds it through that child,
 * then destroys the child before the platform.
 */
#include "movement/navigation/MovingPlatform.h"

#include "engine/World.h"
#include "engine/assets/ObjectBuilder.h"

using MovingPlatformTest = World;

TEST_F(MovingPlatformTest, IsForgottenWholeAlsoWhenItsGroundWentFirst)
{
    ObjectBuilder builder("test");
    SceneObject& raft = builder.Add(Json::Parse(R"({"name": "Raft",
        "components": {"MovingPlatform": {"groundCollider": "Raft/Planks"}},
        "children": [{"name": "Planks", "components": {"BoxCollider": {}}}]})"));
    builder.Finish();
    raft.Awaken();
    SceneObject* planks = raft.children().front();
    EXPECT_EQ(MovingPlatform::FetchComponent(planks), raft.Get<MovingPlatform>());
    // The collider goes before its owner, so the platform must still find its entry without it.
    DestroyNow(planks);
    DestroyNow(&raft);
    EXPECT_TRUE(MovingPlatform::GetAll().empty());
}
