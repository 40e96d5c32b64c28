#pragma once

#include "engine/math/Math.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

/// Finds objects by where they are on a plane. Each is held once, by its address; it lies in a leaf, whose sides are no
/// longer than `maxDivisionSize`. Points have to lie within the bounds, the upper edges excluded.
template <class T>
class QuadTree {
public:
    QuadTree(Rect bounds, float maxDivisionSize)
        : _bounds(bounds), _maxDivisionSize(maxDivisionSize), _root(std::make_unique<Node>(bounds))
    {
    }

    void AddObject(T& object, Vector2 position)
    {
        if (_nodeLookup.count(&object))
            throw std::invalid_argument("the object is in the QuadTree already");
        Node& leaf = LeafAt(position);
        leaf.objects.push_back({&object, position});
        _nodeLookup[&object] = &leaf;
    }

    void RemoveObject(T& object)
    {
        auto found = _nodeLookup.find(&object);
        if (found == _nodeLookup.end())
            return;
        std::erase_if(found->second->objects, [&](const Entry& each) { return each.object == &object; });
        _nodeLookup.erase(found);
    }

    /// Adds it when it isn't there.
    void UpdateObjectPosition(T& object, Vector2 position)
    {
        RemoveObject(object);
        AddObject(object, position);
    }

    /// Adds to the list what lies in a rectangle.
    void GetObjects(Rect bounds, std::vector<T*>& objects) const
    {
        Collect(
            *_root,
            [&](Rect node) {
                return node.xMax() > bounds.x && bounds.xMax() > node.x && node.yMax() > bounds.y &&
                       bounds.yMax() > node.y;
            },
            [&](Vector2 point) { return bounds.Contains(point); }, objects);
    }

    /// Adds to the list what is no farther away than `radius`.
    void GetObjects(Vector2 position, float radius, std::vector<T*>& objects) const
    {
        Collect(
            *_root,
            [&](Rect node) {
                return Rect{node.x - radius, node.y - radius, node.width + 2 * radius,
                            node.height + 2 * radius}
                    .Contains(position);
            },
            [&](Vector2 point) { return glm::distance(point, position) <= radius; }, objects);
    }

    void Clear()
    {
        _root = std::make_unique<Node>(_bounds);
        _nodeLookup.clear();
    }

private:
    struct Entry {
        T* object;
        Vector2 position;
    };

    /// A branch has quarters, each made when it is first needed; a leaf has objects.
    struct Node {
        explicit Node(Rect bounds) : bounds(bounds) {}

        Rect bounds;
        std::unique_ptr<Node> quarters[4]; // top left, top right, bottom left, bottom right
        std::vector<Entry> objects;
    };

    Node& LeafAt(Vector2 point)
    {
        if (!_bounds.Contains(point))
            throw std::out_of_range("point " + TextOf({point.x, point.y}) +
                                    " is outside of QuadTreeNode bounds " +
                                    TextOf({_bounds.x, _bounds.y, _bounds.width, _bounds.height}));
        Node* node = _root.get();
        while (node->bounds.width > _maxDivisionSize || node->bounds.height > _maxDivisionSize) {
            Vector2 center = node->bounds.center(), size = node->bounds.size() / 2.0f;
            bool isRight = point.x >= center.x, isTop = point.y >= center.y;
            std::unique_ptr<Node>& quarter = node->quarters[isRight + 2 * !isTop];
            if (!quarter)
                quarter = std::make_unique<Node>(Rect{isRight ? center.x : node->bounds.x,
                                                      isTop ? center.y : node->bounds.y, size.x, size.y});
            node = quarter.get();
        }
        return *node;
    }

    template <class IsNear, class IsWanted>
    static void Collect(const Node& node, IsNear isNear, IsWanted isWanted, std::vector<T*>& objects)
    {
        if (!isNear(node.bounds))
            return;
        for (const std::unique_ptr<Node>& quarter : node.quarters)
            if (quarter)
                Collect(*quarter, isNear, isWanted, objects);
        for (const Entry& each : node.objects)
            if (isWanted(each.position))
                objects.push_back(each.object);
    }

    static std::string TextOf(std::initializer_list<float> numbers)
    {
        std::string text;
        for (float number : numbers)
            text += (text.empty() ? "(" : ", ") + std::to_string(number);
        return text + ")";
    }

    Rect _bounds;
    float _maxDivisionSize;
    std::unique_ptr<Node> _root;
    std::unordered_map<T*, Node*> _nodeLookup;
};
