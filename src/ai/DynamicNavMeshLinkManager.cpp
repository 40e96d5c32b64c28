/*
 * Keeps navigation links between points that lie within a jump of each other, and renews them when
 * points or the mesh change. Messages put points on _scheduledUpdateLinks, which OnUpdate works
 * off in one go. RunScheduledTasks places the points in the quadtree, drops their old links and
 * tries new ones to the points in range. Each link stands in _pointToLinksLookup under both ends,
 * so adding or removing one must change both entries.
 */
#include "core/messages/LevelMessages.h"
#include "core/utils/VectorExtender.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/JumpSettings.h"
#include "movement/navigation/DynamicNavMeshLinkPoint.h"
#include "movement/navigation/QuadTree.h"

#include <algorithm>

using Point = DynamicNavMeshLinkPoint;
using Vector2Extensions::ToVector2XZ;

/// Joins link points across gaps that characters can jump, so that their ways lead over them. It stays for the whole
/// run. Code never asks for it, so it has no header.
struct DynamicNavMeshLinkManager : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NDynamicLinkPointAdd, &DynamicNavMeshLinkManager::OnAdded>(this);
        Messenger::AddPersistentListener<NDynamicLinkPointUpdate, &DynamicNavMeshLinkManager::OnUpdated>(
            this);
        Messenger::AddPersistentListener<NDynamicLinkPointRemove, &DynamicNavMeshLinkManager::OnRemoved>(
            this);
        Messenger::AddPersistentListener<NNavMeshUpdated, &DynamicNavMeshLinkManager::ScheduleAll>(this);
        Messenger::AddPersistentListener<NLevelReady, &DynamicNavMeshLinkManager::Gather>(this);
    }

    void OnDestroy() override
    {
        for (const auto& [point, links] : _pointToLinksLookup)
            for (const Link& link : links)
                Navigation::RemoveLink(link.linkInstance);
    }

    void OnUpdate() override
    {
        // Runs on odd frames and not during a pause. Until then a point that is reported several
        // times still waits as one entry.
        if (!_scheduledUpdateLinks.empty() && !GameManager::ShuldBePaused() && Time::frame() % 2 == 1)
            RunScheduledTasks();
    }

    // ---- Which points there are ----

    void OnAdded(NDynamicLinkPointAdd& message) { Schedule(message.linkPoint); }
    void OnUpdated(NDynamicLinkPointUpdate& message) { Schedule(message.linkPoint); }

    void OnRemoved(NDynamicLinkPointRemove& message)
    {
        // The list and the tree refer to points they don't own, so a removed point must leave
        // both.
        std::erase(_scheduledUpdateLinks, message.linkPoint);
        _linkPoints.RemoveObject(*message.linkPoint);
        RemoveLinks(message.linkPoint, {});
        // Comes after RemoveLinks, whose lookup makes an entry if there was none. A leftover entry
        // would let ScheduleAll schedule a point that is gone.
        _pointToLinksLookup.erase(message.linkPoint);
    }

    void ScheduleAll()
    {
        // This reaches points without links too: RemoveLinks has made an entry, if an empty one,
        // for every point that was worked off. A changed mesh may now let them be joined.
        for (const auto& [point, links] : _pointToLinksLookup)
            Schedule(point);
        // The map is keyed by pointers, so its own order may differ between runs, and the order
        // decides from which end a link is made.
        std::sort(_scheduledUpdateLinks.begin(), _scheduledUpdateLinks.end(), // the same in every run
                  [](const Point* a, const Point* b) { return a->instanceId() < b->instanceId(); });
    }

    void Gather() { Messenger::Dispatch(NGatherDynamicLinkPoints{}); }

    void Schedule(Point* point)
    {
        if (std::find(_scheduledUpdateLinks.begin(), _scheduledUpdateLinks.end(), point) ==
            _scheduledUpdateLinks.end())
            _scheduledUpdateLinks.push_back(point);
    }

    // ---- Their links ----

    /// All are placed before any is joined, so that each sees where the others are now.
    void RunScheduledTasks()
    {
        // The list is emptied first, so a point scheduled meanwhile waits for the next turn and
        // doesn't change the vector being walked.
        std::vector<Point*> scheduled = std::exchange(_scheduledUpdateLinks, {});
        std::erase_if(scheduled, [this](Point* point) { return !Place(*point); });
        std::vector<Point*> done;
        for (Point* point : scheduled) {
            // If A and B are both scheduled, A drops its old links and makes A-B. B then keeps
            // that link, since A is done, and IsLinked stops CreateLinks from making it twice.
            RemoveLinks(point, done);
            CreateLinks(*point);
            done.push_back(point);
        }
    }

    bool Place(Point& point)
    {
        Vector2 position = ToVector2XZ(point.GetPosition(false));
        if (bounds.Contains(position)) {
            _linkPoints.UpdateObjectPosition(point, position);
            return true;
        }
        Log::Warning(point.object().path() + " lies too far out to be joined with others");
        // It may have been inside the bounds before, so its old place and links must go.
        _linkPoints.RemoveObject(point);
        RemoveLinks(&point, {});
        return false;
    }

    /// Those to points that are done are fresh.
    void RemoveLinks(Point* point, const std::vector<Point*>& done)
    {
        // The inner lookup may add to the map while this vector is walked, but an unordered_map
        // keeps references to its elements valid. No point is linked to itself, so the inner erase
        // works on another vector.
        std::erase_if(_pointToLinksLookup[point], [&](const Link& link) {
            if (std::find(done.begin(), done.end(), link.other) != done.end())
                return false;
            std::erase_if(_pointToLinksLookup[link.other],
                          [&](const Link& back) { return back.other == point; });
            Navigation::RemoveLink(link.linkInstance);
            return true;
        });
    }

    void CreateLinks(Point& start)
    {
        NavigationPoint ground = Sample(start);
        if (!ground)
            return;
        constexpr float tolerance = 0.01f;
        // Wider than a jump, because points may stand back from the edges. With a jump of 4 and a
        // padding of 1, points up to 5.01 apart are tried; the gap itself is measured later.
        float range =
            JumpSettings::maxHorisontalJumpDistance() + JumpSettings::linkPointDistancePadding() + tolerance;
        Vector2 center = ToVector2XZ(start.GetPosition(false));
        _linkPointsInRange.clear();
        _linkPoints.GetObjects(center, range, _linkPointsInRange);
        for (Point* end : _linkPointsInRange) {
            // Measured again from where the end is now, as the tree may hold an older position.
            if (end == &start || IsLinked(start, *end) ||
                glm::distance(center, ToVector2XZ(end->transform().position())) > range)
                continue;
            // An id of 0 means no link, so nothing is noted at either end.
            if (int link = TryCreateLink(ground.position, *end)) {
                _pointToLinksLookup[&start].push_back({end, link});
                _pointToLinksLookup[end].push_back({&start, link});
            }
        }
    }

    bool IsLinked(Point& a, Point& b)
    {
        const std::vector<Link>& links = _pointToLinksLookup[&a];
        return std::any_of(links.begin(), links.end(), [&](const Link& link) { return link.other == &b; });
    }

    NavigationPoint Sample(Point& point) const
    {
        return Navigation::Nearest(point.GetPosition(false), 0.2f, _shrinkAreaMask);
    }

    /// Only over the gap between two pieces of ground; 0 when there is none, or when it is too far to jump.
    int TryCreateLink(Vector3 start, Point& endPoint) const
    {
        NavigationPoint ground = Sample(endPoint);
        if (!ground)
            return 0;
        Vector3 end = ground.position;
        // If ground ends at x = 2 and goes on at x = 5, points at 1 and 6 shrink to 1.99 and 5.01,
        // and the gap to be jumped is 3.02. The second call starts from the start already moved.
        // As start is a copy, the caller's point serves for the next end unchanged.
        if (!Shrink(start, end) || !Shrink(end, start) || !IsValidLinkPositions(start, end))
            return 0;
        return Navigation::AddLink({start, end, m_Width, 3, m_Bidirectional, NavigationAreas::Named(m_Area)});
    }

    /// Moves a link's end as far towards the other as the ground goes. False when one can walk there.
    bool Shrink(Vector3& end, Vector3 other) const
    {
        constexpr float inside = 0.01f;
        NavigationHit edge = Navigation::Raycast(end, other, _shrinkAreaMask);
        // Steps back from the edge by 0.01, so that the link's end lies on the ground and not on
        // its border.
        if (edge)
            end = Math::MoveTowards(edge.position, end, inside);
        return bool(edge);
    }

    static bool IsValidLinkPositions(Vector3 start, Vector3 end)
    {
        constexpr float tolerance = 0.01f;
        // Distance is measured flat and height apart from it; a drop is limited just like a climb.
        return glm::distance(ToVector2XZ(start), ToVector2XZ(end)) <=
                   JumpSettings::maxHorisontalJumpDistance() + tolerance &&
               std::abs(start.y - end.y) <= JumpSettings::maxVerticalJumpDistance();
    }

    struct Link {
        // Not owned: a point must be reported as removed before it is destroyed, or its partners
        // keep a dangling pointer.
        Point* other;
        int linkInstance;
    };

    // Covers -1000 to 1000 in x and z; Place turns away points outside it.
    static constexpr Rect bounds{-1000, -1000, 2000, 2000};

    // What designers set: how the links are.
    bool m_Bidirectional = true;
    float m_Width = 0;
    AreaName m_Area = "Walkable";
    AreaMask _shrinkAreaMask; // the ground that they join

    std::unordered_map<Point*, std::vector<Link>> _pointToLinksLookup; // both ends know each link
    QuadTree<Point> _linkPoints{bounds, 10};
    std::vector<Point*> _scheduledUpdateLinks;
    std::vector<Point*> _linkPointsInRange;
};

COMPONENT(DynamicNavMeshLinkManager)
    .field("bidirectional", &DynamicNavMeshLinkManager::m_Bidirectional)
    .field("width", &DynamicNavMeshLinkManager::m_Width)
    .field("area", &DynamicNavMeshLinkManager::m_Area)
    .field("shrinkAreaMask", &DynamicNavMeshLinkManager::_shrinkAreaMask);
