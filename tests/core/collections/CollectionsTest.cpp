/*
 * Checks three ways to keep track of scene objects: a pool that hands out rows again, a collection
 * that counts colliders per component, and a trigger volume that knows the transforms inside it.
 * The first two are driven by direct calls, without the World fixture, and end with
 * PerRunBase::ResetAll. The trigger is driven by the engine, so its tests must let frames pass
 * before an overlap shows.
 */
#include "core/collections/ObjectComponentCollection.h"
#include "core/collections/ObjectPool.h"
#include "core/collections/TransformSetTrigger.h"
#include "engine/World.h"
#include "engine/physics/Collider.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

struct Row : Component {};

TEST(ObjectPoolTest, RowsAreMadeOnceAndHandedOutAgain)
{
    SceneObject& list = SceneObject::Create("List");
    SceneObject& original = SceneObject::Create("Row");
    ObjectPool<Row> pool(list, original.Add<Row>(), 2);
    int made = 0;
    // Attached before Fill, or the first two rows would be missed. It counts rows made, not rows
    // handed out.
    pool.OnInstantiated.Add(nullptr, [&](Row&) { ++made; });
    pool.Fill();
    EXPECT_EQ(made, 2);
    EXPECT_EQ(list.children().size(), 2u);
    EXPECT_FALSE(list.children()[0]->activeSelf());

    Row& first = pool.Spawn();
    pool.Spawn();
    // Both prepared rows are out, so a third is made. Names count from zero, hence "Row_2".
    Row& third = pool.Spawn(); // it grows
    EXPECT_EQ(third.name(), "Row_2");
    EXPECT_TRUE(third.object().activeInHierarchy());

    pool.Despawn(first);
    // Giving a row back twice is allowed. With first and third free and the second row still out,
    // the end of the free rows is third and the front is first.
    pool.Despawn(first);
    pool.Despawn(third);
    EXPECT_FALSE(first.object().activeSelf());
    EXPECT_EQ(&pool.SpawnFromEnd(), &third);
    EXPECT_EQ(&pool.Spawn(), &first);
    pool.Reset();
    EXPECT_TRUE(pool.actives().empty());
    // Two from Fill and one from growing; later spawns and the Reset made no more.
    EXPECT_EQ(made, 3);
    PerRunBase::ResetAll();
}

struct Creature : Component {};

TEST(ObjectComponentCollectionTest, AComponentStaysUntilItsLastColliderHasGone)
{
    SceneObject& object = SceneObject::Create("Sheep");
    Creature& sheep = object.Add<Creature>();
    ObjectComponentCollection<Creature> inside;
    std::string heard;
    inside.OnAdd.Add(nullptr, [&](Creature&) { heard += "+"; });
    inside.OnRemove.Add(nullptr, [&](Creature&) { heard += "-"; });

    EXPECT_TRUE(inside.CheckAndAdd(object));
    // The second call stands for another collider of the same object. It is counted but reports
    // nothing new, so two removals are needed before OnRemove is raised.
    EXPECT_FALSE(inside.CheckAndAdd(object));
    inside.CheckAndRemove(object);
    EXPECT_THAT(inside.elements(), ElementsAre(&sheep));
    inside.CheckAndRemove(object);
    // One removal too many is ignored, as the single "-" shows.
    inside.CheckAndRemove(object);
    EXPECT_EQ(heard, "+-");

    struct None : IComponentCollectionFilter<Creature> {
        bool Filter(Creature&) override { return false; }
    } none;
    // A refused component isn't counted either.
    EXPECT_FALSE(inside.CheckAndAdd(object, &none));
    inside.CheckAndAdd(object);
    // The component drops out of the collection without a CheckAndRemove.
    DestroyNow(&object);
    EXPECT_EQ(inside.Count(), 0);
    PerRunBase::ResetAll();
}

class TransformSetTriggerTest : public World {
protected:
    static SceneObject& Ball(const char* name, Vector3 position, SceneObject* parent = nullptr)
    {
        SceneObject& ball = SceneObject::Create(name, parent);
        ball.transform().SetPosition(position);
        ball.Add<SphereCollider>();
        return ball;
    }
};

TEST_F(TransformSetTriggerTest, KnowsWhatIsInsideAlsoWhenThatIsDisabled)
{
    // Sits where the volume is and has a collider too, but as the volume's parent it must not
    // appear among the elements.
    SceneObject& carrier = Ball("Carrier", {0, 0, 0});
    SceneObject& volume = SceneObject::Create("Volume", &carrier);
    volume.Add<BoxCollider>().SetTrigger(true);
    auto& trigger = volume.Add<TransformSetTrigger>();
    SceneObject& visitor = Ball("Visitor", {0.3f, 0, 0});
    visitor.Add<DisableNotifier>();
    Frames(3);
    EXPECT_THAT(trigger.elements(), ElementsAre(&visitor));
    visitor.SetActive(false);
    // Checked without a frame in between: a disabled object has to be gone at once, whereas
    // entering and walking out are given frames.
    EXPECT_THAT(trigger.elements(), IsEmpty());
    visitor.SetActive(true);
    Frames(3);
    EXPECT_EQ(trigger.count(), 1);
    visitor.transform().SetPosition({9, 0, 0});
    Frames(3);
    EXPECT_EQ(trigger.count(), 0);
}
