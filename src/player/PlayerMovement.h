#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <optional>

class CharacterMoverNavmesh;
struct CPlayerRemoveMovementBlocker;
struct CPlayerSetMovementBlocker;
struct CPlayerToggleTargetOverrider;
struct NCameraPanner;
struct QPlayerIdleTime;
struct QPlayerOnMovingObject;

/// What the rest of the game asks of the hero's walk and does to it.
class PlayerMovement : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<PlayerMovement>;

    void OnGetIdleTime(QPlayerIdleTime& query);
    void OnGetMovingObject(QPlayerOnMovingObject& query);
    void OnSetMovementBlocker(CPlayerSetMovementBlocker& command);
    void OnRemoveMovementBlocker(CPlayerRemoveMovementBlocker& command);
    void OnToggleTargetOverrider(CPlayerToggleTargetOverrider& command);
    void OnCameraPanner(NCameraPanner& message);
    void OnLevelUnloading();

    Ref<CharacterMoverNavmesh> _mover;
    std::optional<Vector3> _rotationBeforePan;
};
