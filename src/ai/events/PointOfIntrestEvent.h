/*
 * Turns what a detector has found into a trigger for a creature's mind, and gives the place of the
 * nearest find. The detector is asked afresh on each call, so no result is kept here.
 */
#pragma once

#include "ai/PointsOfIntrest.h"
#include "ai/minds/MindContracts.h"
#include "ai/minds/OwnPart.h"
#include "movement/mover/MoverContracts.h"

/// Something around it is interesting.
class PointOfIntrestEvent : public Component, public IAIEvent, public IPositionProvider {
public:
    // Without a detector this is false, even when inverted.
    bool isTriggered() const override { return poiDettector() && poiDettector()->hasAny() != _invert; }
    /// The nearest; none when there is none.
    PointOfIntrestZone* triggeredZone() const { return poiDettector() ? poiDettector()->closest() : nullptr; }
    Vector3 position() const override
    {
        // The world's origin stands for "no zone"; a caller can't tell it from a zone that lies
        // there.
        return triggeredZone() ? triggeredZone()->transform().position() : Math::zero;
    }

private:
    friend struct Description<PointOfIntrestEvent>;

    PointOfIntrestDettector* poiDettector() const { return OwnPart(*this, _poiDettector); }

    mutable Ref<PointOfIntrestDettector> _poiDettector; // its own unless set
    bool _invert = false;
};
