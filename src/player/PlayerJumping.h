#pragma once

#include "engine/object/Component.h"

class CharacterMoverNavmesh;
class OrvanelInteractor3D;
class SpriteRenderer;
struct CPlayerAllowJump;

/// The hero's jump button, and the marker of where it would lead.
class PlayerJumping : public Component {
public:
    /// Climbs what lies ahead, or jumps.
    void OnJumpInput();
    /// A jump leads somewhere now.
    bool isJumpShown() const { return _isJumpShown; }

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    friend struct Description<PlayerJumping>;

    void OnAllowJump(CPlayerAllowJump& command);
    void OnJumpingChanged(bool isJumping);
    void ShowJumpMarker();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<OrvanelInteractor3D> _interactor;
    Ref<SceneObject> _jumpMarker; // shown where a jump would lead
    Ref<SpriteRenderer> _jumpMarkerSprite;
    bool _canJump = true;
    bool _isJumpShown = false;
};
