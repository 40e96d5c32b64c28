#pragma once

#include "characters/guards/ParkGuardBehaviour.h"
#include "engine/math/Math.h"

#include <optional>

class FieldOfView;

/// Runs to where he last saw the hero, or sees other guards run. It ends there, and when he gets nowhere.
class ChaseBehaviour : public ParkGuardBehaviour {
protected:
    void InternalOnEnterState(IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent) override;
    void InternalOnExitState() override;
    void InternalUpdateBehaviour() override;

private:
    friend struct Description<ChaseBehaviour>;

    void LookForPlayer();
    ParkGuardNewAI* FarthestChaser(const FieldOfView& fov) const;

    Ref<FieldOfView> _fov; // the guard's own unless set
    float _moveSpeedModifier = 1;
    float _updateTargetInterval = 0.05f;

    std::optional<Vector3> _lastKnownPosition;
    float _setTargetTimer = 0;
    Vector3 _stuckPosition{0};
    float _stuckTime = 0;
};
