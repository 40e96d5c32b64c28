#pragma once

#include "core/contracts/ComponentSetTrigger.h"

class PointOfIntrestZone;

/// By this a guard notices what is interesting around it.
class PointOfIntrestDettector : public Component {
public:
    bool hasAny() const { return closest(); }
    PointOfIntrestZone* closest() const { return GetClosest(transform().position()); }
    /// None when nothing is interesting.
    PointOfIntrestZone* GetClosest(Vector3 position) const;

    void AddPOI(PointOfIntrestZone& zone) { _pointsOfIntrest.emplace_back(&zone); }
    void RemovePOI(PointOfIntrestZone& zone);

private:
    std::vector<Ref<PointOfIntrestZone>> _pointsOfIntrest;
};

/// A place that draws guards from their way while it is switched on.
class PointOfIntrestZone : public ComponentSetTrigger<PointOfIntrestDettector> {
public:
    bool isActive() const { return _active; }
    void SetActive(bool active);

    /// Where a guard that comes stands.
    Vector3 targetPosition() const;
    /// Where it looks then; zero when that doesn't matter.
    Vector3 lookDirection() const;

protected:
    void OnAddInternal(PointOfIntrestDettector& detector, Collider&) override;
    void OnRemoveInternal(PointOfIntrestDettector& detector, Collider*) override
    {
        detector.RemovePOI(*this);
    }

private:
    friend struct Description<PointOfIntrestZone>;

    Ref<SceneObject> _standingTarget;
    Ref<SceneObject> _lookAtTarget;
    bool _active = false;
};
