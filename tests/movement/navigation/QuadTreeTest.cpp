/*
 * Compares the quad tree's answers for rectangles and circles with a plain search through the same
 * objects, while these keep moving, and then checks what it refuses.
 */
#include "movement/navigation/QuadTree.h"

#include "engine/World.h"
#include "engine/run/Random.h"

#include <algorithm>

using QuadTreeTest = World;

TEST_F(QuadTreeTest, FindsWhatASearchThroughAllWouldFind)
{
    QuadTree<int> tree({-50, -50, 100, 100}, 10);
    // The tree hands back pointers to these elements, so the vector keeps its size throughout.
    std::vector<int> objects(300);
    std::vector<Vector2> places(300);
    auto somewhere = [] { return Vector2(Random::Range(-50, 50), Random::Range(-50, 50)); };
    for (int round = 0; round < 20; ++round) {
        // The first round places each object, later ones move just some; UpdateObjectPosition has
        // to do both.
        for (size_t i = 0; i < objects.size(); ++i)
            if (round == 0 || Random::Range(0, 4) == 0)
                tree.UpdateObjectPosition(objects[i], places[i] = somewhere());
        Vector2 center = somewhere();
        Rect area{center.x, center.y, 30, 20};
        float radius = float(Random::Range(0, 40)); // whole numbers: many lie exactly on the edge
        std::vector<int*> inArea, inCircle, expectedArea, expectedCircle;
        tree.GetObjects(area, inArea);
        tree.GetObjects(center, radius, inCircle);
        for (size_t i = 0; i < objects.size(); ++i) {
            if (area.Contains(places[i]))
                expectedArea.push_back(&objects[i]);
            if (glm::distance(center, places[i]) <= radius)
                expectedCircle.push_back(&objects[i]);
        }
        // The tree promises no order. The expected lists are already sorted by address, as they
        // were filled along the vector.
        std::sort(inArea.begin(), inArea.end());
        std::sort(inCircle.begin(), inCircle.end());
        EXPECT_EQ(inArea, expectedArea);
        EXPECT_EQ(inCircle, expectedCircle);
    }
}

TEST_F(QuadTreeTest, RefusesWhatLiesOutsideOrIsThereAlready)
{
    QuadTree<int> tree({0, 0, 10, 10}, 10);
    int object = 0;
    // The far edge is outside, whereas the near corner (0, 0) below belongs to the area.
    EXPECT_THROW(tree.AddObject(object, {10, 5}), std::out_of_range);
    tree.AddObject(object, {0, 0});
    EXPECT_THROW(tree.AddObject(object, {1, 1}), std::invalid_argument);
    tree.RemoveObject(object);
    // Removing what is no longer there does nothing.
    tree.RemoveObject(object);
    std::vector<int*> found;
    // A radius of 20 covers the whole tree, whose diagonal is about 14.1.
    tree.GetObjects({0, 0}, 20, found);
    EXPECT_TRUE(found.empty());
}
