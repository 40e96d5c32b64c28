/*
 * Sends a guard to the zone that a point of interest event names, and holds him there until the
 * zone is no longer active. The behaviour hands itself to the mover in two roles, one after the
 * other: first it supplies the target to walk to, then, once that is hit, his position and
 * direction. Its speed modifier is in force from entering to leaving. Leaving withdraws all of
 * these from the mover.
 */
#include "ai/PointsOfIntrest.h"
#include "ai/events/PointOfIntrestEvent.h"
#include "ai/minds/MindPage.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"

/// Goes to a point of interest and looks at it for as long as it lasts.
class PointOfIntrestBehaviour : public ParkGuardBehaviour,
                                public ITargetOverrider,
                                public IPositionOverrider,
                                public IMovementSpeedModifier {
public:
    Vector3 position() const override
    {
        // Without a zone his target is where he already stands, so he isn't sent anywhere.
        return _targetZone ? _targetZone->targetPosition() : mover().position();
    }
    void OnHitTarget(CharacterMover&) override
    {
        // The walk is over, so the target role is given up before the position role takes over and
        // pins him to the zone.
        mover().RemoveTargetOverrider(this);
        mover().SetPositionOverrider(this);
    }
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2, float, float& speed, Vector3& forward) override
    {
        // He stands still in this role even if the zone is gone; then he keeps his old position
        // and direction.
        speed = 0;
        if (!_targetZone)
            return oldPosition;
        forward = _targetZone->lookDirection();
        return _targetZone->targetPosition();
    }

    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return false; }

protected:
    void InternalOnEnterState(IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        // The cast gives null for no event or one of another kind. He then completes at once,
        // before anything has been registered with the mover.
        auto* event = dynamic_cast<PointOfIntrestEvent*>(triggeredEvent);
        _targetZone = event ? event->triggeredZone() : nullptr;
        if (!_targetZone)
            return Complete();
        mover().SetTargetOverrider(this);
        mover().AddSpeedModifier(this);
    }
    void InternalUpdateBehaviour() override
    {
        // The zone is asked every frame, so he also gives up on the way there when it ends early.
        if (!_targetZone || !_targetZone->isActive())
            Complete();
    }
    void InternalOnExitState() override
    {
        // He may leave while walking or while standing, so both roles are taken back whichever he
        // had reached.
        mover().RemoveTargetOverrider(this);
        mover().RemovePositionOverrider(this);
        mover().RemoveSpeedModifier(this);
        _targetZone = nullptr;
    }

private:
    friend struct Description<PointOfIntrestBehaviour>;

    float _speedModifier = 1;
    Ref<PointOfIntrestZone> _targetZone;
};
COMPONENT(PointOfIntrestBehaviour)
    .base<ParkGuardBehaviour>()
    .field("speedModifier", &PointOfIntrestBehaviour::_speedModifier);

static const MindWords words[] = {{"looks at it closely", "PointOfIntrestBehaviour", {{"enableFov", true}}}};
