/*
 * Searches around the object from time to time and remembers what it finds. OnUpdate counts down
 * to the next search; a direct call searches at once and leaves the countdown alone. Each search
 * builds the list anew, first from the close radius if that is on, then from what passes the tests
 * for angle and obstacles.
 */
#include "movement/vision/FieldOfView.h"

#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"

COMPONENT(FieldOfView)
    .base<FieldOfViewArea>()
    .field("updateFrequency", &FieldOfView::_updateFrequency)
    .field("targetMask", &FieldOfView::_targetMask)
    .field("isCheckingClearView", &FieldOfView::_isCheckingClearView)
    .field("searchOffsetY", &FieldOfView::_searchOffsetY);

void FieldOfView::OnStart()
{
    // The first search waits a full interval.
    _timer = _updateFrequency;
}

void FieldOfView::OnUpdate()
{
    // While switched off, the countdown stands still and the last result stays.
    if (!isSearchActive)
        return;
    _timer -= Time::delta();
    if (_timer > 0)
        return;
    SearchForTargets();
    _timer = _updateFrequency;
}

void FieldOfView::OnDisable()
{
    _visibleTargets.clear();
}

void FieldOfView::SearchForTargets()
{
    _visibleTargets.clear();
    // Room for 50 colliders in each sphere. Both searches share it, so the first result must be
    // used up before the second overwrites it.
    std::array<Collider*, 50> found;
    auto search = [&](float radius) {
        int count =
            Physics::OverlapSphere(found, transform().position(), radius, _targetMask, Triggers::Included);
        return std::span(found).first(size_t(count));
    };
    if (_isCheckingCloseProximity)
        for (Collider* near : search(_proximityRadius))
            _visibleTargets.push_back(&near->object());
    for (Collider* each : search(_viewRadius)) {
        SceneObject& target = each->object();
        // An object already listed, from the close search or by another of its colliders, isn't
        // added again.
        if (IsInSight(target) &&
            std::find(_visibleTargets.begin(), _visibleTargets.end(), &target) == _visibleTargets.end())
            _visibleTargets.push_back(&target);
    }
}

bool FieldOfView::IsInSight(const SceneObject& target) const
{
    Vector3 eye = transform().position() + Math::up * _searchOffsetY;
    Vector3 place = target.transform().position();
    Vector3 way = Math::Normalize(Math::Flat(place - eye));
    // Half to either side: an angle of 90 allows 45 left and 45 right. The way is flattened, so
    // the target's height doesn't count.
    if (Math::Angle(transform().forward(), way) > _viewAngle / 2)
        return false;
    // With no obstacle layers nothing can hide the target, and one straight above or below leaves
    // no level direction for a ray.
    bool isHidden = _isCheckingClearView && _obstacleMask.bits && way != Math::zero &&
                    Physics::RayCast({eye, way}, glm::distance(eye, place), _obstacleMask);
    return !isHidden;
}
