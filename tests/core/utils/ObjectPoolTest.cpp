/*
 * Takes two kinds of pool through filling, handing out, taking back and destroying: one that
 * copies a row into a list and grows when empty, and one of plain objects with a fixed size.
 */
#include "core/utils/ObjectPool.h"
#include "engine/World.h"

using ObjectPoolTest = World;

struct Row : Component {};

TEST_F(ObjectPoolTest, RowsAreMadeOnceAndHandedOutAgain)
{
    SceneObject& list = SceneObject::Create("List");
    SceneObject& original = SceneObject::Create("Row");
    ObjectPool<Row> pool(list, original.Add<Row>(), 2);
    int made = 0;
    // Has to be added before Fill, or the first two rows would not be counted.
    pool.OnInstantiated.Add(nullptr, [&](Row&) { ++made; });
    pool.Fill();
    EXPECT_EQ(made, 2);
    EXPECT_EQ(list.children().size(), 2u);
    EXPECT_FALSE(list.children()[0]->activeSelf());

    Row& first = pool.Spawn();
    pool.Spawn();
    Row& third = pool.Spawn(); // it grows
    // Names count from 0, so the third row made is Row_2.
    EXPECT_EQ(third.name(), "Row_2");
    EXPECT_TRUE(third.object().activeInHierarchy());

    int returned = 0;
    pool.OnDespawned.Add(nullptr, [&](Row&) { ++returned; });
    pool.Despawn(first);
    // The row is already back, so this second call must do nothing.
    pool.Despawn(first);
    EXPECT_EQ(returned, 1);
    // Somebody may move a row elsewhere while it is out; giving it back returns it to the list.
    third.object().SetParent(nullptr);
    pool.Despawn(third);
    EXPECT_FALSE(first.object().activeSelf());
    EXPECT_EQ(third.object().parent(), &list);
    Row* last = nullptr;
    // The free rows are now first and third, in the order they came back. This takes the latest,
    // Spawn the earliest.
    EXPECT_TRUE(pool.SpawnFromEnd(last));
    EXPECT_EQ(last, &third);
    EXPECT_EQ(&pool.Spawn(), &first);

    DestroyNow(&third.object()); // by somebody else
    // The pool still counts the destroyed row as handed out. Reset must cope with that, and makes
    // no new row for it.
    pool.Reset();
    EXPECT_TRUE(pool.actives().empty());
    EXPECT_EQ(made, 3);

    pool.Destroy();
    Frames();
    EXPECT_TRUE(list.children().empty());
    EXPECT_FALSE(pool.Spawn(last));
}

struct Note : Object, IPoolable {
    void OnPoolEnable() override { heard += "+"; }
    void OnPoolDisable() override { heard += "-"; }
    void OnPoolDestroy() override { heard += "."; }
    static inline std::string heard;
};

TEST_F(ObjectPoolTest, AFixedPoolRefusesWhenAllAreHandedOut)
{
    ObjectPool<Note> pool(1);
    Note *note, *another;
    EXPECT_FALSE(pool.Spawn(note)) << "nothing is ready yet";
    pool.Fill();
    EXPECT_TRUE(pool.Spawn(note));
    EXPECT_FALSE(pool.Spawn(another));
    EXPECT_EQ(another, nullptr);
    EXPECT_EQ(pool.ToString(), "ObjectPool<Note> Actives: 1/1 Deactives: 0/1 Grow: false");
    pool.Reset();
    pool.Destroy();
    // In order: Fill switches the note off, Spawn on, Reset off again, and Destroy ends it.
    EXPECT_EQ(Note::heard, "-+-.");
}
