#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "player/blocking/InteractionBlocking.h"

#include <optional>

class CharacterMoverNavmesh;
class PlayerInput;
class SpriteRenderer;
struct CPlayerAllowJump;
struct CPlayerLoadPosition;
struct CPlayerRemoveMovementBlocker;
struct CPlayerSetMovementBlocker;
struct CPlayerToggleTargetOverrider;
struct CTeleportPlayer;
struct NCameraPanner;
struct NPopupChangedShowing;
struct QGetPlayer;
struct QPlayerIdleTime;
struct QPlayerOnMovingObject;
struct QPlayerPosition;

/// The hero: ties its parts together and speaks for it on the bus.
class PlayerCharacter : public RegistryComponent<PlayerCharacter> {
public:
    CharacterMoverNavmesh* mover() const { return _mover; }
    PlayerInteractionBlockingController* interactionBlocker() const { return _interactionBlocker; }

    /// Guards don't see it.
    bool isHidden() const { return _isHidden; }
    void SetHidden(bool hidden) { _isHidden = hidden; }
    bool isOnPlatform() const;

    void SetSprinting(bool sprinting);
    /// The jump button.
    void OnJumpInput();
    /// At once, and the camera with it; it keeps looking the same way unless told.
    void Teleport(Vector3 position, std::optional<Quaternion> rotation = {});

    // Its record in the save.
    void Save();
    void Load();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    friend struct Description<PlayerCharacter>;

    class AllInteractionBlocker : public Object, public IInteractionBlocker {
        PlayerInteraction blockedInteractions() const override { return PlayerInteraction::All; }
    };

    void OnGetPlayer(QGetPlayer& query);
    void OnGetPosition(QPlayerPosition& query);
    void OnGetIdleTime(QPlayerIdleTime& query);
    void OnGetMovingObject(QPlayerOnMovingObject& query);
    void OnLoadPosition(CPlayerLoadPosition& command);
    void OnTeleport(CTeleportPlayer& command);
    void OnSetMovementBlocker(CPlayerSetMovementBlocker& command);
    void OnRemoveMovementBlocker(CPlayerRemoveMovementBlocker& command);
    void OnToggleTargetOverrider(CPlayerToggleTargetOverrider& command);
    void OnAllowJump(CPlayerAllowJump& command);
    void OnCameraPanner(NCameraPanner& message);
    void OnDialoguePanelOpened();
    void OnDialoguePanelClosed();
    void OnPopupChangedShowing(NPopupChangedShowing& message);
    void OnLevelUnloading();
    void OnJumpingChanged(bool isJumping);

    bool ShowJumpMarker();
    void TellPosition();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<PlayerInput> _inputController;
    Ref<PlayerInteractionBlockingController> _interactionBlocker;
    Ref<SceneObject> _jumpMarker; // shown where a jump would lead
    Ref<SpriteRenderer> _jumpMarkerSprite;

    AllInteractionBlocker _allInteractionBlocker;
    Vector3 _playerPosPrev{0}; // as last told
    bool _isHidden = false;
    bool _canJump = true;
    bool _isInCriticalDialogue = false;
};
